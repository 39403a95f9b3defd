#include "common/documents/bibliography/referencebiblio.h"

#include "common/core/text.h"

QString keyAndTitle(const ReferenceBiblio &reference)
{
    return reference.reference + "   " + reference.titre;
}

bool referenceLess(const ReferenceBiblio &one, const ReferenceBiblio &other)
{
    if (const int order = frenchCompare(one.reference, other.reference))
        return order < 0;
    if (one.reference != other.reference)
        return one.reference < other.reference;
    return frenchCompare(one.titre, other.titre) < 0;
}
