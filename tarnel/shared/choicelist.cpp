#include "tarnel/shared/choicelist.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/widgets/choicebox.h"
#include "tarnel/core/labels.h"
#include "tarnel/core/succeeded.h"

#include <QStringListModel>
#include <algorithm>

namespace tarnel
{

namespace
{

constexpr int manyLabels = 2000; // fewer are read before anybody could notice

} // namespace

ChoiceList::ChoiceList(ChoiceBox &box, ChoiceRepository table, Order order)
    : m_box(box)
    , m_table(table)
    , m_order(order)
{
    m_box.setModel(new QStringListModel(&box)); // takes a whole list at once, unlike the box's own
    m_box.aboutToChoose = [this] { takeIn(true); };
    update();
}

void ChoiceList::update()
{
    takeIn(false);
}

void ChoiceList::readAgain()
{
    m_newest = 0;
    update();
}

void ChoiceList::takeIn(bool evenIfMany)
{
    const Result<Label> newest = m_table.newest();
    if (!succeeded(newest))
        return;
    const int missing = newest->id - m_newest;
    if (missing == 0 || (missing > 1 && newest->id > manyLabels && !evenIfMany))
        return;

    m_box.changeEntries([&](const QString &typed) {
        if (missing == 1 && m_newest > 0)
            insert(newest->text);
        else if (!refill(newest->id > manyLabels))
            return;
        m_newest = newest->id;
        m_box.setCurrentIndex(int(model().stringList().indexOf(typed)));
    });
}

QStringListModel &ChoiceList::model() const
{
    return *static_cast<QStringListModel *>(m_box.model());
}

void ChoiceList::insert(const QString &label)
{
    int place = m_box.count();
    if (m_order == Order::French) {
        const QStringList entries = model().stringList();
        place = int(std::ranges::upper_bound(entries, label, frenchLess) - entries.begin());
    }
    m_box.insertItem(place, label);
}

bool ChoiceList::refill(bool isLong)
{
    const auto read = [this]() -> Result<QStringList> {
        const Result<Labels> labels = m_table.list();
        if (!labels)
            return Result<QStringList>::failed(labels.reason());
        QStringList entries = labelTexts(*labels);
        if (m_order == Order::French)
            std::ranges::sort(entries, frenchLess);
        return entries;
    };
    const auto entries
        = isLong ? whileWaiting("Initialisation des listes de choix bibliographiques...", read) : read();
    if (succeeded(entries))
        model().setStringList(*entries);
    return bool(entries);
}

} // namespace tarnel
