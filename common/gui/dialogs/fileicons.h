#pragma once

#include <QFileIconProvider>
#include <QHash>
#include <QIcon>

// The icons and types of files by their names alone, for every view of a folder. Qt's own provider reads the
// first bytes of each file in it, also of those that are not shown: that drops the lock of the open base, and
// freezes the window on a slow disk.
class FileIcons : public QFileIconProvider
{
public:
    using QFileIconProvider::icon;
    QIcon icon(const QFileInfo &file) const override;
    QString type(const QFileInfo &file) const override;

private:
    // By type. For an icon that the theme lacks, Qt searches all its folders again at every request.
    mutable QHash<QString, QIcon> m_icons;
};
