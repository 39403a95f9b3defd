#pragma once

#include <QPlainTextEdit>

// Every field of several lines. Qt 6.4's own crashes when an empty clipboard is pasted into it, by a key or
// by the middle button, and freezes over a very long text without blanks.
class PlainTextEdit : public QPlainTextEdit
{
public:
    explicit PlainTextEdit(QWidget *parent = nullptr);

protected:
    void insertFromMimeData(const QMimeData *source) override;
};
