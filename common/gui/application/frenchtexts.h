#pragma once

#include <QTranslator>

// The texts that Qt's own French catalogue lacks. They stand in its print and file dialogs.
class FrenchTexts : public QTranslator
{
public:
    bool isEmpty() const override { return false; }
    QString translate(const char *context, const char *source, const char *, int) const override;
};
