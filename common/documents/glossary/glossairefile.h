#pragma once

#include "common/core/outcome.h"
#include "common/documents/glossary/termeglossaire.h"

#include <QByteArray>
#include <vector>

// The .GLO file: plain records, as they stand.
std::vector<TermeGlossaire> readGlossaire(const QByteArray &bytes);
QByteArray writeGlossaire(const std::vector<TermeGlossaire> &termes);
// Refuses a file that holds text but no record. The reason can follow the sentence that names the file.
Result<std::vector<TermeGlossaire>> readGlossaireFile(const QString &path);
// Makes up what the records of a file may lack: "_" for a word, "Divers" for a subject. Blank records go.
std::vector<TermeGlossaire> completedTermes(std::vector<TermeGlossaire> termes);
// Makes one line of word and subject, without blanks around them, and fills in a missing subject.
void tidy(TermeGlossaire &terme);
