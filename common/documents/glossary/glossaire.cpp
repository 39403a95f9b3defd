#include "common/documents/glossary/glossaire.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/glossary/glossairefile.h"

namespace
{

void keepDefinitions(const std::vector<TermeGlossaire> &termes)
{
    std::vector<const StoredText *> definitions;
    definitions.reserve(termes.size());
    for (const TermeGlossaire &terme : termes)
        definitions.push_back(&terme.definition);
    TextStore::instance().keep(definitions);
}

} // namespace

Outcome GlossaireDocument::load(const QString &path)
{
    Result<std::vector<TermeGlossaire>> termes = readGlossaireFile(path);
    if (!termes)
        return Outcome::failed(termes.reason());
    showProgress("Initialisation et mise à jour de la liste des Sujets...");
    takeInAll(std::move(*termes));
    setPath(path);
    setModified(false);
    emit reset();
    return Outcome::done();
}

Outcome GlossaireDocument::insert(const QString &path, const Insertion &how)
{
    Result<std::vector<TermeGlossaire>> read = whileWaiting({}, [&] { return readGlossaireFile(path); });
    if (!read)
        return Outcome::failed(read.reason());
    std::vector<TermeGlossaire> termes = completedTermes(std::move(*read));
    keepDefinitions(termes);
    const RecordId before = m_termes.next();
    for (TermeGlossaire &terme : termes) {
        if (how.removeDuplicates) {
            std::vector<RecordId> same = m_termes.find(terme.mot, terme.sujet);
            std::erase_if(same, [&](RecordId id) { return id >= before; });
            if (!same.empty() && how.priority == Insertion::Priority::Existing)
                continue;
            for (const RecordId id : same)
                m_termes.removeEntered(id);
        }
        m_termes.addEntered(std::move(terme));
    }
    setModified();
    emit reset();
    return Outcome::done();
}

void GlossaireDocument::replaceAll(std::vector<TermeGlossaire> termes)
{
    takeInAll(std::move(termes));
    setModified();
    emit reset();
}

QStringList GlossaireDocument::sujets() const
{
    return m_termes.rubriques();
}

bool GlossaireDocument::hasSujet(const QString &sujet) const
{
    return m_termes.hasRubrique(rubrique(sujet));
}

void GlossaireDocument::addSujet(const QString &sujet)
{
    if (hasSujet(sujet))
        return;
    m_termes.addRubrique(rubrique(sujet));
    emit sujetsChanged();
}

std::vector<RecordId> GlossaireDocument::termesOf(const QString &sujet) const
{
    const QSet<RecordId> termes = m_termes.under(rubrique(sujet));
    return sortedRecords(
        termes, [this](RecordId one, RecordId other) { return termeLess(m_termes[one], m_termes[other]); });
}

std::optional<RecordId> GlossaireDocument::find(const QString &mot, const QString &sujet) const
{
    const std::vector<RecordId> found = m_termes.find(trimBlanks(oneLine(mot)), rubrique(sujet));
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::vector<RecordId> GlossaireDocument::findMot(const QString &mot) const
{
    return m_termes.findFolded(trimBlanks(mot));
}

std::optional<RecordId> GlossaireDocument::add(TermeGlossaire terme)
{
    tidy(terme);
    if (terme.mot.isEmpty() || !m_termes.find(terme.mot, terme.sujet).empty())
        return std::nullopt;
    TextStore::instance().keep(terme.definition);
    addSujet(terme.sujet);
    const RecordId id = m_termes.addEntered(std::move(terme));
    setModified();
    emit termeAdded(id);
    return id;
}

bool GlossaireDocument::replace(RecordId id, TermeGlossaire terme)
{
    tidy(terme);
    if (!contains(id) || terme.mot.isEmpty())
        return false;
    // A file may hold a term twice; either can still get another definition.
    const bool isRenamed = terme.mot != m_termes[id].mot || terme.sujet != m_termes[id].sujet;
    if (isRenamed && !m_termes.find(terme.mot, terme.sujet).empty())
        return false;
    TextStore::instance().keep(terme.definition);
    addSujet(terme.sujet);
    m_termes.leave(id);
    m_termes[id] = std::move(terme);
    m_termes.enter(id);
    setModified();
    emit termeChanged(id);
    return true;
}

void GlossaireDocument::remove(RecordId id)
{
    if (!contains(id))
        return;
    m_termes.removeEntered(id);
    setModified();
    emit termeRemoved(id);
}

void GlossaireDocument::renameSujet(const QString &from, const QString &to)
{
    const QString old = rubrique(from);
    const QString name = trimBlanks(oneLine(to));
    if (name.isEmpty() || name == old || !m_termes.hasRubrique(old))
        return;
    const bool merges = m_termes.hasRubrique(name);
    const std::vector<RecordId> termes = sortedRecords(m_termes.under(old));
    m_termes.addRubrique(name);
    for (const RecordId id : termes) {
        TermeGlossaire &terme = m_termes[id];
        m_termes.leave(id);
        terme.sujet = name;
        while (merges && !m_termes.find(terme.mot, name).empty())
            terme.mot += '_';
        m_termes.enter(id);
    }
    m_termes.removeRubrique(old);
    setModified();
    emit reset();
}

void GlossaireDocument::removeSujet(const QString &sujet)
{
    const QString name = rubrique(sujet);
    if (!m_termes.hasRubrique(name))
        return;
    m_termes.removeRubrique(name);
    setModified();
    emit reset();
}

Document::Snapshot GlossaireDocument::snapshot() const
{
    return [termes = m_termes.toVector()](const QString &) { return writeGlossaire(termes); };
}

void GlossaireDocument::takeInAll(std::vector<TermeGlossaire> termes)
{
    termes = completedTermes(std::move(termes));
    keepDefinitions(termes);
    m_termes.assign(std::move(termes));
    for (RecordId id = m_termes.first(); id < m_termes.next(); ++id)
        m_termes.enter(id);
}
