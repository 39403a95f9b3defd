#pragma once

#include <QWidget>

// A band that shades from its bottom to its top, with a caption that runs upwards.
class LogoVertical : public QWidget
{
public:
    using QWidget::QWidget;

    void setCaption(const QString &caption);
    // Black to the desktop's highlight, unless others are set.
    void setColours(const QColor &start, const QColor &end);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QString m_caption;
    QColor m_start = Qt::black;
    QColor m_end = palette().color(QPalette::Highlight);
};
