#include "velmo/windows/pathlabel.h"

#include <QPainter>

namespace velmo
{

PathLabel::PathLabel(QWidget *parent)
    : QLabel(parent)
{
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    setFrameStyle(QFrame::Panel | QFrame::Sunken);
    setTextFormat(Qt::PlainText);
    setMargin(2);
}

void PathLabel::setPath(const QString &path)
{
    setText(path);
    setToolTip(path.toHtmlEscaped());
}

void PathLabel::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    drawFrame(&painter);
    const QRect place = contentsRect().adjusted(margin() + 2, 0, -margin(), 0);
    painter.drawText(
        place, Qt::AlignVCenter, fontMetrics().elidedText(text(), Qt::ElideMiddle, place.width()));
}

} // namespace velmo
