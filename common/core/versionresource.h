#pragma once

#include <QHash>
#include <QString>

class QIODevice;

// The texts of the version resource of a Windows program or library, by their keys ("ProductName"), in its
// first language. None for any other file, and none for what is damaged. Reads a few kilobytes at most.
QHash<QString, QString> versionTexts(QIODevice &file);
