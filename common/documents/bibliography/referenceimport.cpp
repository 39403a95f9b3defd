#include "common/documents/bibliography/referenceimport.h"

#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"

#include <algorithm>

namespace
{

class SeparatedReader
{
public:
    SeparatedReader(const QString &text, const SeparatedImport &options)
        : m_text(text)
        , m_separator(trimBlanks(options.separator))
        , m_fields(options.fields)
        , m_description(options.descriptionTakesRest && !m_fields.empty()
              && m_fields.back() == &ReferenceBiblio::description)
    {
        if (m_description) // it takes what the other fields leave
            m_fields.pop_back();
    }

    // Changes the fields that differ: where one repeats that of the reference before, both share its memory.
    bool next(ReferenceBiblio &reference)
    {
        while (m_position < m_text.size()) {
            const qsizetype end = lineEnd(m_position);
            if (std::min(afterBlanks(m_position), end) == end) {
                m_position = end + 1;
                continue;
            }
            if (!readQuoted(reference))
                readBare(reference, end);
            return true;
        }
        return false;
    }

private:
    qsizetype lineEnd(qsizetype from) const
    {
        const qsizetype end = m_text.indexOf('\n', from);
        return end < 0 ? m_text.size() : end;
    }

    qsizetype afterBlanks(qsizetype from) const
    {
        while (from < m_text.size() && m_text[from] == ' ')
            ++from;
        return from;
    }

    bool isSeparator(qsizetype at) const
    {
        return m_text[at] == m_separator[0]
            && (m_separator.size() == 1 || QStringView(m_text).mid(at).startsWith(m_separator));
    }

    // A line whose quotes are those of CSV: a value that begins with one also ends with one. Otherwise what
    // was read up to there is void.
    bool readQuoted(ReferenceBiblio &reference)
    {
        if (m_separator == "\"")
            return false;
        qsizetype at = afterBlanks(m_position);
        for (const auto field : m_fields)
            if (!readValue(at, reference.*field))
                return false;

        if (m_description) {
            at = afterBlanks(at);
            const bool quoted = at < m_text.size() && m_text[at] == '"';
            if (quoted && !readValue(at, reference.description))
                return false;
            const qsizetype end = lineEnd(at);
            const QString rest = m_text.mid(at, end - at);
            if (!quoted)
                reference.description = descriptionOf(rest);
            else if (!trimBlanks(rest).isEmpty())
                return false; // the quotes enclosed only a part of it
        }
        m_position = lineEnd(at) + 1;
        return true;
    }

    // One value and the separator behind it; nothing at the end of the line. False for a quote that begins
    // a value and does not enclose it.
    bool readValue(qsizetype &at, QString &value) const
    {
        if (at >= m_text.size() || m_text[at] != '"') {
            qsizetype to = at;
            while (to < m_text.size() && m_text[to] != '\n' && !isSeparator(to))
                ++to;
            QStringView found = QStringView(m_text).mid(at, to - at);
            const bool isLast = to >= m_text.size() || m_text[to] == '\n';
            if (isLast)
                found = trimBlanks(found); // these blanks end the line
            if (value != found)
                value = found.toString();
            at = isLast ? to : to + m_separator.size();
            return true;
        }
        QString content;
        for (qsizetype from = at + 1;;) {
            const qsizetype quote = m_text.indexOf('"', from);
            if (quote < 0)
                return false;
            content += QStringView(m_text).mid(from, quote - from);
            from = quote + 1;
            if (from < m_text.size() && m_text[from] == '"') {
                content += '"';
                ++from;
                continue;
            }
            if (from < m_text.size() && m_text[from] != '\n') {
                if (!isSeparator(from))
                    return false;
                from += m_separator.size();
            }
            at = from;
            value = content;
            return true;
        }
    }

    // The lines' own rule: quotes are characters like others, but for one at each end of a
    // value.
    void readBare(ReferenceBiblio &reference, qsizetype end)
    {
        QString rest = trimBlanks(m_text.mid(m_position, end - m_position));
        m_position = end + 1;
        for (const auto field : m_fields) {
            const qsizetype separator = rest.indexOf(m_separator);
            QString value = separator < 0 ? rest : rest.left(separator);
            rest = separator < 0 ? QString() : rest.mid(separator + m_separator.size());
            if (value.startsWith('"'))
                value.remove(0, 1);
            if (value.endsWith('"'))
                value.chop(1);
            reference.*field = value;
        }
        if (m_description)
            reference.description = descriptionOf(rest);
    }

    // Every exported line ends with one separator.
    QString descriptionOf(const QString &rest) const
    {
        const QString trimmed = trimBlanks(rest);
        return trimmed.endsWith(m_separator) ? trimBlanks(trimmed.chopped(m_separator.size())) : trimmed;
    }

    const QString m_text;
    const QString m_separator;
    SeparatedFields m_fields;
    const bool m_description;
    qsizetype m_position = 0;
};

// Other programs write 0 or -1 where there is no year. "s.d." is the user's own word for it.
bool standsForNoYear(const QString &year)
{
    bool isNumber = false;
    return year.toDouble(&isNumber) < 0.5 && isNumber;
}

} // namespace

QString separatorRefusal(const QString &separator)
{
    return trimBlanks(separator).isEmpty() ? "Vous devez entrez le caractère de séparation des items."
                                           : QString();
}

QString importThemeRefusal(const QString &theme)
{
    return trimBlanks(theme).isEmpty() ? "Vous devez entrez le nom d'un Thème." : QString();
}

std::vector<ReferenceBiblio> parseSeparatedReferences(const QString &text, const SeparatedImport &options)
{
    std::vector<ReferenceBiblio> references;
    references.reserve(size_t(std::min<qsizetype>(text.count('\n') + 1, 100000)));
    SeparatedReader reader(text, options);
    ReferenceBiblio reference;
    reference.theme = trimBlanks(options.theme);
    while (reader.next(reference)) {
        if (!options.keepsAnyYear && standsForNoYear(reference.annee))
            reference.annee.clear();
        references.push_back(reference);
    }
    return references;
}

QString separatedImportFailure(const QString &source)
{
    return "Erreur de lecture du fichier <" + source + ">  importation impossible.";
}

Result<std::vector<ReferenceBiblio>> ImporteReferencesSeparees(
    const QString &source, const SeparatedImport &options)
{
    const Result<QString> text = readImportedText(source, separatedImportFailure(source));
    if (!text)
        return Result<std::vector<ReferenceBiblio>>::failed(text.reason());
    return parseSeparatedReferences(*text, options);
}

QString importedBiblioPath(const QString &source)
{
    return withExtension(source, ".BIB");
}
