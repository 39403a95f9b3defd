#pragma once

#include "common/core/textstyle.h"
#include "tarnel/database/records.h"

namespace tarnel
{

class StyleRepository : public Repository
{
public:
    using Repository::Repository;

    // Nothing when there is no such row.
    Result<std::optional<TextStyle>> find(RecordId id);
    Result<RecordId> add(const TextStyle &style);
    Outcome update(RecordId id, const TextStyle &style);
    // Those of them that no Document, node or tree names any more.
    Outcome removeUnused(const std::vector<RecordId> &styles);
};

// How a Document's tree is drawn.
struct TreeAppearance {
    enum Part { Images = 1, PlusMinus = 2, Lines = 4 };

    int style = Lines | PlusMinus | Images;
    double indentation = 15;
    int lineStyle = 1; // 1 when lines also join the roots
    TextStyle font;

    bool operator==(const TreeAppearance &) const = default;
};

class AppearanceRepository : public Repository
{
public:
    using Repository::Repository;

    // A Document that has none gets the default one.
    Result<TreeAppearance> get(RecordId document);
    // The row and its font's style row, which are added when they are missing.
    Outcome store(RecordId document, const TreeAppearance &appearance);
};

} // namespace tarnel
