#pragma once

#include "common/core/host.h"

// The questions that yield a value, one function each. All of them go through the running program's host,
// so that tests answer them in the user's place.

// How most filters end.
inline const QString allFilesFilter = "Tous les fichiers (*.*)|*.*";
inline const QString textOrAllFilesFilter = "Fichiers TXT (*.txt)|*.txt|" + allFilesFilter;

// The file choosers return the path, empty when the user cancelled. Filters are written as in FileQuestion;
// the suffix (with or without its dot) goes to a name typed without one.

// A file that exists. Without a title "Sélectionnez un fichier", without a filter text files and all files.
QString sGetDialogOpenFile(const QString &proposed = {}, const QString &title = {},
    const QString &filter = {}, const QString &suffix = {});
// A file to write. The user has agreed to replace one that exists.
QString sGetDialogSaveFile(
    const QString &proposed, const QString &title, const QString &filter, const QString &suffix);
// A file to begin: the user has agreed to create it, or to replace the one that exists.
QString sGetDialogNewFile(
    const QString &proposed, const QString &title, const QString &filter, const QString &suffix);

// A folder, chosen or typed: it need not exist. Empty when cancelled. The dialog opens on `start`, else where
// it was left.
QString sGetDialogDirectory(const QString &prompt = {}, const QString &start = {});

// One line of text, which may be empty; nothing when cancelled.
std::optional<QString> GetDialogSaisie(const QString &prompt, const QString &text = {});

// One choice of two or three: its index, nothing when cancelled.
std::optional<int> iGetDialogSelect(const QString &prompt, const QStringList &options, int initial = 0);
