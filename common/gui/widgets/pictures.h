#pragma once

#include <QIcon>
#include <QLabel>

// Shows the program's icon of this name.
inline void setPicture(QLabel *label, const QString &name, const QSize &size = { 32, 32 })
{
    label->setPixmap(QIcon(":/icons/" + name + ".svg").pixmap(size));
}
