#pragma once

#include <QKeyEvent>
#include <QListView>

namespace velmo
{

// The first arrow key selects the first item found. Qt has made that one current with the focus, and would
// go on from it.
class FoundList : public QListView
{
public:
    using QListView::QListView;

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        const bool isArrow = event->key() == Qt::Key_Down || event->key() == Qt::Key_Up;
        if (isArrow && selectedIndexes().isEmpty())
            setCurrentIndex(model()->index(0, 0));
        else
            QListView::keyPressEvent(event);
    }
};

} // namespace velmo
