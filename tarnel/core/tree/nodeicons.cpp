#include "tarnel/core/tree/nodeicons.h"

#include <QHash>

namespace tarnel
{

QIcon nodeIcon(NodeKind kind, bool hasText)
{
    static QHash<QString, QIcon> icons;
    const QString name
        = QString(":/icons/") + (kind == NodeKind::Feuille ? "feuille" : "noeud") + (hasText ? "" : "-empty");
    if (!icons.contains(name)) {
        QIcon icon(name + ".svg");
        icon.addFile(name + "-selected.svg", {}, QIcon::Selected);
        icons.insert(name, icon);
    }
    return icons.value(name);
}

} // namespace tarnel
