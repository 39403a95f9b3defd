#pragma once

#include "tarnel/core/media/mediafields.h"

#include <functional>

namespace tarnel
{

// The whole seconds of a film whose header we cannot read ourselves; 0 when they cannot be learned.
using DurationReader = std::function<int(const QString &path)>;

// What a file proposes as the title of its element: its name up to the last point.
QString proposedTitle(const QString &path);

struct Inspection {
    // The fields that were handed in, with what the file tells in their place. Title and description are
    // untouched: the file only proposes them.
    MediaElement element;
    QString title;
    std::optional<QString> description;
    // Why the file told less than it should, with its path. Title, date and size are there all the same.
    QString trouble;

    // The fields with both proposals: a title of the user's stays, the description goes below the user's.
    MediaElement filled() const;
};

// Reads what an existing file tells about itself. Shows nothing, and runs on any thread.
Inspection inspectFile(
    Domain domain, const QString &path, const MediaElement &fields, const DurationReader &duration = {});

// What the file of a stored element surely gave it, which may be away by now: the format of a known type. All
// else may have been typed.
FileFacts storedFacts(Domain domain, const MediaElement &stored);

// The element that choosing this file in a fresh tab gives, without Document and theme.
MediaElement elementOfFile(Domain domain, const QString &path, const DurationReader &duration = {});

} // namespace tarnel
