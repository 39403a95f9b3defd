#pragma once

#include <QList>
#include <QStringList>

class QAction;

// Makes a menu entry stand for the recent file of this rank, from 1: "&2 /the/path". The whole path is its
// data and its help line.
void showRecentFile(QAction &entry, int rank, const QString &path);

// The same for a fixed row of entries. Those beyond the last path are hidden, and with the last of them the
// separator.
void MajMenuFichierOuvert(const QList<QAction *> &entries, QAction *separator, const QStringList &paths);
