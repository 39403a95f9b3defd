#pragma once

#include "velmo/core/session.h"

namespace velmo
{

// The files that a sheet links, shown or played while the program goes on. An empty path does nothing; a
// missing file is told. One that has moved is found beside the memo.
void VoirImage(const QString &path, const Session &session);
void EcouterSon(const QString &path, const Session &session);
void JouerClip(const QString &path, const Session &session);

} // namespace velmo
