#include "tarnel/search/findfield.h"

#include <QMouseEvent>

namespace tarnel
{

FindField::FindField(QWidget *parent)
    : QLineEdit(parent)
{
    // What is pasted with the mouse, or composed, comes without a key.
    connect(this, &QLineEdit::textEdited, this, [this] { m_isProposal = false; });
}

void FindField::keyPressEvent(QKeyEvent *event)
{
    m_isProposal = false;
    QLineEdit::keyPressEvent(event);
}

void FindField::mousePressEvent(QMouseEvent *event)
{
    QLineEdit::mousePressEvent(event);
    if (event->button() == Qt::RightButton && m_isProposal)
        selectAll(); // for what its menu pastes
}

void FindField::mouseReleaseEvent(QMouseEvent *event)
{
    QLineEdit::mouseReleaseEvent(event);
    if (event->button() == Qt::LeftButton && std::exchange(m_isProposal, false) && !hasSelectedText())
        selectAll();
}

} // namespace tarnel
