#pragma once

#include <QPlainTextEdit>

namespace velmo
{

// The text of a reference model. It has one line: what breaks a line there is the tag "<CR>".
class ModeleTexte : public QPlainTextEdit
{
public:
    using QPlainTextEdit::QPlainTextEdit;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;
};

} // namespace velmo
