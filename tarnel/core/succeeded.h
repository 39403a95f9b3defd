#pragma once

#include "common/core/host.h"

namespace tarnel
{

// Whether an Outcome or a Result of the base is a success. A failure is shown in its one box.
template <class Answer> bool succeeded(const Answer &answer)
{
    if (!answer)
        ErrorReport(answer.reason());
    return bool(answer);
}

} // namespace tarnel
