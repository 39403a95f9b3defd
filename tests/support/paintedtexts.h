#pragma once

#include <QEvent>
#include <QLabel>

// The texts that a label has really painted.
class PaintedTexts : public QObject
{
public:
    explicit PaintedTexts(QLabel *label)
        : m_label(label)
    {
        label->installEventFilter(this);
    }

    QStringList texts;

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::Paint && !m_label->text().isEmpty())
            texts << m_label->text();
        return false;
    }

private:
    QLabel *m_label;
};
