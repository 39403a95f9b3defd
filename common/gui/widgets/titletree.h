#pragma once

#include <QTreeView>

// A tree of one column, as wide as the widest title that it has shown: measuring all of them would take
// seconds. It never shrinks by itself, so that a scroll bar cannot come and go for ever. A click chooses the
// row that it began on, also when the hand slips.
class TitleTree : public QTreeView
{
public:
    explicit TitleTree(QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    QItemSelectionModel::SelectionFlags selectionCommand(
        const QModelIndex &index, const QEvent *event = nullptr) const override;
    void fitColumn();
    void forgetTitles() { m_widestRow = 0; }

private:
    int m_widestRow = 0;
};
