#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

// The field of a window that the focus left last. Typing goes on there when the user keeps what was typed: in
// a list the next letter would choose again, and the question come back.
class LeftField : public QObject
{
public:
    explicit LeftField(QWidget *window);

    void resume() const;

private:
    QPointer<QWidget> m_field;
};
