#pragma once

#include <QString>

// Whether this machine can play sounds.
bool bExistSoundCard();

// Plays a .WAV file while the program goes on; a new sound ends the one before it. Tells when there is
// nothing to play it on, or when the file cannot be played.
void EcouteSon(const QString &path);
