#include "tarnel/core/session.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"
#include "tarnel/core/bibliography/storedmodeles.h"
#include "tarnel/core/succeeded.h"

#include <QDir>

namespace tarnel
{

namespace
{

const QString recentSection = "Options";

} // namespace

Session::Session(IniFile &settings)
    : m_settings(settings)
    , m_options(LoadOptions(settings))
{
    m_recent.load(settings, recentSection);
    // The first start leaves a file with every key. What is not written stays due, and quitting reports it.
    SaveOptions(settings, m_options, m_options);
    std::ignore = settings.save();
}

Session::~Session() = default;

void Session::setOptions(const Options &options)
{
    SaveOptions(m_settings, options, std::exchange(m_options, options));
    for (const auto &document : m_documents)
        document->setReferenceStyle(referenceStyleOf(m_options));
    emit optionsChanged();
    saveSettings();
}

void Session::saveSettings()
{
    const BusyScope busy("Sauvegarde des options...");
    if (const Outcome saved = m_settings.save(); !saved)
        MsgErreurFichier(m_settings.path(), FileTrouble::NotWritten, saved.reason());
}

void Session::forgetRecentBase(const QString &description)
{
    m_recent.remove(description);
    storeRecentBases();
}

void Session::storeRecentBases()
{
    m_recent.store(m_settings, recentSection);
    std::ignore = m_settings.save(); // what is not written stays due, and quitting reports it
    emit recentBasesChanged();
}

bool Session::isOwnFile(const QString &path) const
{
    return !m_base.hasMoved() && (sameFile(path, m_description) || sameFile(path, m_database));
}

Outcome Session::openBase(const QString &description, const QString &database)
{
    const QString password = basePassword(m_settings);
    const Outcome opened = whileWaiting(
        "Ouverture de la base <" + database + ">...", [&] { return m_base.open(database, password); });
    if (!opened)
        return opened;
    m_description = description;
    m_database = database;
    const BusyScope busy("Initialisations et ouverture des listes de données...");
    for (const QString &sentence : m_base.missingLists())
        ErrorReport(sentence);
    succeeded(InitModelesBiblio(m_base, m_settings)); // the base opens all the same
    MainMsg("Contrôle de la liste des Documents...");
    countDocuments();
    rememberPlace({});
    m_recent.add(description);
    storeRecentBases();
    emit baseOpened();
    return Outcome::done();
}

Outcome Session::closeBase()
{
    while (!m_documents.empty()) {
        const BusyScope busy("Fermeture du Document : " + m_documents.back()->title() + "...");
        closeDocument(*m_documents.back());
    }
    const Outcome closed = whileWaiting("Fermeture de la Base...", [this] { return m_base.close(); });
    m_description.clear();
    m_database.clear();
    m_documentCount = 0;
    const BusyScope busy("Mise à jour de l'interface...");
    emit baseClosed();
    return closed;
}

Outcome Session::moveTo(const QString &description)
{
    if (!m_base.hasMoved() || m_base.isDamaged()) // which the user is told here
        succeeded(whileWaiting("Fermeture de la Base...", [this] { return m_base.backUp(); }));
    const QString database = databaseBeside(description);
    const Outcome moved
        = whileWaiting("Ouverture de la base <" + database + ">...", [&] { return m_base.moveTo(database); });
    if (!moved)
        return moved;
    m_description = description;
    m_database = database;
    m_recent.add(description);
    storeRecentBases();
    emit baseOpened();
    return moved;
}

void Session::rememberPlace(std::optional<LastPlace> place)
{
    // Writing would bring back a folder that was moved meanwhile, with a description of nothing in it, or
    // change that of another base in its place.
    if (IsBaseOpen() && !m_base.hasMoved() && QFileInfo(m_description).dir().exists())
        std::ignore = writeDescription(m_description, m_database, place);
}

Result<DocumentSession *> Session::openDocument(RecordId id)
{
    using Opened = Result<DocumentSession *>;
    const Result<DocumentRecord> record = m_base.documents().get(id);
    if (!record)
        return Opened::failed(record.reason());
    auto document = std::make_unique<DocumentSession>(*this, m_base, id, record->titre);
    if (const Outcome loaded = document->tree().load(); !loaded)
        return Opened::failed(
            "Erreur à l'ouverture du Document <" + record->titre + ">\n\n" + loaded.reason());
    document->setReferenceStyle(referenceStyleOf(m_options));
    DocumentSession *opened = m_documents.emplace_back(std::move(document)).get();
    connect(opened, &DocumentSession::elementsChanged, this,
        [this, id](Domain domain, RecordId element) { emit elementsChanged(id, domain, element); });
    countDocuments();
    emit documentOpened(*opened);
    return opened;
}

void Session::closeDocument(DocumentSession &document)
{
    emit documentClosing(document);
    std::erase_if(m_documents, [&](const auto &open) { return open.get() == &document; });
}

Outcome Session::deleteDocument(DocumentSession &document)
{
    const RecordId id = document.id();
    document.tree().announceDeletion();
    const Outcome removed = whileWaiting(
        "Suppression du Document : " + document.title(), [&] { return m_base.documents().remove(id); });
    if (removed) {
        countDocuments();
        closeDocument(document);
        emit documentDeleted(id);
    }
    return removed;
}

DocumentSession *Session::findDocument(RecordId id) const
{
    for (const auto &document : m_documents)
        if (document->id() == id)
            return document.get();
    return nullptr;
}

std::vector<DocumentSession *> Session::documents() const
{
    std::vector<DocumentSession *> all;
    for (const auto &document : m_documents)
        all.push_back(document.get());
    return all;
}

void Session::countDocuments()
{
    // A count that fails leaves the list of Documents within reach, which then says why.
    const Result<int> count = m_base.documents().count();
    m_documentCount = count ? *count : 1;
}

} // namespace tarnel
