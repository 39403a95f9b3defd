#pragma once

#include <QFrame>

// The window that tells how far a program's start has come. It paints although the program's events do not
// run yet, and goes as soon as a dialog comes up, which it would hide.
class SplashWindow : public QFrame
{
public:
    SplashWindow();

protected:
    // In the middle of the screen; waits until the desktop lets it paint.
    void appear();
    void paintNow();

    bool event(QEvent *event) override;
};
