#pragma once

#include "tarnel/database/stylerepository.h"

#include <QTreeView>

namespace tarnel
{

// A tree of titles, drawn as its TreeAppearance says. Branches are open when they arrive. A click on the
// selected title edits it.
class TreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit TreeView(QWidget *parent = nullptr);

    const TreeAppearance &appearance() const { return m_appearance; }
    void setAppearance(const TreeAppearance &appearance);

    void reset() override;
    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;

public slots:
    // Under the name by which the Edit menu finds it on the control that has the focus.
    void undo() { emit clipboardKeyPressed(Qt::Key_Z, true); }

signals:
    // C, V, X or Z.
    void clipboardKeyPressed(Qt::Key key, bool withControl);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void initViewItemOption(QStyleOptionViewItem *option) const override;
    void drawBranches(QPainter *painter, const QRect &rect, const QModelIndex &index) const override;
    void rowsInserted(const QModelIndex &parent, int first, int last) override;

private:
    void openBranches(const QModelIndex &parent, int first, int last);
    void drawLines(QPainter &painter, QRect cell, int leftEdge, const QModelIndex &index) const;
    void drawSign(QPainter &painter, const QRect &cell, bool open) const;

    TreeAppearance m_appearance;
    int m_widestRow = 0; // of those that were shown
};

} // namespace tarnel
