#pragma once

#include <QString>
#include <functional>

// The internal player: one window beside the others, made when it is first needed. These functions return at
// once; the film loads meanwhile.
namespace tarnel
{

// Without a path the player shows as it is. For a missing file it asks where that has gone. When the film
// cannot be shown the player says so, and then runs `otherwise`.
void bShowMoviePlayer(const QString &path = {}, const std::function<void()> &otherwise = {});

// The same from this second on. A film that the player has already is not loaded again.
void PlayMovieFile(const QString &path, int seconds);

} // namespace tarnel
