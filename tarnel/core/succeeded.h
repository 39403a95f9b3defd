#pragma once

#include "common/core/host.h"
#include "common/core/text.h"

namespace tarnel
{

// Whether an Outcome or a Result of the base is a success. A failure is shown in its one message box.
template <class Answer> bool succeeded(const Answer &answer)
{
    if (!answer)
        ErrorReport(answer.reason());
    return bool(answer);
}

// A failure of the base without its sentence, for a caller that knows better what was being done.
template <class Answer> QString causeOf(const Answer &failure)
{
    return RightOfLast(failure.reason(), "\n\n");
}

template <class Answer> bool succeeded(const Answer &answer, const QString &sentence)
{
    if (!answer)
        ErrorReport(sentence, causeOf(answer));
    return bool(answer);
}

} // namespace tarnel
