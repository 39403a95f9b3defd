#pragma once

#include "tarnel/database/stylerepository.h"

namespace tarnel
{

// The dialog `TreeViewStyle`, which tries each choice on a sample tree. Nothing when cancelled.
std::optional<TreeAppearance> bAfficheApparenceArborescence(const TreeAppearance &appearance);

} // namespace tarnel
