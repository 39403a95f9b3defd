#pragma once

#include "common/core/outcome.h"
#include "tarnel/core/references/referencestyle.h"

#include <QByteArray>
#include <QString>

class UniqueNames;
struct HtmlOptions;

namespace tarnel
{

// A unit as a piece of a page, each line ended. It keeps paragraphs, headings, bullets, indents, centring,
// bold, italic and underlining, and closes every tag that it opens. `anchors` names its headings' anchors.
Result<QString> unitHtml(
    const QByteArray &rtf, const std::optional<ReferenceStyle> &style, UniqueNames &anchors);

// A unit as a page of its own, with the start and the end that the options ask for.
Result<QString> ConvertRtfToHtml(const QByteArray &rtf, const HtmlOptions &options);

} // namespace tarnel
