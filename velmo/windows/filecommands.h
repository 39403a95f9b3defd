#pragma once

#include "velmo/core/session.h"

namespace velmo
{

// The commands of the Base menu on the active kind, with their file choosers.
void NouvelleBase(Session &session);
void OuvreBase(Session &session);
void SauvegardeBaseSous(Session &session);
void ImporteBase(Session &session);

// Where to save the document of a kind; empty when the user cancels.
QString chooseFileToSave(const Session &session, Kind kind);

// Asks how and which file, then merges it into the open bibliography or glossary.
void insertFile(Session &session, Kind kind);

} // namespace velmo
