#pragma once

#include "common/gui/frenchtexts.h"

#include <QApplication>

// A program in French whatever the desktop speaks. A failure that nobody caught is told in one box, and
// the program lives on.
class Application : public QApplication
{
public:
    Application(int &argc, char **argv);

    bool notify(QObject *receiver, QEvent *event) override;

private:
    void report(const QString &reason, bool whilePainting);

    QTranslator m_french;
    FrenchTexts m_frenchGaps;
    bool m_reporting = false;
    bool m_paintingReported = false;
};
