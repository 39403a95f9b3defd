#pragma once

#include "common/documents/records/storedtext.h"

struct TermeGlossaire {
    QString mot;
    StoredText definition;
    QString sujet;
    QString langue; // only the composer's terms have one
};

// The order of the lists of terms: French, without regard to letter case.
bool termeLess(const TermeGlossaire &one, const TermeGlossaire &other);
