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

class SeparatedReader
{
public:
    SeparatedReader(const QString &text, const QString &separator)
        : m_text(text)
        , m_separator(separator)
    {
    }

    bool atEnd() const { return m_at >= m_text.size(); }

    QStringList record()
    {
        QStringList fields;
        while (true) {
            fields << field();
            if (!atSeparator(m_at))
                break;
            m_at += m_separator.size();
        }
        if (!atEnd())
            ++m_at; // the line end
        return fields;
    }

private:
    bool atSeparator(qsizetype at) const
    {
        return !m_separator.isEmpty() && QStringView(m_text).mid(at).startsWith(m_separator);
    }
    bool atFieldEnd(qsizetype at) const
    {
        return at >= m_text.size() || m_text[at] == '\n' || atSeparator(at);
    }

    QString field()
    {
        if (m_at < m_text.size() && m_text[m_at] == '"' && m_quotesClose)
            if (const auto quoted = quotedFieldHere())
                return *quoted;
        const auto from = m_at;
        while (!atFieldEnd(m_at))
            ++m_at;
        return m_text.mid(from, m_at - from);
    }

    // Nothing when the quotes do not go around the whole field, as in: "Les Misérables" de Hugo
    std::optional<QString> quotedFieldHere()
    {
        QString value;
        for (qsizetype at = m_at + 1; at < m_text.size(); ++at) {
            if (m_text[at] == '"') {
                if (atFieldEnd(at + 1)) {
                    m_at = at + 1;
                    return value;
                }
                if (m_text[++at] != '"')
                    return {};
            }
            value += m_text[at];
        }
        m_quotesClose = false; // nor will those of a later field: the text is not searched again
        return {};
    }

    const QString &m_text;
    const QString &m_separator;
    qsizetype m_at = 0;
    bool m_quotesClose = true;
};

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

QList<QStringList> splitSeparated(const QString &text, const QString &separator)
{
    QList<QStringList> records;
    for (SeparatedReader reader(text, separator); !reader.atEnd();)
        records << reader.record();
    return records;
}
