#pragma once

#include <QMouseEvent>
#include <QTreeView>

namespace velmo
{

// Tells when a click has chosen another item, which may have taken a question.
class MemoTree : public QTreeView
{
    Q_OBJECT

public:
    using QTreeView::QTreeView;

signals:
    void clickedAnother();

protected:
    void mousePressEvent(QMouseEvent *event) override
    {
        const QPersistentModelIndex before = currentIndex();
        QTreeView::mousePressEvent(event);
        if (event->button() == Qt::LeftButton && currentIndex() != before)
            emit clickedAnother();
    }
};

} // namespace velmo
