#include "common/core/table.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/core/textencoding.h"

namespace
{

QString inQuotes(const QString &text)
{
    return '"' + QString(text).replace('"', "\"\"") + '"';
}

QString tableText(const Table &table, const TableFormat &format)
{
    QString text;
    const auto add = [&](const QStringList &row) {
        for (qsizetype i = 0; i < row.size(); ++i)
            text += (i ? format.separator : QString()) + (format.quoted ? inQuotes(row[i]) : oneLine(row[i]));
        text += '\n';
    };
    if (!table.header.isEmpty())
        add(table.header);
    for (const QStringList &row : table.rows)
        add(row);
    return text;
}

} // namespace

const QList<TableFormat> &tableFormats()
{
    static const QList<TableFormat> formats{ { "CSV", ".csv", ",", true,
                                                 "Exportation brute avec separateurs virgules.",
                                                 "Fichiers CSV (*.csv)|*.csv" },
        { "PRN", ".prn", " ", false, "Exportation brute avec separateurs espaces.",
            "PRN File (*.prn)|*.prn" },
        { "TXT", ".txt", "\t", true, "Exportation brute avec separateurs tabulations.",
            "Fichiers TXT (*.txt)|*.txt" } };
    return formats;
}

Outcome exportTable(const Table &table, const TableFormat &format, const QString &path)
{
    return writeFile(path, encodeText(tableText(table, format)));
}

QString quotedField(const QString &text, const QString &separator)
{
    const bool needsQuotes = text.contains('"') || text.contains('\n') || text.contains('\r')
        || (!separator.isEmpty() && text.contains(separator));
    return needsQuotes ? inQuotes(text) : text;
}
