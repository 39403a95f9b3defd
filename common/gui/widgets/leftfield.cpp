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
    if (m_field && m_field->isVisible())
        m_field->setFocus();
}
