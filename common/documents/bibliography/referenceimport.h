#pragma once

#include "common/core/outcome.h"
#include "common/documents/bibliography/separatedreferences.h"

// References from a text of separated values, one a line, in the order of the fields. Our own exports read
// back as they were; files of other programs may have bare quotes, and separators in the description.
struct SeparatedImport {
    SeparatedFields fields = defaultSeparatedFields();
    QString separator = ";";
    QString theme = "DIVERS"; // for all of them
    bool descriptionTakesRest = true; // else the items behind the last field are ignored
    bool keepsAnyYear = false; // else a number below 1 is no year
};

// What is missing before a file can be asked for, or nothing. The separator is told apart so that the
// window can lead to the right field.
QString separatorRefusal(const QString &separator);
QString importThemeRefusal(const QString &theme);

QString separatedImportFailure(const QString &source); // the sentence above the reason

// Failures say what the message box shows. Keys are left to the document that takes the references in.
Result<std::vector<ReferenceBiblio>> ImporteReferencesSeparees(
    const QString &source, const SeparatedImport &options);
// The same from a text in memory.
std::vector<ReferenceBiblio> parseSeparatedReferences(const QString &text, const SeparatedImport &options);

// The path that the imported bibliography proposes: /notes/refs.BIB for /notes/refs.txt. It has never been
// saved there: setPath(path, false).
QString importedBiblioPath(const QString &source);
