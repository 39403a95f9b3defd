#pragma once

#include "common/core/outcome.h"

#include <QList>

// Unit files: text files of blocks, each from a line with "<FILE" and an ID to a line with "</FILE>".

struct UnitFile {
    // One for each block of the file.
    struct Entry {
        int id = -1; // a free entry
        QString name;
    };

    QString path;
    QList<Entry> entries;
};
using UnitFileTable = QList<UnitFile>;

bool bUnitEntryExists(const UnitFileTable &table, int file, int id);

// Removes the block with this ID from the file and frees its entry. Every other byte of the file is left, and
// the former file stays beside it as a backup. Nothing happens without such an entry; a failure's reason is
// the whole message.
Outcome RewriteUnitFile(UnitFileTable &table, int file, int id);

// The value behind `name` and its "=", in quotes or bare. Empty when the name does not occur.
QString sGetTagAttribute(const QString &line, const QString &name);
// 0 for a line without an ID.
int lGetTagID(const QString &line);
