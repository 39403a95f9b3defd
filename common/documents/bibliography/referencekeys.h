#pragma once

#include "common/documents/bibliography/referencebiblio.h"

#include <functional>

// Reference keys: "[" word " " two digits of the year, perhaps a letter "]". Without a year a blank
// stands before the letter: "[Dupont b]".

// A key from what names the work and its year; the letters "b" to "z" tell it from those that are taken.
// When all of them are, it ends in "?", which may be taken too. Empty without a name and a year.
QString sCreeReference(
    const QString &author, const QString &year, const std::function<bool(const QString &)> &isTaken);
// What names a work in its key: the norm, else the authors, else the title's first word.
QString nameForKey(const ReferenceBiblio &reference);
// The author's word: initials are passed over, but not when nothing follows them.
QString wordForKey(const QString &author);
bool bReferenceSuffixee(const QString &key);
QString sSansSuffixeReference(const QString &key);
// Also without the "?" that takes the place of a letter.
QString plainKey(const QString &key);
// "[Dup 98b]" for 3 characters.
QString sReferenceCourte(const QString &key, int characters);

// The plain key of a name and a year; empty without both.
QString keyWithoutLetter(const QString &author, const QString &year);
QChar letterOf(const QString &key); // null when it has none
QString withLetter(const QString &key, QChar letter);
// The n-th way to tell a key from its likes: the letters from "b" on, "?", "?2", "?3"…
QString keyVariant(const QString &key, int n);
