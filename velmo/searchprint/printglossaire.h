#pragma once

#include <QString>

namespace velmo
{

class Session;

// Prints terms of the open glossary, on paper or into a text file. `sujet` is the subject to begin with.
void showGlossairePrint(Session &session, const QString &sujet);

} // namespace velmo
