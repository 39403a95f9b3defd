#pragma once

#include "common/documents/exchange/exchangefile.h"
#include "tarnel/core/references/referencestyle.h"
#include "tarnel/database/niveaurepository.h"

struct HtmlOptions;

namespace tarnel
{

class Base;

// What the exports of a whole Document read: the stored unit of each of its nodes.
struct ExportSource {
    Base &base;
    RecordId document = 0;
    std::vector<Niveau> nodes; // in the order of the tree
    std::optional<ReferenceStyle> style = {};
};

// Each gives the finished files, `path` first. A unit that cannot be read is a failure that names its node.
Result<ExportFiles> documentAsText(const ExportSource &source, const QString &path);
Result<ExportFiles> documentAsRtf(const ExportSource &source, const QString &path);
Result<ExportFiles> documentAsHtml(
    const ExportSource &source, const HtmlOptions &options, const QString &path);

} // namespace tarnel
