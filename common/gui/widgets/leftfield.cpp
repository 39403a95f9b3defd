#include "common/gui/widgets/leftfield.h"

#include <QApplication>

LeftField::LeftField(QWidget *window)
    : QObject(window)
{
    connect(qApp, &QApplication::focusChanged, this, [this, window](QWidget *left) {
        if (left && window->isAncestorOf(left) && left->testAttribute(Qt::WA_InputMethodEnabled))
            m_field = left;
    });
}

void LeftField::resume() const
{
    if (!m_field || !m_field->isVisible())
        return;
    const auto *window = static_cast<QWidget *>(parent());
    const QWidget *focus = window->window()->focusWidget();
    if (!focus || window->isAncestorOf(focus)) // else the user is at work beside this one
        m_field->setFocus();
}
