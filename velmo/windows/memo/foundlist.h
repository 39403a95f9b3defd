#pragma once

#include <QKeyEvent>
#include <QListView>

namespace velmo
{

// The first arrow key selects the first item found. Qt has made that one current with the focus, and would
// go on from it. Enter does what a double-click does; Qt's own signal for both comes at a single click on
// some desktops.
class FoundList : public QListView
{
public:
    using QListView::QListView;

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        const bool isArrow = event->key() == Qt::Key_Down || event->key() == Qt::Key_Up;
        const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (isArrow && selectedIndexes().isEmpty())
            setCurrentIndex(model()->index(0, 0));
        else if (isEnter && currentIndex().isValid())
            emit doubleClicked(currentIndex());
        else
            QListView::keyPressEvent(event);
    }
};

} // namespace velmo
