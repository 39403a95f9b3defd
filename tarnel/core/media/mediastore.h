#pragma once

#include "tarnel/database/mediarepository.h"

namespace tarnel
{

class Base;

// A path as it was typed or pasted. The blanks around it go, unless they belong to the name of a file.
QString typedPath(const QString &text);

// Another element of the Document's theme of this label has the element's title.
Result<bool> isTitleTaken(Base &base, Domain domain, const MediaElement &element, const QString &theme);

// The stored element has this very path.
bool hasPath(Base &base, Domain domain, RecordId id, const QString &path);

// Adds an element whose id is 0, rewrites any other. Its theme, when that is new, its file reference and its
// row are written in one transaction.
Result<RecordId> storeElement(Base &base, Domain domain, MediaElement element, const QString &theme);

} // namespace tarnel
