#pragma once

#include <QString>

// Asks before what was cut from a tree and never pasted is given up: "le Node", "la Feuille" of this name.
bool mayGiveUpCut(const QString &element, const QString &name);
