#pragma once

#include "common/core/outcome.h"

#include <QString>

// What is installed with a program, by its place below "share": "velmo/help". Found beside the program's own
// folder, where the build tree has the same places. Empty when it is not there.
QString sharedFolder(const QString &name);

// Makes the desktop open a program's documents with it, for this user, when nothing handles `mimeType` yet.
// `resources` holds what is installed otherwise: NAME.desktop, NAME.xml with the MIME types, NAME.svg.
Outcome registerDocumentTypes(const QString &name, const QString &resources, const QString &mimeType);
