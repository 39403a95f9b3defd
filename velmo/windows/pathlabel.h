#pragma once

#include <QLabel>

namespace velmo
{

// The path of a window's document. A long one loses its middle on the screen, and never makes the window
// wider; the mouse over it shows the whole.
class PathLabel : public QLabel
{
public:
    explicit PathLabel(QWidget *parent = nullptr);

    void setPath(const QString &path);

protected:
    void paintEvent(QPaintEvent *event) override;
};

} // namespace velmo
