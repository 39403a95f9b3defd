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

// `text` is the sections, one after the other.
QString singlePage(
    const std::vector<ContentsEntry> &contents, const QString &text, const HtmlOptions &options);
// The frameset at `path`, its contents file and its text file.
ExportFiles framePages(const std::vector<ContentsEntry> &contents, const QString &text,
    const HtmlOptions &options, const QString &path);

// Where those two files go.
QStringList framePaths(const QString &path);

} // namespace tarnel
