#pragma once

#include "common/documents/bibliography/referenceexport.h"

namespace tarnel
{

// How the composer shows, prints and exports references.
inline const BiblioExportStyle biblioStyle{
    .references = {
        .comma = ", ",
        .extendedFields = true,
        .singleAuthorField = true,
        .valuesAsStored = true,
        .pageCountInText = true,
        .modeleIsRtfMarkup = true,
        .rtfDropsAllAfterEmptyField = true,
    },
    .textHeadingEnd = " \n \n",
    .htmlHeadingEnd = "",
    .pagePerContentsEntry = true,
    .closesResultList = false,
    .sortingText = "Tri des références...",
};

} // namespace tarnel
