#pragma once

#include <QObject>
#include <QPointer>
#include <QRect>

class QWidget;

// Moves a place by as little as gets it inside the area, and cuts what is larger than that.
QRect moveInside(QRect place, const QRect &area);

// From now on a window that the program shows is no larger than the screen, and moves when its contents make
// it grow past an edge.
void keepWindowsOnScreen();

// Remembers where a window stands, in the keys `left`, `top`, `width`, `height` (twips) and `windowstate` of
// a section of the settings. Make it with the window (for a document window: its QMdiSubWindow). A maximised
// window keeps the place it had before, and goes back to it when it is restored.
class WindowPlace : public QObject
{
public:
    WindowPlace(QWidget *window, const QString &section);

    // Before a main window shows: a small screen does not get the whole size that it was designed with.
    void fitScreen();
    // Before or after the window shows. What is stored may come from another screen: the window ends up
    // where the user can reach it. Without a stored place it stays as it is. A main window that was minimised
    // shows all the same.
    void restore();
    // Only whether it was maximised or minimised.
    void restoreState();
    // Into the settings, whose own save() writes them.
    void save() const;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QRect normalPlace() const;
    int storedState() const;

    QPointer<QWidget> m_window;
    QString m_section;
    QRect m_normal;
};
