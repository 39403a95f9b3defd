#include "velmo/core/session.h"

#include "common/core/cutquestion.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/documents/memo/memolinks.h"

#include <QFileInfo>
#include <QScopeGuard>

namespace velmo
{

namespace
{

// Not every text names the path.
QString withPath(QString text, const QString &path)
{
    return text.replace("%1", path);
}

bool sameModeles(const ModelesReference &one, const ModelesReference &other)
{
    const QStringList names = one.names();
    return names == other.names() && std::ranges::all_of(names, [&](const QString &name) {
        return one.text(name) == other.text(name);
    });
}

// Another running program may have stored models of its own.
void storeChanges(IniFile &settings, const ModelesReference &now, const ModelesReference &before)
{
    ModelesReference merged;
    merged.load(settings);
    for (const QString &name : now.names())
        if (now.text(name) != before.text(name))
            merged.set(name, *now.text(name));
    for (const QString &name : before.names())
        if (!now.contains(name))
            merged.remove(name);
    merged.store(settings);
}

// An imported document that was never saved only proposes a path.
bool isFileOf(const Document *open, const QString &path)
{
    return open && open->isSaved() && sameFile(open->path(), path);
}

} // namespace

Session::Session(IniFile &settings, QObject *parent)
    : QObject(parent)
    , m_settings(settings)
{
    m_options.load(settings);
    {
        const BusyScope busy("Lecture des modèles d'exportations bibliographiques...");
        m_modeles.load(settings);
    }
    m_storedOptions = m_options;
    m_storedModeles = m_modeles;
    for (const Kind kind : allKinds) {
        const KindTexts &texts = textsOf(kind);
        m_recent[indexOf(kind)].load(settings, texts.recentSection);
        m_lastPaths[indexOf(kind)] = settings.sGetIniString(texts.optionSection, texts.titleKey);
    }
    const int stored = settings.iGetIniInt("Options", "ouvert", 1);
    m_activeKind = stored == 2 ? Kind::Biblio : stored == 3 ? Kind::Glossaire : Kind::Memo;
    TextStore::instance().setMode(m_options.textsInMemory ? TextStore::Mode::Memory : TextStore::Mode::File);

    m_autosave.saveAll = [this] { return saveModified(); };
    m_autosave.setMinutes(m_options.autosave ? m_options.minutes : 0);
}

Session::~Session() = default;

void Session::setOptions(const Options &options)
{
    const bool sameRhythm = options.autosave == m_options.autosave && options.minutes == m_options.minutes;
    const bool sameStore = options.textsInMemory == m_options.textsInMemory;
    m_options = options;
    if (!sameRhythm)
        m_autosave.setMinutes(options.autosave ? options.minutes : 0);
    if (!sameStore) {
        BusyScope busy(options.textsInMemory
                ? "Chargement des données textuelles en mémoire, patientez s.v.p...."
                : "Enregistrement des données textuelles en memoire dans un fichier temporaire, "
                  "patientez s.v.p....");
        TextStore::instance().setMode(
            options.textsInMemory ? TextStore::Mode::Memory : TextStore::Mode::File);
        makeTextFile();
    }
    emit optionsChanged();
}

// Texts that have no temporary file stay in memory, which may become scarce.
void Session::makeTextFile()
{
    if (const Outcome made = TextStore::instance().makeFile(); !made)
        ErrorReport(made.reason());
}

void Session::setModeles(const ModelesReference &modeles)
{
    m_modeles = modeles;
    emit modelesChanged();
}

void Session::saveSettings()
{
    BusyScope busy("Sauvegarde des options...");
    const bool hasNewModeles = !sameModeles(m_modeles, m_storedModeles);
    if (hasNewModeles)
        MainMsg("Enregistrement des modèles dans le fichier <" + m_settings.path() + "> ...");
    putSettings();
    const Outcome outcome = m_settings.save();
    if (outcome)
        return;
    if (hasNewModeles)
        ErrorReport("Sauvegarde des modèles impossible, problème d'écriture dans le fichier <"
                + m_settings.path() + ">",
            outcome.reason());
    else
        MsgErreurFichier(m_settings.path(), FileTrouble::NotWritten, outcome.reason());
}

void Session::putSettings()
{
    m_settings.reload();
    m_options.store(m_settings, std::exchange(m_storedOptions, m_options));
    storeChanges(m_settings, m_modeles, std::exchange(m_storedModeles, m_modeles));
    m_settings.PutIniInt("Options", "ouvert", int(m_activeKind));
    for (const Kind kind : allKinds) {
        const KindTexts &texts = textsOf(kind);
        m_recent[indexOf(kind)].store(m_settings, texts.recentSection);
        const Document *open = document(kind);
        const bool canBeReopened = open && open->isSaved() && FileExists(open->path());
        m_settings.PutIniString(texts.optionSection, texts.titleKey, canBeReopened ? open->path() : "");
    }
    emit savingSettings();
}

void Session::setActiveKind(Kind kind)
{
    if (kind == m_activeKind)
        return;
    m_activeKind = kind;
    emit activeKindChanged(kind);
}

Document *Session::document(Kind kind) const
{
    return m_documents[indexOf(kind)].get();
}

MemoDocument *Session::memo() const
{
    return static_cast<MemoDocument *>(document(Kind::Memo));
}

BiblioDocument *Session::biblio() const
{
    return static_cast<BiblioDocument *>(document(Kind::Biblio));
}

GlossaireDocument *Session::glossaire() const
{
    return static_cast<GlossaireDocument *>(document(Kind::Glossaire));
}

QStringList Session::recentFiles(Kind kind) const
{
    return m_recent[indexOf(kind)].paths();
}

void Session::remember(Kind kind, const QString &path)
{
    m_lastPaths[indexOf(kind)] = path;
    m_recent[indexOf(kind)].add(path);
    emit recentFilesChanged(kind);
}

std::unique_ptr<Document> Session::newDocument(Kind kind) const
{
    switch (kind) {
    case Kind::Memo:
        return std::make_unique<MemoDocument>();
    case Kind::Biblio:
        return std::make_unique<BiblioDocument>();
    case Kind::Glossaire:
        break;
    }
    return std::make_unique<GlossaireDocument>();
}

// Puts a document in its kind's place. The one that is there closes first, and may refuse to.
bool Session::replace(Kind kind, std::unique_ptr<Document> document, const QString &path)
{
    if (this->document(kind) && !close(kind))
        return false;
    m_documents[indexOf(kind)] = std::move(document);
    m_lastPaths[indexOf(kind)] = path;
    const BusyScope busy(kind == Kind::Memo ? "Initialisation de valeurs et affichage de l'arbre..."
                                            : "Initialisation et affichage...");
    emit opened(kind);
    setActiveKind(kind);
    return true;
}

bool Session::mayUseFile(Kind kind, const QString &path) const
{
    const bool isTaken = std::ranges::any_of(
        allKinds, [&](Kind other) { return other != kind && isFileOf(document(other), path); });
    if (isTaken)
        InfoMessage(openFileRefusal(path));
    return !isTaken;
}

bool Session::create(Kind kind, const QString &path)
{
    if (!mayUseFile(kind, path))
        return false;
    auto document = newDocument(kind);
    const QString first = "Divers";
    if (kind == Kind::Memo)
        static_cast<MemoDocument &>(*document).create(path);
    else if (kind == Kind::Biblio)
        static_cast<BiblioDocument &>(*document).addTheme(first);
    else
        static_cast<GlossaireDocument &>(*document).addSujet(first);
    document->setPath(path);
    document->setModified(false);
    return replace(kind, std::move(document), path);
}

std::unique_ptr<Document> Session::read(Kind kind, const QString &path)
{
    const KindTexts &texts = textsOf(kind);
    if (!FileExists(path) || !QFileInfo(path).isReadable()) {
        ErrorReport(withPath(texts.cannotOpen, path));
        return {};
    }
    // Made and read on a worker thread, then handed to the main thread.
    auto [document, outcome] = whileWaiting(withPath(texts.opening, path), [&] {
        auto document = newDocument(kind);
        const Outcome outcome = document->load(path);
        document->moveToThread(thread());
        return std::pair(std::move(document), outcome);
    });
    if (outcome)
        return std::move(document);
    const bool isTreeWrong = kind == Kind::Memo && static_cast<MemoDocument &>(*document).isTreeWrong();
    ErrorReport(isTreeWrong ? "Erreur de traitement de la base Zozi, chargement annulé"
                            : withPath(texts.cannotRead, path),
        path + "\n" + outcome.reason());
    return {};
}

bool Session::open(Kind kind, const QString &path)
{
    // The open document may be saved on closing, perhaps to this very file: it closes before the file is
    // read. Any other file is read first, so that a bad one changes nothing.
    if (const Document *open = document(kind); open && sameFile(open->path(), path) && !close(kind))
        return false;
    auto document = read(kind, path);
    if (!document || !replace(kind, std::move(document), path))
        return false;
    remember(kind, path);
    if (kind == Kind::Memo)
        openLinkedFiles();
    return true;
}

void Session::openLinkedFiles()
{
    const MemoLinks links = memo()->links();
    // A file that is missing or damaged has been told by its reader. This is for what no reader foresees.
    const QString failed = "Erreur de chargement des autres bases liées à l'arbre Zozi.";
    try {
        openLinked(Kind::Biblio, links.bibliographie,
            "Souhaitez-vous fermer la Base Bibliographie en cours, pour charger celle liée à l'arbre Zozi en "
            "cours de chargement ?");
        openLinked(Kind::Glossaire, links.glossaire,
            "Souhaitez-vous fermer la Base Glossaire en cours, pour charger celle liée à l'arbre Zozi en "
            "cours de chargement ?");
    } catch (const std::bad_alloc &) {
        ErrorReport(failed, "Mémoire insuffisante");
    } catch (const std::runtime_error &error) {
        ErrorReport(failed, error.what());
    }
}

void Session::openLinked(Kind kind, const QString &link, const QString &question)
{
    if (link.isEmpty())
        return;
    const QString path = absoluteLink(link, memo()->path());
    const Document *open = document(kind);
    if (open && (sameFile(open->path(), path) || !confirmed(question)))
        return;
    auto linked = read(kind, path);
    if (!linked || (open && !closeAll({ kind })) || !replace(kind, std::move(linked), path))
        return;
    remember(kind, path);
    setActiveKind(Kind::Memo);
}

bool Session::openRecent(Kind kind, const QString &path)
{
    if (FileExists(path))
        return open(kind, path);
    m_recent[indexOf(kind)].remove(path);
    emit recentFilesChanged(kind);
    InfoMessage("Le fichier <" + path + "> est inexistant.");
    return false;
}

bool Session::adopt(Kind kind, std::unique_ptr<Document> imported, const QString &proposedPath)
{
    imported->setPath(proposedPath, false);
    imported->setModified(true);
    const QString last = lastPath(kind);
    return replace(kind, std::move(imported), last);
}

bool Session::insert(Kind kind, const QString &path, const Insertion &how)
{
    // Its stored records would take the place of the changed ones.
    if (isFileOf(document(kind), path)) {
        InfoMessage(openFileRefusal(path));
        return false;
    }
    const KindTexts &texts = textsOf(kind);
    const Outcome outcome = [&] {
        const BusyScope busy(withPath(texts.opening, path));
        return kind == Kind::Biblio ? biblio()->insert(path, how) : glossaire()->insert(path, how);
    }();
    if (!outcome) {
        ErrorReport(withPath(texts.cannotRead, path), path + "\n" + outcome.reason());
        return false;
    }
    m_recent[indexOf(kind)].add(path);
    emit recentFilesChanged(kind);
    return true;
}

bool Session::write(Kind kind, const std::function<Outcome(Document &)> &how)
{
    Document &open = *document(kind);
    const KindTexts &texts = textsOf(kind);
    const Outcome outcome = [&] {
        const BusyScope busy(texts.saving);
        return how(open);
    }();
    if (!outcome) {
        ErrorReport(texts.cannotSave, outcome.reason());
        return false;
    }
    const PendingEntry *entry = m_entries[indexOf(kind)];
    MainMsg(entry && entry->hasPendingEntry()
            ? "Sauvegarde terminée, sans la saisie en cours qui n'a pas été validée."
            : "Sauvegarde terminée.");
    remember(kind, open.path());
    const bool alone = std::none_of(std::begin(allKinds), std::end(allKinds),
        [&](Kind other) { return other != kind && document(other); });
    if (alone)
        m_autosave.restart();
    return true;
}

bool Session::save(Kind kind)
{
    const Document *open = document(kind);
    if (!open)
        return false;
    if (open->isEmpty()) {
        InfoMessage(textsOf(kind).nothingToSave);
        return false;
    }
    if (open->isFileChanged()
        && !confirmed("Le fichier <" + open->path()
                + "> a été modifié par un autre programme. Souhaitez-vous le remplacer ?",
            Answer::No))
        return false;
    if (open->isSaved())
        return write(kind, [](Document &document) { return document.save(); });
    const QString path = chooseFile(kind);
    return !path.isEmpty() && saveAs(kind, path);
}

// Asks nothing: a document without a file or without content is passed over, as save() refuses it, and a file
// that another program changed is kept.
Outcome Session::saveModified()
{
    QStringList failures; // one document's trouble is not the others'
    for (const Kind kind : allKinds) {
        Document *open = document(kind);
        if (!open || !open->isModified() || !open->isSaved() || open->isEmpty() || m_declined.contains(kind))
            continue;
        BusyScope busy(textsOf(kind).saving);
        const Outcome outcome = open->isFileChanged()
            ? Outcome::failed("Le fichier a été modifié par un autre programme")
            : open->save();
        if (!outcome)
            failures << open->path() + "\n" + outcome.reason();
    }
    return failures.isEmpty() ? Outcome::done() : Outcome::failed(failures.join('\n'));
}

bool Session::saveAs(Kind kind, const QString &path)
{
    return mayUseFile(kind, path) && write(kind, [&](Document &document) { return document.saveAs(path); });
}

// The files that a memo closes with it, as far as they are open.
QList<Kind> Session::linkedTo(const MemoDocument &memo) const
{
    const MemoLinks &links = memo.links();
    QList<Kind> kinds;
    if (!links.closeLinkedFiles)
        return kinds;
    const auto isOpen = [&](Kind kind, const QString &link) {
        const Document *open = document(kind);
        return open && sameFile(open->path(), absoluteLink(loadedLink(link, memo.path()), memo.path()));
    };
    if (isOpen(Kind::Biblio, links.bibliographie))
        kinds << Kind::Biblio;
    if (isOpen(Kind::Glossaire, links.glossaire))
        kinds << Kind::Glossaire;
    return kinds;
}

bool Session::close(Kind kind)
{
    if (!document(kind))
        return true;
    if (m_options.confirmClosing && !confirmed("Confirmez-vous la fermeture de la Base ?"))
        return false;
    QList<Kind> kinds{ kind };
    if (kind == Kind::Memo)
        kinds << linkedTo(*memo());
    if (!closeAll(kinds))
        return false;
    if (!document(m_activeKind)) // it went with the memo
        setActiveKind(kind);
    return true;
}

bool Session::closeAll(const QList<Kind> &kinds)
{
    if (!askAndSave(kinds))
        return false;
    for (const Kind kind : kinds)
        drop(kind);
    return true;
}

bool Session::hasUnsavedWork(Kind kind) const
{
    const PendingEntry *entry = m_entries[indexOf(kind)];
    return document(kind) && (document(kind)->isModified() || (entry && entry->hasPendingEntry()));
}

bool Session::hasUnsavedWork() const
{
    return std::ranges::any_of(allKinds, [this](Kind kind) { return hasUnsavedWork(kind); });
}

bool Session::mayGiveUpCutSheet() const
{
    const MemoItem *sheet = memo() ? memo()->cutSheet() : nullptr;
    return !sheet || mayGiveUpCut("la Feuille", sheet->nom);
}

bool Session::askAndSave(const QList<Kind> &kinds)
{
    auto forget = qScopeGuard([this] { m_declined.clear(); });
    MemoDocument *const memo = kinds.contains(Kind::Memo) ? this->memo() : nullptr;
    const bool losesCutSheet = memo && memo->cutSheet();
    if (losesCutSheet && !mayGiveUpCutSheet())
        return false;
    QList<Kind> toSave;
    for (const Kind kind : kinds) {
        // The file may hold the cut sheet.
        if (!hasUnsavedWork(kind) && !(losesCutSheet && kind == Kind::Memo))
            continue;
        const Answer answer = AskQuestion(textsOf(kind).saveQuestion);
        if (answer == Answer::Cancel)
            return false;
        (answer == Answer::Yes ? toSave : m_declined) << kind;
    }
    const std::optional<Kind> refused = applyEntries(toSave);
    if (refused) // an entry that was taken after it has moved the focus
        emit entryRefused(*refused);
    bool saved = !refused;
    // Else the file keeps the sheet, whoever saves meanwhile.
    if (memo && saved && toSave.contains(Kind::Memo))
        memo->setCutSheetGivenUp(true);
    // Whatever keeps another one open. Those without a file come last: who cancels a chooser wants no other.
    const auto hasFile = [this](Kind kind) { return document(kind)->isSaved(); };
    std::ranges::stable_partition(toSave, hasFile);
    for (const Kind kind : toSave) {
        if (!document(kind)->isModified() || save(kind))
            continue;
        saved = false;
        if (!hasFile(kind))
            break;
    }
    if (memo && !saved)
        memo->setCutSheetGivenUp(false);
    if (saved) // and about to close
        forget.dismiss();
    return saved;
}

// Returns the last one whose entry is refused.
std::optional<Kind> Session::applyEntries(const QList<Kind> &kinds)
{
    std::optional<Kind> refused;
    for (const Kind kind : kinds) {
        PendingEntry *entry = m_declined.contains(kind) ? nullptr : m_entries[indexOf(kind)];
        if (entry && entry->hasPendingEntry() && !entry->applyPendingEntry())
            refused = kind;
    }
    return refused;
}

void Session::drop(Kind kind)
{
    const BusyScope busy(textsOf(kind).closing);
    emit closing(kind);
    m_entries[indexOf(kind)] = nullptr;
    m_documents[indexOf(kind)].reset();
    m_declined.removeAll(kind);
    emit closed(kind);
}

bool Session::quit()
{
    QList<Kind> open;
    for (const Kind kind : allKinds)
        if (document(kind))
            open << kind;
    if (!askAndSave(open))
        return false;
    saveSettings();
    for (const Kind kind : open)
        drop(kind);
    return true;
}

void Session::saveUnattended()
{
    emit collectingEntries();
    applyEntries({ std::begin(allKinds), std::end(allKinds) });
    const Outcome saved = saveModified();
    putSettings();
    for (const Outcome &outcome : { saved, m_settings.save() })
        if (!outcome)
            qWarning("%s", qPrintable(outcome.reason()));
}

void Session::openAtStart(const QString &commandLineFile)
{
    makeTextFile();
    if (!commandLineFile.isEmpty()) {
        if (const auto kind = kindOfFile(commandLineFile))
            open(*kind, commandLineFile);
        else
            InfoMessage("Le fichier <" + commandLineFile
                + "> n'est ni une base Zozi, ni une Bibliographie, ni un Glossaire.");
        return;
    }
    if (!m_options.reopenLastFiles) {
        setActiveKind(Kind::Memo);
        return;
    }
    const Kind active = m_activeKind;
    BusyScope busy("Ouverture et chargement des dernières bases utilisées, veuillez patienter s.v.p...");
    const auto lastPaths = m_lastPaths; // what was open then; opening changes it
    for (const Kind kind : allKinds) {
        const QString &path = lastPaths[indexOf(kind)];
        if (!path.isEmpty() && !document(kind))
            open(kind, path);
    }
    setActiveKind(active);
}

} // namespace velmo
