#include "common/documents/lookup.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

#include <algorithm>

namespace
{

bool isMark(QChar c)
{
    return c.isPunct() || c.isSymbol() || iFindPunctuation(c) == 0;
}

QString withoutOuterMarks(QString text)
{
    while (!text.isEmpty() && (isMark(text.front()) || text.front().isSpace()))
        text.remove(0, 1);
    while (!text.isEmpty() && (isMark(text.back()) || text.back().isSpace()))
        text.chop(1);
    return text;
}

// What a selection may mean, the likeliest first: the word that it is a piece of, then as it is, for terms
// that hold a mark themselves, then without the marks around it, then the part before a mark inside it.
struct Candidates {
    QStringList texts;
    QString word; // the one to name when nothing is found
};

Candidates candidates(const QString &selection, const QString &clickedWord)
{
    const QString bare = withoutOuterMarks(selection);
    const QString word = withoutElision(bare);
    QStringList texts{ clickedWord, withoutElision(clickedWord), selection.trimmed(), bare, word };
    if (const auto mark = iFindPunctuation(word); mark > 0)
        texts << word.first(mark).trimmed();
    texts.removeAll(QString());
    texts.removeDuplicates();
    return { texts, word };
}

// How well a value fits what was looked for: 0 exactly, 1 but for the letter case, 2 it contains it.
int rank(const QString &value, const QString &wanted)
{
    if (value == wanted)
        return 0;
    return folded(value) == folded(wanted) ? 1 : 2;
}

// Sorts records by rank, then as the lists show them.
template <class Document, class Record>
void sortFound(std::vector<RecordId> &ids, const Document &records, QString Record::*field,
    const QString &wanted, QString Record::*rubrique, bool (*before)(const Record &, const Record &))
{
    struct Found {
        RecordId id;
        int rank;
        const Record *record;
    };
    std::vector<Found> found;
    for (const RecordId id : ids)
        found.push_back({ id, rank(records(id).*field, wanted), &records(id) });
    std::stable_sort(found.begin(), found.end(), [&](const Found &one, const Found &other) {
        if (one.rank != other.rank)
            return one.rank < other.rank;
        if (const int order = frenchCompare(one.record->*rubrique, other.record->*rubrique))
            return order < 0;
        return before(*one.record, *other.record);
    });
    std::transform(found.begin(), found.end(), ids.begin(), [](const Found &one) { return one.id; });
}

std::vector<RecordId> termesWith(const GlossaireDocument &glossaire, const QString &wanted, bool wholeWord)
{
    std::vector<RecordId> ids;
    if (wholeWord) {
        ids = glossaire.findMot(wanted);
    } else {
        const QString part = folded(wanted);
        glossaire.forEach([&](RecordId id, const TermeGlossaire &terme) {
            if (folded(terme.mot).contains(part))
                ids.push_back(id);
        });
    }
    const auto record = [&](RecordId id) -> const TermeGlossaire & { return glossaire.terme(id); };
    sortFound(ids, record, &TermeGlossaire::mot, wanted, &TermeGlossaire::sujet, termeLess);
    return ids;
}

std::vector<RecordId> referencesWith(
    const BiblioDocument &bibliographie, QString ReferenceBiblio::*field, const QString &wanted, bool whole)
{
    std::vector<RecordId> ids;
    const QString part = folded(wanted);
    if (whole && field == &ReferenceBiblio::reference) {
        ids = bibliographie.findKey(wanted);
    } else {
        bibliographie.forEach([&](RecordId id, const ReferenceBiblio &reference) {
            const QString value = folded(reference.*field);
            if (whole ? value == part : value.contains(part))
                ids.push_back(id);
        });
    }
    const auto record = [&](RecordId id) -> const ReferenceBiblio & { return bibliographie.reference(id); };
    sortFound(ids, record, field, wanted, &ReferenceBiblio::theme, referenceLess);
    return ids;
}

void showReferences(LookupResult &result, const BiblioDocument &bibliographie)
{
    QStringList blocks;
    for (const RecordId id : result.references)
        blocks << AfficheReferenceDansTexte(bibliographie.reference(id));
    result.text = blocks.join(blockSeparator);
}

LookupResult noBibliographie()
{
    LookupResult result;
    result.message = "Aucune Bibliographie n'est chargée pour une recherche de référence.";
    return result;
}

LookupResult lookUpTerme(
    const QString &selection, const GlossaireDocument *glossaire, bool wholeWord, const QString &clickedWord)
{
    LookupResult result;
    if (!glossaire) {
        result.message = "Aucun Glossaire n'est chargé pour une recherche de définition.";
        return result;
    }
    auto [texts, word] = candidates(selection, clickedWord);
    if (word.isEmpty()) {
        result.message = "Recherche sur un Terme nul impossible.";
        return result;
    }
    // "eau" in "d'eau" means the term "eau" rather than "château d'eau".
    std::ranges::stable_partition(
        texts, [&](const QString &text) { return !glossaire->findMot(text).empty(); });
    for (const QString &text : texts) {
        result.sought = text;
        result.termes = termesWith(*glossaire, text, wholeWord);
        if (!result.termes.empty())
            break;
    }
    if (result.termes.empty()) {
        result.sought = word;
        result.message = "Le terme <" + word + ">  est inconnu dans la base du Glossaire.";
    }
    QStringList blocks;
    for (const RecordId id : result.termes)
        blocks << AfficheTermeDansTexte(glossaire->terme(id));
    result.text = blocks.join(blockSeparator);
    return result;
}

// The bracketed key that a selection belongs to. A double click selects only a word of it.
struct BracketedKey {
    QString text;
    bool certain = false; // the selection begins with the bracket or just behind it
};

BracketedKey keyAround(const QString &text, qsizetype start, qsizetype end)
{
    const QString selection = text.mid(start, end - start);
    const auto bracket = selection.indexOf(u'[');
    const bool holdsBracket = bracket >= 0 && isMark(selection.front());
    // Keys never go over a line's end.
    const QStringView before = QStringView(text).first(start);
    const auto from = holdsBracket
        ? start + bracket
        : std::max({ before.lastIndexOf(u'['), before.lastIndexOf(u']'), before.lastIndexOf(u'\n') });
    if (from < 0 || text[from] != u'[')
        return {};
    const auto lineEnd = text.indexOf(u'\n', from);
    const auto to = text.indexOf(u']', from);
    if (to < 0 || (lineEnd >= 0 && lineEnd < to))
        return holdsBracket ? BracketedKey{ selection.mid(bracket).trimmed(), true } : BracketedKey{};
    return { text.mid(from, to + 1 - from), holdsBracket || from == start - 1 };
}

} // namespace

QString wordAround(const QString &text, qsizetype start, qsizetype end)
{
    const auto isLetter = [&](qsizetype at) {
        return at >= 0 && at < text.size() && (text[at].isLetterOrNumber() || text[at].isMark());
    };
    const auto isInWord = [&](qsizetype at) {
        return isLetter(at)
            || (isLetter(at - 1) && isLetter(at + 1) && QStringView(u"-\u2011'’").contains(text[at]));
    };
    if (start >= end || !isInWord(start))
        return {};
    while (isInWord(start - 1))
        --start;
    while (isInWord(end))
        ++end;
    return text.mid(start, end - start);
}

QString withoutElision(const QString &word)
{
    const QString plain = folded(word);
    const auto mark = plain.indexOf(u'\'');
    const bool isElided = mark == 1 || (mark > 1 && plain.first(mark).endsWith(u"qu"));
    return isElided ? word.mid(mark + 1) : word;
}

QString AfficheTermeDansTexte(const TermeGlossaire &terme)
{
    QString text = "\t--- Sujet : " + terme.sujet + " ---\n--> TERME : " + terme.mot;
    if (!terme.definition.isEmpty())
        text += "\nDEFINITION : \n" + terme.definition.text();
    return text;
}

QString AfficheReferenceDansTexte(const ReferenceBiblio &reference, bool extendedFields)
{
    QString text = "\t--- THEME : " + reference.theme + " ---";
    const auto add = [&](const QString &label, const QString &value) {
        if (!value.isEmpty())
            text += '\n' + label + " : " + value;
    };
    add("REFERENCE", reference.reference);
    add("AUTEUR", reference.auteurs);
    add("TITRE", reference.titre);
    add("REVUE", reference.revue);
    add("EDITION", reference.edition);
    add("PAYS", reference.pays);
    if (extendedFields) {
        add("NBRE PAGES", reference.nombrePages);
        add("NBRE TOMES", reference.nombreTomes);
        add("GENRE", reference.genre);
        add("LANGUE", reference.langue);
    }
    add("VOLUME", reference.volume);
    if (extendedFields)
        add("DATE", reference.date);
    add("ANNEE", reference.annee);
    add("PAGE", reference.pages);
    add("ISBN", reference.isbn);
    add("DESCRIPTION", reference.description);
    return text;
}

LookupResult RechercheDefinitionSelection(const QString &text, qsizetype start, qsizetype end,
    const GlossaireDocument *glossaire, const BiblioDocument *bibliographie, bool wholeWord,
    const QString &clickedWord)
{
    while (start < end && text[start].isSpace())
        ++start;
    while (end > start && text[end - 1].isSpace())
        --end;
    if (start >= end)
        return {};
    const BracketedKey key = keyAround(text, start, end);
    const QString selection = text.mid(start, end - start);
    if (key.text.isEmpty())
        return lookUpTerme(selection, glossaire, wholeWord, clickedWord);
    // Brackets hold remarks too, whose words are looked up like any other.
    const LookupResult reference = RechercheReferenceSelection(key.text, bibliographie, wholeWord);
    if (reference.found() || selection.contains(u'['))
        return reference;
    const LookupResult terme = lookUpTerme(selection, glossaire, wholeWord, clickedWord);
    return terme.found() || !key.certain ? terme : reference;
}

std::optional<RecordId> lookUpInSujet(const QString &selection, const GlossaireDocument &glossaire,
    const QString &sujet, const QString &clickedWord)
{
    const QStringList texts = candidates(selection, clickedWord).texts;
    for (const bool wholeWord : { true, false })
        for (const QString &text : texts)
            for (const RecordId id : termesWith(glossaire, text, wholeWord))
                if (glossaire.terme(id).sujet == rubrique(sujet))
                    return id;
    return std::nullopt;
}

LookupResult RechercheReferenceSelection(
    const QString &selection, const BiblioDocument *bibliographie, bool wholeKey)
{
    const QString key = selection.trimmed();
    if (key.isEmpty())
        return {};
    if (!bibliographie)
        return noBibliographie();
    LookupResult result;
    result.sought = key;
    result.references = referencesWith(*bibliographie, &ReferenceBiblio::reference, key, wholeKey);
    // A text may have named the key before it got a letter.
    if (result.references.empty() && !wholeKey && key.endsWith(u']'))
        result.references
            = referencesWith(*bibliographie, &ReferenceBiblio::reference, key.chopped(1), false);
    if (result.references.empty())
        result.message = "La référence <" + key + ">  est inconnue dans la base Bibliographie";
    showReferences(result, *bibliographie);
    return result;
}

LookupResult lookUpAuteur(const QString &selection, const BiblioDocument *bibliographie, bool wholeField,
    const QString &clickedWord)
{
    if (selection.trimmed().isEmpty())
        return {};
    if (!bibliographie)
        return noBibliographie();
    LookupResult result;
    const auto [texts, word] = candidates(selection, clickedWord);
    for (const QString &text : texts) {
        result.sought = text;
        result.references = referencesWith(*bibliographie, &ReferenceBiblio::auteurs, text, wholeField);
        if (!result.references.empty())
            break;
    }
    if (result.references.empty()) {
        result.sought = word;
        result.message = "Auteur inconnu dans la base Bibliographie.";
    }
    showReferences(result, *bibliographie);
    return result;
}
