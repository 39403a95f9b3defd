#pragma once

#include "common/gui/widgets/plaintextedit.h"

// The text of a reference model. It has one line: what breaks a line there is the tag "<CR>". On the screen
// it is wrapped anywhere but inside a tag.
class ModeleTexte : public PlainTextEdit
{
public:
    explicit ModeleTexte(QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;
};
