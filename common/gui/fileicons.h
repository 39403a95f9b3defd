#pragma once

#include <QFileIconProvider>

// The icons and types of files, for every view of a folder. Qt's own provider reads the first bytes of each
// file in it, also of those that are not shown, which would drop the lock of the open base.
class FileIcons : public QFileIconProvider
{
public:
    using QFileIconProvider::icon;
    QIcon icon(const QFileInfo &file) const override;
    QString type(const QFileInfo &file) const override;
};
