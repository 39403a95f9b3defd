#pragma once

#include "common/gui/widgets/plaintextedit.h"

// The text of a reference model. It has one line: what breaks a line there is the tag "<CR>". On the screen
// it is wrapped anywhere but inside a tag.
class ModeleTexte : public PlainTextEdit
{
public:
    explicit ModeleTexte(QWidget *parent = nullptr);

    // Where the last mouse click left the caret; 0 before any.
    int clickedPosition() const { return m_clickedPosition; }

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;

private:
    int m_clickedPosition = 0;
};
