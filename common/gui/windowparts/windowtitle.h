#pragma once

#include <QString>

// A user's text as part of a window's title. Qt takes a single "[*]" for the place of the mark of a modified
// document, and does not show it.
inline QString literalTitle(QString text)
{
    return text.replace("[*]", "[*][*]");
}
