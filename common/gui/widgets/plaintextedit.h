#pragma once

#include "common/gui/widgets/textcontrol.h"

#include <QPlainTextEdit>

// Every field of several lines. Qt 6.4's own crashes when an empty clipboard is pasted into it, by a key or
// by the middle button, or text dropped into the last line of a long paragraph, and freezes over a very long
// text without blanks. And it deletes at Ctrl+D and Ctrl+K, which are commands elsewhere.
class PlainTextEdit : public TextControl<QPlainTextEdit>
{
public:
    explicit PlainTextEdit(QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;
};
