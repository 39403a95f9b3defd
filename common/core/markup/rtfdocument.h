#pragma once

#include <QByteArray>

class QTextDocument;

// Between RTF and the document of an editor. What does not survive the way there and back is told in
// ARCHITECTURE.md.
void readRtf(const QByteArray &rtf, QTextDocument &document);
QByteArray writeRtf(const QTextDocument &document);
