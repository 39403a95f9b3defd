#pragma once

#include "common/core/outcome.h"
#include "common/documents/bibliography/referencebiblio.h"

#include <QByteArray>
#include <vector>

// The .BIB file: plain records, as they stand; no key is made.
std::vector<ReferenceBiblio> readBibliographie(const QByteArray &bytes);
QByteArray writeBibliographie(const std::vector<ReferenceBiblio> &references);

// Refuses a file that holds text but no record. The reason can follow the sentence that names the file.
Result<std::vector<ReferenceBiblio>> readBiblioFile(const QString &path);

// A record of the file in which nothing is filled in.
bool isBlank(const ReferenceBiblio &reference);
// Makes one line of each one-line field, without blanks around it, and fills in a missing theme or model.
void tidy(ReferenceBiblio &reference);
