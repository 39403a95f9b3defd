#include "velmo/exchange/importers.h"

#include "velmo/exchange/importerbiblio.h"
#include "velmo/exchange/importerglossaire.h"

namespace velmo
{

Importer importerOf(Kind kind)
{
    switch (kind) {
    case Kind::Memo:
        return nullptr;
    case Kind::Biblio:
        return ImporteBiblio;
    case Kind::Glossaire:
        return ImporteGlossaire;
    }
    return nullptr;
}

} // namespace velmo
