#include "common/gui/windowparts/recentfilesmenu.h"

#include <QAction>
#include <QApplication>
#include <QFontMetrics>

void showRecentFile(QAction &entry, int rank, const QString &path)
{
    constexpr int widestPath = 600;
    QString shown = QFontMetrics(QApplication::font()).elidedText(path, Qt::ElideMiddle, widestPath);
    shown.replace('&', "&&"); // which is no access key
    entry.setText(QString("&%1 %2").arg(rank).arg(shown));
    entry.setStatusTip(path);
    entry.setData(path);
}

void MajMenuFichierOuvert(const QList<QAction *> &entries, QAction *separator, const QStringList &paths)
{
    for (int i = 0; i < entries.size(); ++i) {
        showRecentFile(*entries[i], i + 1, paths.value(i));
        entries[i]->setVisible(i < paths.size());
    }
    separator->setVisible(!paths.isEmpty());
}
