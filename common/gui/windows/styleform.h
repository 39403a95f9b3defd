#pragma once

#include "common/core/textstyle.h"

#include <optional>

// Shows a style in `StyleForm`. The style as the user validated it, nothing when cancelled.
std::optional<TextStyle> bEditStyle(const TextStyle &style = {});
