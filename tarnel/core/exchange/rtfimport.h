#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

class Base;

// Makes a new Document of a word processor's file: its headings become the tree, the text below each its
// unit, its information the properties. Gives the Document's id. After a failure, whose reason is a whole
// message, the base is as it was.
Result<RecordId> ImportRtfDocument(Base &base, const QString &path);

} // namespace tarnel
