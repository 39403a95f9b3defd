#include "common/documents/bibliography/bibliographie.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/bibliography/referencekeys.h"
#include "common/documents/records/recordindex.h"

Outcome BiblioDocument::load(const QString &path)
{
    Result<std::vector<ReferenceBiblio>> references = readBiblioFile(path);
    if (!references)
        return Outcome::failed(references.reason());
    showProgress("Initialisation de la liste des thèmes...");
    takeInAll(std::move(*references));
    setPath(path);
    setModified(false);
    emit reset();
    return Outcome::done();
}

Outcome BiblioDocument::insert(const QString &path, const Insertion &how)
{
    // On its own first: keys that the file lacks come out as they would if it were opened, so that a file
    // inserted twice is recognised.
    BiblioDocument file;
    if (const Outcome outcome = whileWaiting({}, [&] { return file.load(path); }); !outcome)
        return outcome;
    const QHash<RecordId, RecordId> twins = twinsIn(file);
    std::vector<RecordId> toLetter;
    file.forEach([&](RecordId id, ReferenceBiblio incoming) {
        if (const auto twin = twins.find(id); twin != twins.end()) {
            if (how.priority != Insertion::Priority::Incoming)
                return;
            incoming.reference = m_references[*twin].reference;
            m_references.removeEntered(*twin);
        }
        if (holderOf(incoming.reference, incoming.theme, -1))
            toLetter.push_back(m_references.add(std::move(incoming)));
        else
            m_references.addEntered(std::move(incoming));
    });
    giveFreeKeys(toLetter);
    setModified();
    emit reset();
    return Outcome::done();
}

QHash<RecordId, RecordId> BiblioDocument::twinsIn(const BiblioDocument &file) const
{
    QHash<RecordId, RecordId> twins;
    QSet<RecordId> paired;
    file.forEach([&](RecordId id, const ReferenceBiblio &incoming) {
        const auto holder = holderOf(incoming.reference, incoming.theme, -1);
        if (holder && m_references[*holder].titre == incoming.titre) {
            twins.insert(id, *holder);
            paired.insert(*holder);
        }
    });

    const auto workOf = [](const ReferenceBiblio &reference) {
        return reference.theme + '\n' + reference.titre + '\n' + plainKey(reference.reference);
    };
    QHash<QString, QList<RecordId>> unpaired;
    forEach([&](RecordId id, const ReferenceBiblio &reference) {
        if (!paired.contains(id))
            unpaired[workOf(reference)] += id;
    });
    file.forEach([&](RecordId id, const ReferenceBiblio &incoming) {
        const auto same = twins.contains(id) ? unpaired.end() : unpaired.find(workOf(incoming));
        if (same != unpaired.end() && !same->isEmpty())
            twins.insert(id, same->takeFirst());
    });
    return twins;
}

void BiblioDocument::replaceAll(std::vector<ReferenceBiblio> references)
{
    takeInAll(std::move(references));
    setModified();
    emit reset();
}

QStringList BiblioDocument::themes() const
{
    return m_references.rubriques();
}

bool BiblioDocument::hasTheme(const QString &theme) const
{
    return m_references.hasRubrique(rubrique(theme));
}

void BiblioDocument::addTheme(const QString &theme)
{
    if (hasTheme(theme))
        return;
    m_references.addRubrique(rubrique(theme));
    emit themesChanged();
}

std::vector<RecordId> BiblioDocument::referencesOfTheme(const QString &theme) const
{
    return sortedRecords(m_references.under(rubrique(theme)), [this](RecordId one, RecordId other) {
        return referenceLess(m_references[one], m_references[other]);
    });
}

int BiblioDocument::referenceCount(const QString &theme) const
{
    return int(m_references.under(rubrique(theme)).size());
}

std::optional<RecordId> BiblioDocument::find(const QString &key, const QString &theme) const
{
    return holderOf(trimBlanks(key), rubrique(theme), -1);
}

std::vector<RecordId> BiblioDocument::findKey(const QString &key) const
{
    return m_references.findFolded(trimBlanks(key));
}

QStringList BiblioDocument::valuesOf(QString ReferenceBiblio::*field) const
{
    QSet<QString> values;
    forEach([&](RecordId, const ReferenceBiblio &reference) { values.insert(reference.*field); });
    values.remove(QString());
    return inFrenchOrder(values.values());
}

QString BiblioDocument::newKey(
    const QString &author, const QString &year, const QString &theme, RecordId except) const
{
    const QString name = rubrique(theme);
    const auto isTaken = [&](const QString &key) { return holderOf(key, name, except).has_value(); };
    const QString key = sCreeReference(author, year, isTaken);
    if (contains(except)) {
        const ReferenceBiblio &edited = m_references[except];
        const QString before = keyWithoutLetter(nameForKey(edited), edited.annee);
        const bool isSameWork = before.compare(keyWithoutLetter(author, year), Qt::CaseInsensitive) == 0;
        const bool isSameKey
            = edited.theme == name && sSansSuffixeReference(edited.reference) == sSansSuffixeReference(key);
        if ((isSameWork || isSameKey) && !isTaken(edited.reference))
            return edited.reference;
    }
    return key;
}

std::optional<RecordId> BiblioDocument::add(ReferenceBiblio reference)
{
    tidy(reference);
    if (!reference.reference.isEmpty() && holderOf(reference.reference, reference.theme, -1))
        return std::nullopt;
    addTheme(reference.theme);
    const bool isKeyless = reference.reference.isEmpty();
    const RecordId id
        = isKeyless ? m_references.add(std::move(reference)) : m_references.addEntered(std::move(reference));
    if (isKeyless)
        giveFreeKeys({ id });
    setModified();
    emit referenceAdded(id);
    giveFirstLetter(id);
    return id;
}

bool BiblioDocument::replace(RecordId id, ReferenceBiblio reference)
{
    tidy(reference);
    if (!contains(id) || holderOf(reference.reference, reference.theme, id))
        return false;
    const ReferenceBiblio before = m_references[id];
    addTheme(reference.theme);
    m_references.leave(id);
    m_references[id] = std::move(reference);
    if (m_references[id].reference.isEmpty())
        giveFreeKeys({ id });
    else
        m_references.enter(id);
    setModified();
    emit referenceChanged(id);
    if (m_references[id].reference != before.reference || m_references[id].theme != before.theme)
        giveFirstLetter(id);
    return true;
}

void BiblioDocument::remove(RecordId id)
{
    if (!contains(id))
        return;
    m_references.removeEntered(id);
    setModified();
    emit referenceRemoved(id);
}

void BiblioDocument::renameTheme(const QString &from, const QString &to)
{
    const QString old = rubrique(from);
    const QString name = trimBlanks(oneLine(to));
    if (name.isEmpty() || name == old || !m_references.hasRubrique(old))
        return;
    const std::vector<RecordId> moving = sortedRecords(m_references.under(old));
    m_references.addRubrique(name);
    std::vector<RecordId> toLetter;
    for (const RecordId id : moving) {
        m_references.leave(id);
        m_references[id].theme = name;
        if (holderOf(m_references[id].reference, name, id))
            toLetter.push_back(id);
        else
            m_references.enter(id);
    }
    giveFreeKeys(toLetter);
    m_references.removeRubrique(old);
    setModified();
    emit reset();
}

void BiblioDocument::removeTheme(const QString &theme)
{
    const QString name = rubrique(theme);
    if (!m_references.hasRubrique(name))
        return;
    m_references.removeRubrique(name);
    setModified();
    emit reset();
}

void BiblioDocument::renameModele(const QString &from, const QString &to)
{
    std::vector<RecordId> followers;
    forEach([&](RecordId id, const ReferenceBiblio &reference) {
        if (reference.modele == from)
            followers.push_back(id);
    });
    for (const RecordId id : followers)
        m_references[id].modele = to;
    if (!followers.empty())
        setModified();
    for (const RecordId id : followers)
        emit referenceChanged(id);
    emit modeleRenamed(from, to);
}

Document::Snapshot BiblioDocument::snapshot() const
{
    return [references = m_references.toVector()](const QString &) { return writeBibliographie(references); };
}

std::optional<RecordId> BiblioDocument::holderOf(
    const QString &key, const QString &theme, RecordId self) const
{
    for (const RecordId id : m_references.find(key, theme))
        if (id != self)
            return id;
    return std::nullopt;
}

void BiblioDocument::takeInAll(std::vector<ReferenceBiblio> references)
{
    std::erase_if(references, isBlank);
    m_references.assign(std::move(references));
    // The keys that the file gives come first, since texts name them: what is made up keeps clear of them.
    std::vector<RecordId> toLetter;
    for (RecordId id = m_references.first(); id < m_references.next(); ++id) {
        ReferenceBiblio &reference = m_references[id];
        tidy(reference);
        if (reference.reference.isEmpty() || holderOf(reference.reference, reference.theme, id))
            toLetter.push_back(id);
        else
            m_references.enter(id);
    }
    giveFreeKeys(toLetter);
}

void BiblioDocument::giveFreeKeys(const std::vector<RecordId> &references)
{
    QHash<std::pair<QString, QString>, int> tried; // thousands may share one name and year
    for (const RecordId id : references) {
        ReferenceBiblio &reference = m_references[id];
        const bool isKeyless = reference.reference.isEmpty();
        QString key = isKeyless ? keyWithoutLetter(nameForKey(reference), reference.annee)
                                : sSansSuffixeReference(reference.reference);
        if (key.isEmpty())
            key = "[_]";
        const auto isTaken
            = [&](const QString &candidate) { return holderOf(candidate, reference.theme, id).has_value(); };
        QString free = key;
        if (!isKeyless || isTaken(key) || isTaken(withLetter(key, u'a'))) {
            int &next = tried[{ key, reference.theme }];
            do
                free = keyVariant(key, next++);
            while (isTaken(free));
        }
        reference.reference = free;
        m_references.enter(id);
    }
}

void BiblioDocument::changeKey(RecordId id, const QString &key)
{
    m_references.leave(id);
    m_references[id].reference = key;
    m_references.enter(id);
    emit referenceChanged(id);
}

void BiblioDocument::giveFirstLetter(RecordId newcomer)
{
    const ReferenceBiblio reference = m_references[newcomer];
    if (letterOf(reference.reference) != u'b')
        return;
    const QString key = sSansSuffixeReference(reference.reference);
    const QString first = withLetter(key, u'a');
    const auto holder = holderOf(key, reference.theme, newcomer);
    if (holder && !holderOf(first, reference.theme, newcomer))
        changeKey(*holder, first);
}
