#pragma once

#include "common/core/outcome.h"

// Text files of blocks, each from a line with "<FILE" and an ID to a line with "</FILE>".

// The value behind `name` and its "=", in quotes or bare. Empty when the name does not occur.
QString sGetTagAttribute(const QString &line, const QString &name);
// 0 for a line without an ID.
int lGetTagID(const QString &line);

// Removes the block with this ID and leaves every other byte; the former file stays beside it as a backup.
Outcome RewriteUnitFile(const QString &path, int id);
