#include "common/core/unattended.h"

#include <atomic>

namespace
{

std::atomic<bool> nobodyIsThere = false;

} // namespace

void setUnattended(bool unattended)
{
    nobodyIsThere = unattended;
}

bool isUnattended()
{
    return nobodyIsThere;
}
