#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

class Base;

// Adds every term of a .GLO file of the notebook, also those that the Document has already, in one
// transaction and on any thread. A failure says what the message box shows, and has changed nothing.
Outcome ImporteFichierGlossaire(Base &base, RecordId document, const QString &path);

} // namespace tarnel
