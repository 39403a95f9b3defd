#pragma once

#include "common/core/outcome.h"

#include <QStringList>
#include <functional>

class QTextCursor;

namespace tarnel
{

// A passage that may be wrong.
struct Fault {
    int position = 0;
    QString text; // as it stands
    QString reason; // none for a word that is only unknown
    QStringList suggestions; // the likeliest first
};

// Finds the faults of a text one after the other, while the user corrects it.
class TextCheck
{
public:
    virtual ~TextCheck() = default;

    // A reason when the check cannot go on.
    using Found = std::function<void(const Result<std::optional<Fault>> &fault)>;
    // Tells the next fault that has a letter between `from` and `to`, at once or later. `from` is where the
    // check begins, and then the end of the fault that was corrected or ignored.
    virtual void findNext(const QString &text, int from, int to, const Found &found) = 0;
    virtual void ignore(const QTextCursor &fault) = 0;
};

} // namespace tarnel
