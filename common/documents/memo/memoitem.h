#pragma once

#include "common/documents/records/storedtext.h"

#include <QStringList>
#include <vector>

// What a node or a sheet of a memo holds.
struct MemoItem {
    QString nom;
    bool feuille = false; // a sheet: it never has items below it
    QStringList motsCles;
    // Sheets only. A sheet turned into a node keeps them while the memo is open.
    QString auteur, reference, image, son, video;
    StoredText texte;
};

// What a memo names besides its tree.
struct MemoLinks {
    QString glossaire, bibliographie;
    bool closeLinkedFiles = false;

    bool operator==(const MemoLinks &) const = default;
};

// A whole memo as plain data: the items in outline order, each with its depth (1 for the root).
struct MemoBranche {
    int niveau = 1;
    MemoItem item;
};
struct MemoContent {
    MemoLinks links;
    std::vector<MemoBranche> branches;
};

// Keywords share one line of the file, with a bar between them.
QStringList splitMotsCles(const QString &line);
