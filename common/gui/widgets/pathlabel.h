#pragma once

#include <QLabel>

// Shows a path in the space that its window leaves it: a long one loses its middle on the screen, and stands
// whole in text() and in the tool tip.
class PathLabel : public QLabel
{
public:
    explicit PathLabel(QWidget *parent = nullptr);

    void setPath(const QString &path);

protected:
    void paintEvent(QPaintEvent *event) override;
};
