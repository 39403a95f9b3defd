#pragma once

#include "common/documents/bibliography/referenceexport.h"

// References on paper, with a heading for each theme.

// `isOneTheme`: chosen references of one theme.
QString biblioPrintRefusal(const std::vector<ThemeSelection> &themes, bool isOneTheme);
// On paper every theme begins a page.
Impression biblioPassages(const std::vector<ThemeSelection> &themes, bool isOneTheme,
    const ReferenceLayout &presentation, const ModelesReference &modeles);
// Into a text file.
QString printedBiblio(const std::vector<ThemeSelection> &themes, bool isOneTheme,
    const ReferenceLayout &presentation, const ModelesReference &modeles);
// The results of a search, each as the search window shows it.
QString printedReferences(const std::vector<ReferenceBiblio> &references, const RenderStyle &style = {});
