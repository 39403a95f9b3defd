#include "tarnel/core/references/referencelookup.h"

#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"
#include "common/documents/bibliography/renderrules.h"
#include "common/documents/lookup.h"
#include "tarnel/database/base.h"

#include <QHash>
#include <algorithm>

namespace tarnel
{

namespace
{

using Elements = Result<std::vector<ListedElement>>;
using FoundText = Result<std::optional<CitedText>>;

bool isFound(const std::optional<RecordId> &element)
{
    return element.has_value();
}

bool isFound(const std::vector<ListedElement> &elements)
{
    return !elements.empty();
}

// Word processors put in typographic apostrophes by themselves. So a cited text is looked up as it stands,
// then with the signs of the keyboard, then with those apostrophes.
template <class LookUp> auto inEachSpelling(const QString &cited, const LookUp &lookUp)
{
    const QString typed = withTypedSigns(cited);
    auto found = lookUp(cited);
    for (const QString &spelling : { typed, QString(typed).replace('\'', u'’') })
        if (found && !isFound(*found) && spelling != cited)
            found = lookUp(spelling);
    return found;
}

Elements elementsNamed(Base &base, Domain domain, RecordId document, const QString &text)
{
    Elements elements = base.elements(domain).findInDocument(document, text);
    if (elements)
        std::erase_if(*elements, [&](const ListedElement &element) { return element.text != text; });
    return elements;
}

// Those that differ in letter case count only when there is no other.
Elements termsNamed(Base &base, RecordId document, const QString &word)
{
    Elements terms = elementsNamed(base, Domain::Glossaire, document, word);
    return terms && terms->empty() ? base.termes().findInDocument(document, word) : terms;
}

Found findMediaIn(Base &base, RecordId document, const MediaReference &reference)
{
    const Domain domain = reference.domain;
    // Settled first, or the same title in another theme would be shown.
    const Found theme = inEachSpelling(
        reference.theme, [&](const QString &label) { return base.themes().find(document, domain, label); });
    if (!theme)
        return theme;
    if (*theme)
        return inEachSpelling(reference.title,
            [&](const QString &title) { return base.elements(domain).find(**theme, title); });
    const Elements elements = inEachSpelling(
        reference.title, [&](const QString &title) { return elementsNamed(base, domain, document, title); });
    if (!elements)
        return Found::failed(elements.reason());
    return elements->empty() ? std::nullopt : std::optional(elements->front().id);
}

// The one that a user would meet first, going through the sorted lists of a tab.
Found firstListed(Base &base, Domain domain, RecordId document, const Elements &elements)
{
    if (!elements)
        return Found::failed(elements.reason());
    if (elements->empty())
        return Found(std::nullopt);
    const Result<Labels> themes = base.themes().list(document, domain);
    if (!themes)
        return Found::failed(themes.reason());
    QHash<RecordId, QString> labels;
    for (const Label &theme : *themes)
        labels.insert(theme.id, theme.text);
    const auto comesBefore = [&](const ListedElement &one, const ListedElement &other) {
        return one.theme == other.theme ? frenchLess(one.text, other.text)
                                        : frenchLess(labels.value(one.theme), labels.value(other.theme));
    };
    return std::optional(std::ranges::min_element(*elements, comesBefore)->id);
}

QString textOf(const ReferenceRecord &reference)
{
    const QString indent = "    ";
    QString text = reference.reference + " : \n" + indent + reference.auteur + ",\n" + indent
        + reference.titre + ",\n";
    if (!reference.revue.isEmpty())
        text += indent + reference.revue + ",\n";
    if (!reference.edition.isEmpty())
        text += indent + reference.edition + ", ";
    if (!reference.pages.isEmpty())
        text += reference.pages + ", ";
    if (!reference.pays.isEmpty())
        text += reference.pays + ", ";
    text += reference.annee;
    while (text.endsWith(',') || text.back().isSpace()) // of an undated work
        text.chop(1);
    return endsWithStop(text) ? text : text + '.';
}

QString textOf(const TermeRecord &terme)
{
    return terme.themeLabel + '/' + terme.terme + " : \n\n" + terme.definition;
}

template <class Table> FoundText describe(const Found &found, Table table)
{
    if (!found)
        return FoundText::failed(found.reason());
    if (!*found)
        return FoundText(std::nullopt);
    const auto record = table.get(**found);
    if (!record)
        return FoundText::failed(record.reason());
    return std::optional(CitedText{ record->id, textOf(*record) });
}

// The texts of all elements, that of the first one in front.
template <class Table> FoundText describeAll(const Found &first, const Elements &elements, Table table)
{
    FoundText found = describe(first, table);
    if (!found || !*found)
        return found;
    QStringList texts{ (*found)->text };
    for (const ListedElement &each : *elements) {
        const auto record = table.get(each.id);
        if (!record)
            return FoundText::failed(record.reason());
        texts << textOf(*record);
    }
    texts.removeDuplicates(); // a work may stand in several themes
    (*found)->text = texts.join(blockSeparator);
    return found;
}

} // namespace

Result<std::optional<CitedMedia>> findMedia(Base &base, RecordId document, const MediaReference &reference)
{
    for (const RecordId place : { reference.document.value_or(document), document }) {
        const Found found = findMediaIn(base, place, reference);
        if (!found)
            return Result<std::optional<CitedMedia>>::failed(found.reason());
        if (*found)
            return std::optional(CitedMedia{ place, **found });
    }
    return std::optional<CitedMedia>();
}

FoundText findKey(Base &base, RecordId document, const QString &key)
{
    const auto find = [&](const QString &wanted) {
        return inEachSpelling(wanted, [&](const QString &spelling) {
            return elementsNamed(base, Domain::Bibliographie, document, spelling);
        });
    };
    Elements references = find(key);
    // The notebook gives a key its "a" when a second work of that author and year comes in.
    if (references && references->empty() && !bReferenceSuffixee(key))
        references = find(withLetter(key, u'a'));
    return describeAll(
        firstListed(base, Domain::Bibliographie, document, references), references, base.references());
}

FoundText findTerm(Base &base, RecordId document, const QString &piece, const QString &wholeWord)
{
    const auto distinct = [](QStringList words) {
        words.removeDuplicates();
        return words;
    };
    for (const QString &word : distinct({ wholeWord, withoutElision(wholeWord), piece })) {
        const Elements terms = inEachSpelling(
            word, [&](const QString &spelling) { return termsNamed(base, document, spelling); });
        if (!terms || !terms->empty())
            return describeAll(firstListed(base, Domain::Glossaire, document, terms), terms, base.termes());
    }
    for (const QString &word : distinct({ wholeWord, piece })) { // many terms contain the "il" of "lorsqu'il"
        const Elements terms = inEachSpelling(
            word, [&](const QString &spelling) { return base.termes().findContaining(document, spelling); });
        if (!terms || !terms->empty())
            return describe(firstListed(base, Domain::Glossaire, document, terms), base.termes());
    }
    return FoundText(std::nullopt);
}

} // namespace tarnel
