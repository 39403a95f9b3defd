#include "common/documents/biblio/bibliographie.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/records/keywordlines.h"
#include "common/documents/records/recordindex.h"

#include <array>
#include <cmath>

namespace
{

// The lines of a record, in the order in which they are written.
struct Line {
    QByteArrayView keyword;
    QString ReferenceBiblio::*field;
};
constexpr std::array<Line, 17> lines{ {
    { "une_ref_bibliographie", nullptr },
    { "le_sujet", &ReferenceBiblio::theme },
    { "la_reference", &ReferenceBiblio::reference },
    { "l_auteur", &ReferenceBiblio::auteurs },
    { "la_norme", &ReferenceBiblio::norme },
    { "le_titre", &ReferenceBiblio::titre },
    { "la_precision", &ReferenceBiblio::revue },
    { "mots_cles", &ReferenceBiblio::motsCles },
    { "l_edition", &ReferenceBiblio::edition },
    { "le_pays", &ReferenceBiblio::pays },
    { "le_num_volume", &ReferenceBiblio::volume },
    { "la_date", &ReferenceBiblio::date },
    { "l_annee", &ReferenceBiblio::annee },
    { "les_pages", &ReferenceBiblio::pages },
    { "l_isbn", &ReferenceBiblio::isbn },
    { "Modele_applicable", &ReferenceBiblio::modele },
    { "la_description", &ReferenceBiblio::description },
} };
constexpr int newRecord = 0;
constexpr int laDescription = int(lines.size()) - 1;

constexpr auto keywords = [] {
    std::array<QByteArrayView, lines.size()> result;
    for (size_t i = 0; i < lines.size(); ++i)
        result[i] = lines[i].keyword;
    return result;
}();

// What the lines of a record take without any value.
constexpr qsizetype shortestRecord = [] {
    qsizetype characters = 0;
    for (const Line &line : lines)
        characters += line.keyword.size() + 2;
    return characters - 1;
}();

void writeReference(KeywordWriter &writer, const ReferenceBiblio &reference)
{
    writer.keyword(newRecord);
    for (int i = newRecord + 1; i < laDescription; ++i)
        writer.value(i, reference.*lines[size_t(i)].field);
    writer.longValue(laDescription, reference.description);
}

Result<std::vector<ReferenceBiblio>> readReferences(const QString &path)
{
    const Result<QByteArray> bytes = readFile(path);
    if (!bytes)
        return Result<std::vector<ReferenceBiblio>>::failed(bytes.reason());
    std::vector<ReferenceBiblio> references = readBibliographie(*bytes);
    // Saving such a document would put an empty bibliography in the place of someone's letter.
    if (references.empty() && holdsText(*bytes))
        return Result<std::vector<ReferenceBiblio>>::failed("Ce fichier n'est pas une Bibliographie");
    return references;
}

bool isBlank(const ReferenceBiblio &reference)
{
    for (const Line &line : lines)
        if (line.field && line.field != &ReferenceBiblio::modele && !(reference.*line.field).isEmpty())
            return false;
    return true;
}

void tidy(ReferenceBiblio &reference)
{
    for (const Line &line : lines)
        if (line.field && line.field != &ReferenceBiblio::description)
            tidyLine(reference.*line.field);
    tidyRubrique(reference.theme);
    if (reference.modele.isEmpty())
        reference.modele = modeleNonDefini;
}

// --- Keys

bool isDigit(QChar c)
{
    return c >= u'0' && c <= u'9';
}

// A key without its closing bracket, if it has one.
QStringView keyBody(const QString &key)
{
    return QStringView(key).chopped(key.endsWith(u']') ? 1 : 0);
}

// Puts a mark where a key has its letter: behind the year, or behind a blank when there is none.
QString marked(const QString &key, const QString &mark)
{
    const QStringView body = keyBody(key);
    QString result = body.toString();
    if (!body.isEmpty() && !isDigit(body.back()))
        result += u' ';
    return result + mark + key.mid(body.size());
}

QChar letterOf(const QString &key)
{
    return bReferenceSuffixee(key) ? keyBody(key).back() : QChar();
}

QString withLetter(const QString &key, QChar letter)
{
    return marked(key, letter);
}

// The author's word: initials are passed over, but not when nothing follows them.
QString wordForKey(const QString &author)
{
    QString rest = trimBlanks(author);
    QString word = LeftOf(rest, " ");
    while (word.endsWith(u'.')) {
        const QString following = trimBlanks(rest.mid(word.size()));
        if (following.isEmpty())
            break;
        rest = following;
        word = LeftOf(rest, " ");
    }
    QString bare = word;
    if (word.endsWith(u','))
        bare = LeftOf(word, ",");
    else if (word.endsWith(u'.'))
        bare = LeftOf(word, ".");
    // A bracket inside a key would end it too early in the texts that name it.
    bare.remove(u'[').remove(u']');
    return bare.isEmpty() ? word.remove(u'[').remove(u']') : bare;
}

// The last two digits. A number of one digit keeps the place of its sign: " 5".
QString yearForKey(const QString &year)
{
    const double number = std::trunc(numericValue(year));
    const QString digits = QString::number(std::abs(number), 'f', 0);
    return digits.size() > 1 ? digits.right(2) : (number < 0 ? u'-' : u' ') + digits;
}

QString keyWithoutLetter(const QString &author, const QString &year)
{
    const bool hasYear = !trimBlanks(year).isEmpty();
    if (trimBlanks(author).isEmpty() && !hasYear)
        return {};
    return u'[' + wordForKey(author) + (hasYear ? u' ' + yearForKey(year) : QString()) + u']';
}

// The n-th way to tell a key from its likes: the letters from "b" on, "?", "?2", "?3"…
QString variant(const QString &key, int n)
{
    constexpr int letters = 'z' - 'b' + 1;
    if (n < letters)
        return withLetter(key, QChar(u'b' + n));
    return marked(key, n == letters ? QString("?") : '?' + QString::number(n - letters + 1));
}

} // namespace

std::vector<ReferenceBiblio> readBibliographie(const QByteArray &bytes)
{
    KeywordReader reader(bytes, keywords);
    std::vector<ReferenceBiblio> references;
    references.reserve(size_t(bytes.size() / shortestRecord));
    while (reader.next()) {
        const int keyword = reader.keyword();
        if (keyword == newRecord) {
            references.emplace_back();
        } else if (!references.empty()) {
            takeValue(references.back().*lines[size_t(keyword)].field,
                noneIfMinusOne(keyword == laDescription ? reader.longValue() : reader.value()));
        }
    }
    return references;
}

QByteArray writeBibliographie(const std::vector<ReferenceBiblio> &references)
{
    KeywordWriter writer(keywords);
    for (const ReferenceBiblio &reference : references)
        writeReference(writer, reference);
    return writer.bytes();
}

bool referenceAvant(const ReferenceBiblio &one, const ReferenceBiblio &other)
{
    if (const int order = frenchCompare(one.reference, other.reference))
        return order < 0;
    if (one.reference != other.reference)
        return one.reference < other.reference;
    return frenchCompare(one.titre, other.titre) < 0;
}

QString sCreeReference(
    const QString &author, const QString &year, const std::function<bool(const QString &)> &isTaken)
{
    const QString key = keyWithoutLetter(author, year);
    if (key.isEmpty() || (!isTaken(key) && !isTaken(withLetter(key, u'a'))))
        return key;
    for (char16_t letter = u'b'; letter <= u'z'; ++letter)
        if (const QString candidate = withLetter(key, letter); !isTaken(candidate))
            return candidate;
    return marked(key, "?");
}

QString nameForKey(const ReferenceBiblio &reference)
{
    for (const QString &name : { reference.norme, reference.auteurs })
        if (!trimBlanks(name).isEmpty())
            return name;
    return LeftOf(trimBlanks(reference.titre), " ");
}

bool bReferenceSuffixee(const QString &key)
{
    const QStringView body = keyBody(key);
    if (body.size() < 2 || body.back() < u'a' || body.back() > u'z')
        return false;
    const QChar before = body[body.size() - 2];
    return isDigit(before) || before == u' ';
}

QString sSansSuffixeReference(const QString &key)
{
    if (!bReferenceSuffixee(key))
        return key;
    QStringView body = keyBody(key);
    const QString closing = key.mid(body.size());
    body.chop(body[body.size() - 2] == u' ' ? 2 : 1);
    return body.toString() + closing;
}

QString sReferenceCourte(const QString &key, int characters)
{
    const QStringView body = keyBody(key);
    const QStringView head = body.first(std::min(body.size(), qsizetype(characters + key.contains(u'['))));
    const bool isMarked = bReferenceSuffixee(key) || body.endsWith(u'?');
    const QStringView unmarked = body.chopped(isMarked ? 1 : 0);
    const bool hasYear = unmarked.size() > 3 && isDigit(unmarked.back());
    const QStringView tail = body.last((hasYear ? 2 : 0) + (isMarked ? 1 : 0));
    return head.toString() + (tail.isEmpty() ? "" : " ") + tail.toString() + key.mid(body.size());
}

Outcome BiblioDocument::load(const QString &path)
{
    Result<std::vector<ReferenceBiblio>> references = readReferences(path);
    if (!references)
        return Outcome::failed(references.reason());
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
    std::vector<RecordId> toLetter;
    file.forEach([&](RecordId, const ReferenceBiblio &incoming) {
        const auto same = other(incoming.reference, incoming.theme, -1);
        if (same && m_references[*same].titre != incoming.titre) {
            toLetter.push_back(m_references.add(incoming));
        } else if (!same || how.priority == Insertion::Priority::Incoming) {
            if (same)
                m_references.removeEntered(*same);
            m_references.addEntered(incoming);
        }
    });
    giveFreeKeys(toLetter);
    setModified();
    emit reset();
    return Outcome::done();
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

std::vector<RecordId> BiblioDocument::referencesDuTheme(const QString &theme) const
{
    return sortedRecords(m_references.under(rubrique(theme)), [this](RecordId one, RecordId other) {
        return referenceAvant(m_references[one], m_references[other]);
    });
}

int BiblioDocument::nombreReferences(const QString &theme) const
{
    return int(m_references.under(rubrique(theme)).size());
}

std::optional<RecordId> BiblioDocument::find(const QString &key, const QString &theme) const
{
    return other(trimBlanks(key), rubrique(theme), -1);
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
    const auto isTaken = [&](const QString &key) { return other(key, name, except).has_value(); };
    const QString key = sCreeReference(author, year, isTaken);
    if (contains(except)) {
        const ReferenceBiblio &edited = m_references[except];
        const bool isSameWork = trimBlanks(author) == nameForKey(edited) && trimBlanks(year) == edited.annee;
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
    if (!reference.reference.isEmpty() && other(reference.reference, reference.theme, -1))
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
    if (!contains(id) || other(reference.reference, reference.theme, id))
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

void BiblioDocument::remove(RecordId id, bool reletter)
{
    if (!contains(id))
        return;
    const ReferenceBiblio gone = m_references[id];
    m_references.removeEntered(id);
    setModified();
    emit referenceRemoved(id);
    if (reletter && bReferenceSuffixee(gone.reference))
        closeGap(gone.reference, gone.theme);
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
        if (other(m_references[id].reference, name, id))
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

QByteArray BiblioDocument::fileContent() const
{
    KeywordWriter writer(keywords);
    forEach([&](RecordId, const ReferenceBiblio &reference) { writeReference(writer, reference); });
    return writer.bytes();
}

std::optional<RecordId> BiblioDocument::other(const QString &key, const QString &theme, RecordId self) const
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
        if (reference.reference.isEmpty() || other(reference.reference, reference.theme, id))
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
            = [&](const QString &candidate) { return other(candidate, reference.theme, id).has_value(); };
        QString free = key;
        if (!isKeyless || isTaken(key) || isTaken(withLetter(key, u'a'))) {
            int &next = tried[{ key, reference.theme }];
            do
                free = variant(key, next++);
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
    const auto holder = other(key, reference.theme, newcomer);
    if (holder && !other(first, reference.theme, newcomer))
        changeKey(*holder, first);
}

void BiblioDocument::closeGap(const QString &key, const QString &theme)
{
    const QString plain = sSansSuffixeReference(key);
    const QChar gone = letterOf(key);
    char16_t free = gone.unicode();
    for (char16_t letter = free + 1; letter <= u'z'; ++letter)
        if (const auto id = other(withLetter(plain, letter), theme, -1))
            changeKey(*id, withLetter(plain, free++));
    if (gone > u'b' || other(plain, theme, -1))
        return;
    // One that stays alone needs no letter.
    std::vector<RecordId> rest;
    for (const QChar letter : { u'a', u'b', u'c' })
        if (const auto id = other(withLetter(plain, letter), theme, -1))
            rest.push_back(*id);
    if (rest.size() == 1)
        changeKey(rest.front(), plain);
}
