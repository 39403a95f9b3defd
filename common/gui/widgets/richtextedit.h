#pragma once

#include "common/gui/widgets/textcontrol.h"

#include <QTextEdit>

// An editor of rich text that holds nothing but what rtfdocument.h stores. Its clipboard speaks RTF and plain
// text, never HTML. It has no context menu of its own: it emits customContextMenuRequested.
// The document given to setDocument stays its owner's, and keeps its default font whatever the window's is.
class RichTextEdit : public TextControl<QTextEdit>
{
    Q_OBJECT

public:
    explicit RichTextEdit(QWidget *parent = nullptr);

protected:
    QMimeData *createMimeDataFromSelection() const override;
    bool canInsertFromMimeData(const QMimeData *source) const override;
    void insertFromMimeData(const QMimeData *source) override;
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    // What is written anew keeps the format of the first letter that goes.
    void replaceSelection(const QString &text);
    void removeLetters(QKeyEvent *event);
    void breakParagraph();
    void restoreFirstLine();

    bool m_isSelectionReturned = false; // as it was when another window gave the keyboard back
};
