#pragma once

#include "common/documents/exchange/exchangefile.h"
#include "common/documents/memo/memo.h"

struct HtmlOptions;

struct MemoExportOptions {
    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
};

// Why there is nothing to export, or nothing. Ask before opening the export window.
QString memoExportRefusal(const MemoDocument &memo);

// Item names and sheet texts. `html` counts for HTML only.
ExportFiles exportMemo(
    const MemoContent &memo, const MemoExportOptions &options, const HtmlOptions &html, const QString &path);
