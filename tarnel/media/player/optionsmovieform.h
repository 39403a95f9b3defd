#pragma once

#include "tarnel/media/player/movieoptions.h"

#include <functional>
#include <optional>

class QWidget;

namespace tarnel
{

// The options as the user validated them; nothing after Esc. Each change goes to `preview` at once.
std::optional<MovieOptions> askMovieOptions(
    MovieOptions options, const std::function<void(const MovieOptions &)> &preview, QWidget *parent);

} // namespace tarnel
