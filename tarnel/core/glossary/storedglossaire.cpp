#include "tarnel/core/glossary/storedglossaire.h"

#include "tarnel/core/labels.h"
#include "tarnel/database/base.h"

#include <algorithm>

namespace tarnel
{

namespace
{

TermeGlossaire termeOf(const TermeRecord &record)
{
    return { record.terme, record.definition, record.themeLabel };
}

} // namespace

StoredGlossaire::StoredGlossaire(Base &base, Labels sujets)
    : m_base(base)
    , m_sujets(std::move(sujets))
{
}

QStringList StoredGlossaire::sujets() const
{
    return labelTexts(m_sujets);
}

Result<std::vector<ListedTerme>> StoredGlossaire::listedTermes(const QString &sujet) const
{
    std::vector<ListedTerme> listed;
    const auto found = std::ranges::find(m_sujets, sujet, &Label::text);
    if (found == m_sujets.end())
        return listed;
    auto words = m_base.termes().list(found->id);
    if (!words)
        return Result<std::vector<ListedTerme>>::failed(words.reason());
    std::ranges::sort(*words, labelLess);
    for (const Label &word : *words)
        listed.push_back({ word.id, word.text });
    return listed;
}

Result<std::vector<TermeGlossaire>> StoredGlossaire::termes(const std::vector<RecordId> &ids) const
{
    std::vector<TermeGlossaire> termes;
    for (const RecordId id : ids) {
        const auto record = m_base.termes().get(id);
        if (!record)
            return Result<std::vector<TermeGlossaire>>::failed(record.reason());
        termes.push_back(termeOf(*record));
    }
    return termes;
}

Result<std::vector<ChosenSujet>> StoredGlossaire::everything(bool) const
{
    std::vector<ChosenSujet> all;
    for (const Label &sujet : m_sujets) {
        auto records = m_base.termes().ofTheme(sujet.id);
        if (!records)
            return Result<std::vector<ChosenSujet>>::failed(records.reason());
        std::ranges::sort(*records, labelLess, [](const TermeRecord &terme) {
            return Label{ terme.id, terme.terme };
        });
        ChosenSujet &chosen = all.emplace_back(ChosenSujet{ sujet.text, {} });
        std::ranges::transform(*records, std::back_inserter(chosen.termes), termeOf);
    }
    return all;
}

} // namespace tarnel
