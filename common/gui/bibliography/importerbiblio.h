#pragma once

#include "common/documents/bibliography/referenceimport.h"
#include "common/gui/bibliography/bibliocontext.h"

// The window of separated values, which reads them or writes them.

SeparatedFields tickedFields(
    const SeparatedColumns &columns, QString ReferenceBiblio::*SeparatedColumn::*direction);

inline const QString separatedImportBusyText = "Importation d'un fichier texte Bibliographie en cours...";

// `import` takes the chosen file in and tells the user what went wrong. The window closes when it returns
// true.
void showSeparatedImport(const SeparatedColumns &columns,
    const std::function<bool(const QString &path, const SeparatedImport &)> &import);

// The references of one theme.
void showSeparatedExport(const BiblioSource &source, const BiblioExportContext &context);
