#include "velmo/exchange/importers.h"

#include "velmo/exchange/importerbiblio.h"
#include "velmo/exchange/importerglossaire.h"
#include "velmo/exchange/importermemo.h"

namespace velmo
{

Importer importerOf(Kind kind)
{
    switch (kind) {
    case Kind::Memo:
        return ImporteMemo;
    case Kind::Biblio:
        return ImporteBiblio;
    case Kind::Glossaire:
        return ImporteGlossaire;
    }
    return nullptr;
}

} // namespace velmo
