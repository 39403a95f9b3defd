#pragma once

#include <QWidget>

// A band that shades from its bottom to its top, with a caption that runs upwards.
class LogoVertical : public QWidget
{
public:
    using QWidget::QWidget;

    const QString &caption() const { return m_caption; }
    void setCaption(const QString &caption);
    // Black to the desktop's highlight, unless others are set.
    void setColours(const QColor &start, const QColor &end);
    QColor startColour() const { return m_start; }
    QColor endColour() const { return m_end; }

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QString m_caption;
    QColor m_start = Qt::black;
    QColor m_end = palette().color(QPalette::Highlight);
};
