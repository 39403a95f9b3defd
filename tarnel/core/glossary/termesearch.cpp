#include "tarnel/core/glossary/termesearch.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"
#include "tarnel/database/base.h"

#include <algorithm>

namespace tarnel
{

namespace
{

constexpr int printedWidth = 75;

QString labelOf(const QString &word, const QString &sujet)
{
    return termeLabel({ .mot = word, .sujet = sujet });
}

FoundTermes sorted(QHash<RecordId, FoundTerme> termes)
{
    std::vector<RecordId> ids(termes.keyBegin(), termes.keyEnd());
    std::ranges::sort(ids); // equal labels stand in the order of their rows
    ids = sortedByText(ids, [&](RecordId id) { return termes.value(id).label; });
    return { std::move(termes), std::move(ids) };
}

} // namespace

Result<FoundTermes> findTermes(Base &base, RecordId document, const GlossaireCriteria &criteria)
{
    const GlossaireFilter filter(criteria);
    const bool inOneDocument = criteria.bySujet && criteria.sujet;
    QHash<RecordId, FoundTerme> found;
    const Outcome read = base.termes().forEach([&](TermeRecord &&terme) {
        if (terme.themeLabel.isEmpty() || (inOneDocument && terme.document != document))
            return;
        if (filter.matches({ terme.terme, terme.definition, terme.themeLabel, terme.langue }))
            found.insert(terme.id, { terme.document, labelOf(terme.terme, terme.themeLabel) });
    });
    return read ? sorted(std::move(found)) : Result<FoundTermes>::failed(read.reason());
}

Result<std::optional<FoundTerme>> currentTerme(Base &base, RecordId id)
{
    using Current = Result<std::optional<FoundTerme>>;
    const auto listed = base.termes().listed(id);
    if (!listed)
        return Current::failed(listed.reason());
    if (!*listed)
        return Current(std::nullopt);
    const auto terme = base.termes().get(id);
    if (!terme)
        return Current::failed(terme.reason());
    return std::optional(FoundTerme{ terme->document, labelOf(terme->terme, terme->themeLabel) });
}

Result<FoundTermes> currentTermes(Base &base, RecordId document, const QHash<RecordId, FoundTerme> &found)
{
    const auto present = base.termes().ofDocument(document);
    if (!present)
        return Result<FoundTermes>::failed(present.reason());
    QHash<RecordId, FoundTerme> termes = found;
    termes.removeIf([&](QHash<RecordId, FoundTerme>::iterator terme) { return terme->document == document; });
    for (const TermeRecord &terme : *present)
        if (found.contains(terme.id))
            termes.insert(terme.id, { document, labelOf(terme.terme, terme.themeLabel) });
    return sorted(std::move(termes));
}

Result<QString> printedTermes(Base &base, const std::vector<RecordId> &ids, const QString &separator)
{
    QString text;
    for (const RecordId id : ids) {
        const auto terme = base.termes().get(id);
        if (!terme)
            return Result<QString>::failed(terme.reason());
        text += sWrapText(labelOf(terme->terme, terme->themeLabel) + '\n' + terme->definition, printedWidth,
                    {}, paperTabColumns)
            + separator;
    }
    return text;
}

Found findWordInSujet(Base &base, RecordId document, RecordId sujet, const QString &word)
{
    if (const Found exact = base.termes().find(sujet, word); !exact || *exact)
        return exact;
    for (const auto search : { &TermeRepository::findInDocument, &TermeRepository::findContaining }) {
        auto termes = (base.termes().*search)(document, word);
        if (!termes)
            return Found::failed(termes.reason());
        std::erase_if(*termes, [&](const ListedElement &terme) { return terme.theme != sujet; });
        if (!termes->empty())
            return std::optional(std::ranges::min_element(*termes, frenchLess, &ListedElement::text)->id);
    }
    return Found(std::nullopt);
}

} // namespace tarnel
