#pragma once

#include "velmo/core/session.h"

namespace velmo
{

// The files that a sheet links, shown or played while the program goes on. An empty path does nothing; a
// missing file is told. One that has moved is found beside the memo. Without a program for it the preferences
// come up, where the user names one.
void VoirImage(const QString &path, Session &session, QWidget *parent);
void EcouterSon(const QString &path, Session &session, QWidget *parent);
void JouerClip(const QString &path, Session &session, QWidget *parent);

} // namespace velmo
