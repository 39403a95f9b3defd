#include "common/gui/dialogs/fileicons.h"

#include <QIcon>
#include <QMimeDatabase>

namespace
{

QMimeType typeByName(const QFileInfo &file)
{
    return QMimeDatabase().mimeTypeForFile(file, QMimeDatabase::MatchExtension);
}

} // namespace

QIcon FileIcons::icon(const QFileInfo &file) const
{
    if (!file.isFile())
        return QFileIconProvider::icon(file);
    const QMimeType type = typeByName(file);
    if (!m_icons.contains(type.name()))
        m_icons[type.name()]
            = QIcon::fromTheme(type.iconName(), QIcon::fromTheme(type.genericIconName(), icon(File)));
    return m_icons.value(type.name());
}

QString FileIcons::type(const QFileInfo &file) const
{
    if (!file.isFile())
        return QFileIconProvider::type(file);
    const QMimeType type = typeByName(file);
    return type.isDefault() ? "Fichier" : type.comment();
}
