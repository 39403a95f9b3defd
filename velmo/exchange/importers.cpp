#include "velmo/exchange/importers.h"

#include "velmo/exchange/importerbiblio.h"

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
        break;
    }
    return nullptr;
}

} // namespace velmo
