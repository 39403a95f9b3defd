#pragma once

#include "common/gui/widgets/titletree.h"
#include "tarnel/database/stylerepository.h"

#include <QElapsedTimer>

namespace tarnel
{

// A tree of titles, drawn as its TreeAppearance says. Branches are open when they arrive. A click on the
// selected title edits it, unless it only brings the focus back.
class TreeView : public TitleTree
{
    Q_OBJECT

public:
    explicit TreeView(QWidget *parent = nullptr);
    using QTreeView::edit;

    const TreeAppearance &appearance() const { return m_appearance; }
    void setAppearance(const TreeAppearance &appearance);

    // Takes over the title that is being typed, if there is one. False when it could not be stored, which the
    // model's renameFailed() tells.
    bool finishTitle();

    void reset() override;
    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;
    void keyboardSearch(const QString &typed) override;

public slots:
    // Under the name by which the Edit menu finds it on the control that has the focus.
    void undo() { emit clipboardKeyPressed(Qt::Key_Z, true); }

signals:
    // C, V, X or Z.
    void clipboardKeyPressed(Qt::Key key, bool withControl);
    // Typed here, it was meant for a text.
    void textRefused();

protected:
    bool event(QEvent *event) override;
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override;
    void focusOutEvent(QFocusEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void initViewItemOption(QStyleOptionViewItem *option) const override;
    void drawBranches(QPainter *painter, const QRect &rect, const QModelIndex &index) const override;
    void rowsInserted(const QModelIndex &parent, int first, int last) override;

private:
    void cancelWaitingEdit();
    QRect titleRect(const QModelIndex &index) const;
    void openBranches(const QModelIndex &parent, int first, int last);
    void drawLines(QPainter &painter, QRect cell, int leftEdge, const QModelIndex &index) const;
    void drawSign(QPainter &painter, const QRect &cell, bool open) const;

    TreeAppearance m_appearance;
    QElapsedTimer m_focused;
    bool m_clickBringsFocus = false;
};

} // namespace tarnel
