#include "common/gui/widgets/pathlabel.h"

#include <QStyle>
#include <QStylePainter>

PathLabel::PathLabel(QWidget *parent)
    : QLabel(parent)
{
    setTextFormat(Qt::PlainText);
    setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
    setMargin(2);
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
}

void PathLabel::setPath(const QString &path)
{
    setText(path);
    setToolTip("<qt>" + path.toHtmlEscaped() + "</qt>"); // a folder may be named like markup
}

void PathLabel::paintEvent(QPaintEvent *event)
{
    QFrame::paintEvent(event);
    const QRect area = contentsRect().adjusted(margin(), 0, -margin(), 0);
    QStylePainter painter(this);
    painter.drawItemText(area, int(alignment()), palette(), isEnabled(),
        fontMetrics().elidedText(text(), Qt::ElideMiddle, area.width()), foregroundRole());
}
