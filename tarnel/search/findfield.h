#pragma once

#include <QLineEdit>

namespace tarnel
{

// A field that proposes an earlier text, which most users want to replace: the first click selects all of it,
// unless it is a drag. The next one sets the caret, and so does the first after a key was pressed here.
class FindField : public QLineEdit
{
    Q_OBJECT

public:
    explicit FindField(QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    bool m_isProposal = true;
};

} // namespace tarnel
