#pragma once

#include "common/gui/widgets/titletree.h"

#include <QMouseEvent>

namespace velmo
{

// Tells when a click has chosen another item, which may have taken a question.
class MemoTree : public TitleTree
{
    Q_OBJECT

public:
    using TitleTree::TitleTree;

signals:
    void clickedAnother();

protected:
    void mousePressEvent(QMouseEvent *event) override
    {
        const QPersistentModelIndex before = currentIndex();
        TitleTree::mousePressEvent(event);
        if (event->button() == Qt::LeftButton && currentIndex() != before)
            emit clickedAnother();
    }
};

} // namespace velmo
