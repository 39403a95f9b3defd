#include "common/gui/widgets/choices.h"

#include <QComboBox>
#include <QSet>
#include <QSignalBlocker>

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
