#include "common/gui/widgets/groupchoice.h"

#include "common/core/host.h"
#include "common/gui/widgets/recordview.h"

#include <QAbstractButton>
#include <QComboBox>

GroupChoice::GroupChoice(QComboBox &groups, RecordView &records, QAbstractButton &all,
    const QStringList &names, std::function<std::vector<RecordId>(const QString &)> recordsOf)
    : m_groups(groups)
    , m_records(records)
{
    records.setSelectionMode(QAbstractItemView::MultiSelection);
    const auto selectAll = [&records](bool selected) {
        if (selected)
            records.selectAll();
        else
            records.clearSelection();
    };
    const auto fill = [&, recordsOf = std::move(recordsOf), selectAll] {
        const BusyScope busy;
        records.setRecords(recordsOf(groups.currentText()));
        selectAll(all.isChecked());
    };
    groups.addItems(names);
    if (!names.isEmpty())
        fill();
    QObject::connect(&groups, &QComboBox::currentIndexChanged, &records, fill);
    QObject::connect(&all, &QAbstractButton::toggled, &records, selectAll);
}

QString GroupChoice::group() const
{
    return m_groups.currentText();
}

std::vector<RecordId> GroupChoice::chosen() const
{
    return m_records.selectedRecords();
}

void listReferences(RecordView &view, const BiblioDocument &biblio)
{
    view.setOrder([&biblio](RecordId id) { return keyAndTitle(biblio.reference(id)); },
        [&biblio](RecordId one, RecordId other) {
            return referenceLess(biblio.reference(one), biblio.reference(other));
        });
}

GroupChoice referenceChoice(
    QComboBox &themes, RecordView &references, QAbstractButton &all, const BiblioDocument &biblio)
{
    listReferences(references, biblio);
    return GroupChoice(themes, references, all, biblio.themes(),
        [&biblio](const QString &theme) { return biblio.referencesOfTheme(theme); });
}

void listTermes(RecordView &view, const GlossaireDocument &glossaire)
{
    view.setOrder([&glossaire](RecordId id) { return glossaire.terme(id).mot; },
        [&glossaire](RecordId one, RecordId other) {
            return termeLess(glossaire.terme(one), glossaire.terme(other));
        });
}
