#include "common/gui/widgets/logovertical.h"

#include <QPainter>

namespace
{

constexpr int inset = 16; // before and after the caption

} // namespace

void LogoVertical::setCaption(const QString &caption)
{
    m_caption = caption;
    updateGeometry();
    update();
}

void LogoVertical::setColours(const QColor &start, const QColor &end)
{
    m_start = start;
    m_end = end;
    update();
}

QSize LogoVertical::sizeHint() const
{
    return { fontMetrics().height() + inset, fontMetrics().horizontalAdvance(m_caption) + 2 * inset };
}

void LogoVertical::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    QLinearGradient shades(0, height(), 0, 0);
    shades.setColorAt(0, m_start);
    shades.setColorAt(1, m_end);
    painter.fillRect(rect(), shades);

    painter.translate(0, height());
    painter.rotate(-90);
    painter.setPen(Qt::white);
    painter.drawText(QRect(inset, 0, height() - inset, width()), Qt::AlignLeft | Qt::AlignVCenter, m_caption);
}
