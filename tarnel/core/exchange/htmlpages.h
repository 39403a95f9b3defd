#pragma once

#include "common/documents/exchange/exchangefile.h"

#include <QStringList>
#include <vector>

struct HtmlOptions;

// The pages around the text of an exported Document: its table of contents, their starts and their ends.

namespace tarnel
{

struct ContentsEntry {
    int level = 1;
    QString title;
    QString anchor;
};

// The heading that an entry links to, and below it a text that is markup already.
QString htmlSection(const ContentsEntry &entry, const QString &text);

// What stands before and behind the sections, in the single page or in the text frame.
QString textStart(const std::vector<ContentsEntry> &contents, const HtmlOptions &options);
QString textEnd(const HtmlOptions &options);

// The frameset at `path`, its contents file, and its text file, which holds `text`.
ExportFiles framePages(const std::vector<ContentsEntry> &contents, const QString &text,
    const HtmlOptions &options, const QString &path);

// Where those two files go.
QStringList framePaths(const QString &path);

} // namespace tarnel
