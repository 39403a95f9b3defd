#include "tarnel/core/references/reference.h"

#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"

#include <QRegularExpression>
#include <QStringList>
#include <algorithm>

namespace tarnel
{

namespace
{

struct KindWord {
    Domain domain;
    QStringView word;
};

constexpr KindWord kindWords[] = {
    { Domain::Image, u"Image" },
    { Domain::Son, u"Son" },
    { Domain::Film, u"Film" },
    { Domain::Fichier, u"Fichier" },
};

QStringView kindWordOf(Domain domain)
{
    return std::ranges::find(kindWords, domain, &KindWord::domain)->word;
}

bool endsLine(QChar character)
{
    return character == '\n' || character == QChar::LineSeparator || character == QChar::ParagraphSeparator;
}

// Takes hh:mm:ss off the end of a path.
std::optional<int> takeTime(QString &path)
{
    static const QRegularExpression time("[ \u00A0]([0-9]{2,5}):([0-9]{2}):([0-9]{2})$");
    const QRegularExpressionMatch match = time.match(path);
    if (!match.hasMatch())
        return {};
    const int seconds
        = match.captured(1).toInt() * 3600 + match.captured(2).toInt() * 60 + match.captured(3).toInt();
    path.truncate(match.capturedStart());
    return seconds;
}

// "12 Voyages" names Document 12. The title behind the id is for the reader alone.
std::optional<int> documentNumber(QStringView part)
{
    const auto digitsEnd = std::ranges::find_if_not(part, isAsciiDigit);
    const int number = QStringView(part.begin(), digitsEnd).toInt();
    return number > 0 ? std::optional(number) : std::nullopt;
}

} // namespace

std::optional<ReferenceSpan> bReferenceSuivante(QStringView text, qsizetype from)
{
    qsizetype opening = text.indexOf('[', from);
    for (qsizetype at = opening + 1; opening >= 0 && at < text.size(); ++at) {
        if (text[at] == ']')
            return ReferenceSpan{ opening, at + 1 };
        if (text[at] == '[' || endsLine(text[at]))
            at = opening = text.indexOf('[', at);
    }
    return {};
}

std::optional<ReferenceSpan> referenceAt(QStringView text, qsizetype position)
{
    if (position < 0 || position >= text.size())
        return {};
    const qsizetype opening = text.lastIndexOf('[', position);
    if (opening < 0)
        return {};
    const auto span = bReferenceSuivante(text, opening);
    return span && span->begin == opening && position < span->end ? span : std::nullopt;
}

bool isInCitation(QStringView text, qsizetype position)
{
    const std::optional<ReferenceSpan> reference = referenceAt(text, position);
    return reference && citesElement(reference->withoutBrackets().in(text));
}

ReferenceSpan wordAt(QStringView line, qsizetype position)
{
    const auto isLetter = [&](qsizetype at) {
        return at >= 0 && at < line.size() && (line[at].isLetterOrNumber() || line[at].isMark());
    };
    ReferenceSpan word{ position, position };
    while (isLetter(word.end))
        ++word.end;
    while (word.end > position && isLetter(word.begin - 1))
        --word.begin;
    return word;
}

std::optional<Domain> iTypeReference(QStringView reference)
{
    reference = reference.trimmed();
    for (const auto &[domain, word] : kindWords) {
        if (reference.size() > word.size() && reference.startsWith(word, Qt::CaseInsensitive)
            && reference[word.size()].isSpace())
            return domain;
    }
    return {};
}

bool citesElement(QStringView reference)
{
    // The name is one word, unless the user chose the key: "Le Goff 64", but not "voir page 12".
    static const QRegularExpression nameAndYear(R"((?:^|\p{Lu})[^ ]+ (?:[0-9]{2}){1,2}$)");
    return iTypeReference(reference) || nameAndYear.match(plainKey(reference.toString())).hasMatch();
}

std::optional<MediaReference> parseMediaReference(QStringView reference)
{
    const std::optional<Domain> domain = iTypeReference(reference);
    if (!domain)
        return {};
    MediaReference media;
    media.domain = *domain;
    QString path = reference.trimmed().sliced(kindWordOf(*domain).size()).trimmed().toString();
    if (domain == Domain::Son || domain == Domain::Film)
        media.seconds = takeTime(path);

    QStringList parts = path.split('/');
    media.title = parts.takeLast().trimmed();
    if (!parts.isEmpty())
        media.theme = parts.takeLast().trimmed();
    if (!parts.isEmpty())
        media.document = documentNumber(parts.last().trimmed());
    return media;
}

QString mediaReferenceText(Domain domain, const QString &theme, const QString &title)
{
    return '[' + kindWordOf(domain).toString() + ' ' + theme + '/' + title + ']';
}

} // namespace tarnel
