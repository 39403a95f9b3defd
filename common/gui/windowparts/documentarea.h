#pragma once

#include <QKeySequence>
#include <QMdiSubWindow>
#include <QPointer>

class QMdiArea;

// The frame of a document window. Which keys close it would else depend on the desktop.
class DocumentFrame : public QMdiSubWindow
{
public:
    explicit DocumentFrame(const QList<QKeySequence> &closingKeys);
    ~DocumentFrame() override;

protected:
    void changeEvent(QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    void settleFocus();

    QPointer<QWidget> m_control; // that had the window's keyboard when it came back to the front
};

void scrollToStart(QMdiArea &area);

// From now on a window that is higher than the area moves with the caret, or with the field that Tab has come
// to. What the mouse was pressed on, or is pressed on when the user comes back from another program, stays
// below the pointer until a key follows.
void followFocus(QMdiArea &area);

// The commands that arrange the document windows of a main window.
void cascadeWindows(QMdiArea &area);
void arrangeWindowIcons(QMdiArea &area);
