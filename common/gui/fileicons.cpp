#include "common/gui/fileicons.h"

#include "common/core/heldfile.h"

#include <QIcon>

QIcon FileIcons::icon(const QFileInfo &file) const
{
    return isHeldFile(file.filePath()) ? icon(File) : QFileIconProvider::icon(file);
}

QString FileIcons::type(const QFileInfo &file) const
{
    return isHeldFile(file.filePath()) ? "Base ouverte" : QFileIconProvider::type(file);
}
