#include "common/documents/glossaire.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/keywordlines.h"
#include "common/documents/recordindex.h"

#include <algorithm>

namespace
{

enum Keyword { MotGlossaire, LeMot, LeSujet, LaDefinition };
constexpr QByteArrayView keywords[] = { "mot_glossaire", "le_mot", "le_sujet", "la_definition" };

void writeTerme(KeywordWriter &writer, const TermeGlossaire &terme)
{
    writer.keyword(MotGlossaire);
    writer.value(LeMot, terme.mot);
    writer.value(LeSujet, terme.sujet);
    writer.longValue(LaDefinition, terme.definition.text());
}

void tidy(TermeGlossaire &terme)
{
    tidyLine(terme.mot);
    tidyRubrique(terme.sujet);
}

Result<std::vector<TermeGlossaire>> readTermes(const QString &path)
{
    const Result<QByteArray> bytes = readFile(path);
    if (!bytes)
        return Result<std::vector<TermeGlossaire>>::failed(bytes.reason());
    std::vector<TermeGlossaire> termes = readGlossaire(*bytes);
    // Saving such a document would put an empty glossary in the place of someone's letter.
    if (termes.empty() && holdsText(*bytes))
        return Result<std::vector<TermeGlossaire>>::failed("Ce fichier n'est pas un Glossaire");
    return termes;
}

// What files may lack is made up here: older programs wrote terms that their lists never showed.
std::vector<TermeGlossaire> completed(std::vector<TermeGlossaire> termes)
{
    std::erase_if(termes, [](const TermeGlossaire &terme) {
        return terme.mot.isEmpty() && terme.sujet.isEmpty() && terme.definition.isEmpty();
    });
    for (TermeGlossaire &terme : termes) {
        tidy(terme);
        if (terme.mot.isEmpty())
            terme.mot = "_";
    }
    return termes;
}

void keepDefinitions(const std::vector<TermeGlossaire> &termes)
{
    std::vector<const StoredText *> definitions;
    definitions.reserve(termes.size());
    for (const TermeGlossaire &terme : termes)
        definitions.push_back(&terme.definition);
    TextStore::instance().keep(definitions);
}

} // namespace

std::vector<TermeGlossaire> readGlossaire(const QByteArray &bytes)
{
    std::vector<TermeGlossaire> termes;
    KeywordReader reader(bytes, keywords);
    while (reader.next()) {
        if (reader.keyword() == MotGlossaire) {
            termes.emplace_back();
            continue;
        }
        if (termes.empty())
            continue;
        TermeGlossaire &terme = termes.back();
        switch (reader.keyword()) {
        case LeMot:
            takeValue(terme.mot, reader.value());
            break;
        case LeSujet:
            takeValue(terme.sujet, noneIfMinusOne(reader.value()));
            break;
        case LaDefinition:
            if (const QString definition = reader.longValue(); !definition.isEmpty())
                terme.definition = definition;
            break;
        }
    }
    return termes;
}

QByteArray writeGlossaire(const std::vector<TermeGlossaire> &termes)
{
    KeywordWriter writer(keywords);
    for (const TermeGlossaire &terme : termes)
        writeTerme(writer, terme);
    return writer.bytes();
}

bool termeAvant(const TermeGlossaire &one, const TermeGlossaire &other)
{
    const int order = frenchCompare(one.mot, other.mot);
    return order != 0 ? order < 0 : one.mot < other.mot;
}

Outcome GlossaireDocument::load(const QString &path)
{
    Result<std::vector<TermeGlossaire>> termes = readTermes(path);
    if (!termes)
        return Outcome::failed(termes.reason());
    takeInAll(std::move(*termes));
    setPath(path);
    setModified(false);
    emit reset();
    return Outcome::done();
}

Outcome GlossaireDocument::insert(const QString &path, const Insertion &how)
{
    Result<std::vector<TermeGlossaire>> read = whileWaiting({}, [&] { return readTermes(path); });
    if (!read)
        return Outcome::failed(read.reason());
    std::vector<TermeGlossaire> termes = completed(std::move(*read));
    keepDefinitions(termes);
    const RecordId before = m_termes.next();
    for (TermeGlossaire &terme : termes) {
        if (how.removeDuplicates) {
            std::vector<RecordId> same = equals(terme.mot, terme.sujet);
            std::erase_if(same, [&](RecordId id) { return id >= before; });
            if (!same.empty() && how.priority == Insertion::Priority::Existing)
                continue;
            for (const RecordId id : same)
                drop(id);
        }
        takeIn(std::move(terme));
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
    return inFrenchOrder(m_sujets.keys());
}

bool GlossaireDocument::hasSujet(const QString &sujet) const
{
    return m_sujets.contains(rubrique(sujet));
}

void GlossaireDocument::addSujet(const QString &sujet)
{
    if (hasSujet(sujet))
        return;
    m_sujets[rubrique(sujet)];
    emit sujetsChanged();
}

std::vector<RecordId> GlossaireDocument::termesDuSujet(const QString &sujet) const
{
    const QSet<RecordId> termes = m_sujets.value(rubrique(sujet));
    return sortedRecords(
        termes, [this](RecordId one, RecordId other) { return termeAvant(m_termes[one], m_termes[other]); });
}

int GlossaireDocument::nombreTermes(const QString &sujet) const
{
    return int(m_sujets.value(rubrique(sujet)).size());
}

std::optional<RecordId> GlossaireDocument::find(const QString &mot, const QString &sujet) const
{
    const std::vector<RecordId> found = equals(trimBlanks(mot), rubrique(sujet));
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::vector<RecordId> GlossaireDocument::findMot(const QString &mot) const
{
    const QString wanted = folded(trimBlanks(mot));
    std::vector<RecordId> found;
    m_mots.candidates(wanted, [&](RecordId id) {
        if (folded(m_termes[id].mot) == wanted)
            found.push_back(id);
    });
    std::sort(found.begin(), found.end());
    return found;
}

std::optional<RecordId> GlossaireDocument::add(TermeGlossaire terme)
{
    tidy(terme);
    if (terme.mot.isEmpty() || !equals(terme.mot, terme.sujet).empty())
        return std::nullopt;
    TextStore::instance().keep(terme.definition);
    addSujet(terme.sujet);
    const RecordId id = takeIn(std::move(terme));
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
    if (isRenamed && !equals(terme.mot, terme.sujet).empty())
        return false;
    TextStore::instance().keep(terme.definition);
    addSujet(terme.sujet);
    leaveIndex(id);
    m_termes[id] = std::move(terme);
    enterIndex(id);
    setModified();
    emit termeChanged(id);
    return true;
}

void GlossaireDocument::remove(RecordId id)
{
    if (!contains(id))
        return;
    drop(id);
    setModified();
    emit termeRemoved(id);
}

void GlossaireDocument::renameSujet(const QString &from, const QString &to)
{
    const QString old = rubrique(from);
    const QString name = trimBlanks(oneLine(to));
    if (name.isEmpty() || name == old || !m_sujets.contains(old))
        return;
    const bool merges = m_sujets.contains(name);
    const std::vector<RecordId> termes = sortedRecords(m_sujets.value(old));
    m_sujets[name];
    for (const RecordId id : termes) {
        TermeGlossaire &terme = m_termes[id];
        leaveIndex(id);
        terme.sujet = name;
        while (merges && !equals(terme.mot, name).empty())
            terme.mot += '_';
        enterIndex(id);
    }
    m_sujets.remove(old);
    setModified();
    emit reset();
}

void GlossaireDocument::removeSujet(const QString &sujet)
{
    const QString name = rubrique(sujet);
    if (!m_sujets.contains(name))
        return;
    for (const RecordId id : m_sujets.value(name))
        drop(id);
    m_sujets.remove(name);
    setModified();
    emit reset();
}

QByteArray GlossaireDocument::fileContent() const
{
    KeywordWriter writer(keywords);
    forEach([&](RecordId, const TermeGlossaire &terme) { writeTerme(writer, terme); });
    return writer.bytes();
}

std::vector<RecordId> GlossaireDocument::equals(const QString &mot, const QString &sujet) const
{
    std::vector<RecordId> found;
    m_mots.candidates(mot, [&](RecordId id) {
        if (m_termes[id].mot == mot && m_termes[id].sujet == sujet)
            found.push_back(id);
    });
    std::sort(found.begin(), found.end());
    return found;
}

void GlossaireDocument::takeInAll(std::vector<TermeGlossaire> termes)
{
    termes = completed(std::move(termes));
    keepDefinitions(termes);
    m_sujets.clear();
    m_mots.clear(qsizetype(termes.size()));
    m_termes.assign(std::move(termes));
    for (RecordId id = m_termes.first(); id < m_termes.next(); ++id)
        enterIndex(id);
}

RecordId GlossaireDocument::takeIn(TermeGlossaire terme)
{
    const RecordId id = m_termes.add(std::move(terme));
    enterIndex(id);
    return id;
}

void GlossaireDocument::enterIndex(RecordId id)
{
    const TermeGlossaire &terme = m_termes[id];
    m_sujets[terme.sujet].insert(id);
    m_mots.insert(terme.mot, id);
}

void GlossaireDocument::leaveIndex(RecordId id)
{
    const TermeGlossaire &terme = m_termes[id];
    m_sujets[terme.sujet].remove(id);
    m_mots.remove(terme.mot, id);
}

void GlossaireDocument::drop(RecordId id)
{
    leaveIndex(id);
    m_termes.remove(id);
}
