#pragma once

#include "common/documents/bibliography/bibliosource.h"
#include "common/gui/bibliography/modelebiblio.h"
#include "common/gui/exchange/exportfile.h"
#include "common/gui/windowparts/wording.h"

#include <memory>

// An item that a line of separated values can hold, with its check box.
struct SeparatedColumn {
    QString checkBox, caption;
    QString ReferenceBiblio::*imported;
    QString ReferenceBiblio::*exported = imported;
    bool isTicked = true; // when the window opens
};
using SeparatedColumns = std::vector<SeparatedColumn>;

inline const QString biblioExportText = "Exportation des références bibliographiques...";
inline const QString biblioExportFailure = "Erreur pendant l'exportation des données.";

// What the bibliography's export windows need to know of the program that opens them.
struct BiblioExportContext {
    ExportContext files;
    BiblioExportStyle style;
    SeparatedColumns columns;
    Wording wording;
    // In the place of the writers' own sentences, unless empty: for search results, and for a help file that
    // cannot be written ("%1" is its path).
    QString resultsFailureText, helpFailureText;

    std::function<Result<ModelesReference>()> modeles;
    std::function<std::unique_ptr<ModeleBiblio>()> newModeleEditor;
    bool offersNoModele = false; // "Non défini" ends the list of models
    // The row of that list that was chosen last, and where to keep the next choice, if anywhere.
    int lastModele = 0;
    std::function<void(int)> keepModele;
};
