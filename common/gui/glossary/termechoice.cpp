#include "common/gui/glossary/termechoice.h"

#include "common/core/host.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/recordview.h"

#include <QComboBox>
#include <numeric>

TermeChoice::TermeChoice(QComboBox &sujets, RecordView &termes, QAbstractButton &all,
    const GlossaireSource &source, const TermeChoiceNames &names)
    : m_source(source)
{
    if (!names.sujets.isEmpty())
        sujets.setObjectName(names.sujets);
    if (!names.termes.isEmpty())
        termes.setObjectName(names.termes);
    makePale(sujets);
    makePale(termes);
    termes.setOrder([this](RecordId index) { return m_listed[size_t(index)].mot; }, std::less<RecordId>());
    m_choice.emplace(sujets, termes, all, source.sujets(), [this, &termes](const QString &sujet) {
        termes.setRecords({}); // the list paints while its next entries are read
        return list(sujet);
    });
}

std::vector<RecordId> TermeChoice::list(const QString &sujet)
{
    m_listed.clear();
    if (auto listed = whileWaiting({}, [&] { return m_source.listedTermes(sujet); }))
        m_listed = std::move(*listed);
    else
        ErrorReport("Erreur de récupération des données", listed.reason());
    std::vector<RecordId> indexes(m_listed.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    return indexes;
}

Result<std::vector<ChosenSujet>> TermeChoice::read(bool oneSujet, bool forTextExport) const
{
    if (!oneSujet)
        return whileWaiting({}, [&] { return m_source.everything(forTextExport); });

    std::vector<RecordId> ids = m_choice->chosen();
    for (RecordId &id : ids)
        id = m_listed[size_t(id)].id;
    auto termes = whileWaiting({}, [&] { return m_source.termes(ids); });
    if (!termes)
        return Result<std::vector<ChosenSujet>>::failed(termes.reason());
    return std::vector<ChosenSujet>{ { sujet(), std::move(*termes) } };
}
