#include "common/gui/widgets/choices.h"

#include "common/core/text.h"

#include <QComboBox>
#include <QSet>
#include <QSignalBlocker>
#include <algorithm>

void refillChoices(QComboBox &box, const QStringList &entries)
{
    QSet<QString> before;
    for (int i = 0; i < box.count(); ++i)
        before.insert(box.itemText(i));
    const QString chosen = box.currentText();

    auto place = entries.indexOf(chosen);
    if (place < 0 && before.size() == entries.size()) {
        QStringList added = entries;
        added.removeIf([&](const QString &entry) { return before.contains(entry); });
        if (added.size() == 1)
            place = entries.indexOf(added.first());
    }
    const QSignalBlocker quiet(box);
    box.clear();
    box.addItems(entries);
    box.setCurrentIndex(entries.isEmpty() ? -1 : int(std::max<qsizetype>(place, 0)));
}

void refillSearchedGroups(QComboBox &box, QStringList groups)
{
    const std::optional<QString> chosen = searchedGroup(box);
    const QString all = "Tous...";
    const auto allRow = std::ranges::upper_bound(groups, all, frenchLess) - groups.begin();
    groups.insert(allRow, all);
    const auto row = chosen ? groups.indexOf(*chosen) : -1;

    const QSignalBlocker quiet(box);
    box.clear();
    box.addItems(groups);
    box.setItemData(int(allRow), true); // a theme may have the same name
    box.setCurrentIndex(int(row < 0 ? allRow : row));
}

std::optional<QString> searchedGroup(const QComboBox &box)
{
    const bool isAll = box.currentIndex() < 0 || box.currentData().isValid();
    return isAll ? std::nullopt : std::optional(box.currentText());
}
