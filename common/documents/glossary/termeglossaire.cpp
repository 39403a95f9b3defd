#include "common/documents/glossary/termeglossaire.h"

#include "common/core/text.h"

bool termeLess(const TermeGlossaire &one, const TermeGlossaire &other)
{
    const int order = frenchCompare(one.mot, other.mot);
    return order != 0 ? order < 0 : one.mot < other.mot;
}
