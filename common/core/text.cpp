#include "common/core/text.h"

#include <QCollator>
#include <QTextDocument>

namespace
{

const QString unsafeInNames = "ÆÁÂÀÅÃÄÇÐÉÊÈËÍÎÌÏÑÓÔÒØÕÖÞÚÛÙÜÝ"
                              "áâæàåãäçéêèðëíîìïñóôòøõößþúûùüýÿ"
                              " \t'`()[]{}#~&|-²\\/@=°+$£¤%!?§^:;,.<>µ*\"";
const QString punctuation = "().,;:!?/\\[]{}=+|\"&#*<>@§$£~°_'";

// Occurrences are counted from the left and do not overlap: the last one in "aaa" of "aa" is the first.
qsizetype lastOccurrence(const QString &text, const QString &separator)
{
    qsizetype last = -1;
    if (!separator.isEmpty())
        for (qsizetype at = text.indexOf(separator); at >= 0;
             at = text.indexOf(separator, at + separator.size()))
            last = at;
    return last;
}

// How many characters stand in the first `width` columns.
qsizetype fitting(QStringView text, qsizetype width, int tabColumns)
{
    qsizetype column = 0, length = 0;
    for (; length < text.size(); ++length) {
        column += text[length] == '\t' ? tabColumns - column % tabColumns : 1;
        if (column > width && length > 0) // a cut takes one character at least
            break;
    }
    return length;
}

// The length of the piece that a line longer than the width gives: up to its last blank, else the width,
// without parting the two halves of one character.
struct Cut {
    qsizetype length;
    qsizetype next;
};

Cut cutLine(QStringView line, qsizetype width)
{
    for (qsizetype at = width - 1; at >= 1; --at)
        if (line[at] == ' ')
            return { at, at + 1 };
    qsizetype length = width;
    if (line[length].isLowSurrogate() && line[length - 1].isHighSurrogate())
        length += length > 1 ? -1 : 1;
    const bool blankFollows = length < line.size() && line[length] == ' ';
    return { length, length + (blankFollows ? 1 : 0) };
}

} // namespace

QString trimBlanks(const QString &text)
{
    const QStringView trimmed = trimBlanks(QStringView(text));
    return trimmed.size() == text.size() ? text : trimmed.toString();
}

QStringView trimBlanks(QStringView text)
{
    qsizetype from = 0;
    qsizetype to = text.size();
    while (from < to && text[from] == ' ')
        ++from;
    while (to > from && text[to - 1] == ' ')
        --to;
    return text.mid(from, to - from);
}

QString oneLine(const QString &text)
{
    if (!text.contains('\n') && !text.contains('\r'))
        return text;
    return QString(text).replace("\r\n", " ").replace('\n', ' ').replace('\r', ' ');
}

QString withoutControls(QString text)
{
    constexpr QChar nextLine(0x85);
    for (QChar &c : text)
        if (c == '\v' || c == '\f' || c == nextLine)
            c = QChar::LineSeparator;
    return text.removeIf(
        [](QChar c) { return c.category() == QChar::Other_Control && c != '\t' && c != '\n' && c != '\r'; });
}

QString withTypedSigns(QString text)
{
    constexpr QChar narrowNoBreakBlank(0x202f);
    return text.replace(QChar::Nbsp, u' ').replace(narrowNoBreakBlank, u' ').replace(u'’', u'\'');
}

int frenchCompare(const QString &one, const QString &other)
{
    // One for each thread: a collator prepares itself at its first comparison.
    thread_local const QCollator collator = [] {
        QCollator french(QLocale(QLocale::French, QLocale::France));
        french.setCaseSensitivity(Qt::CaseInsensitive);
        return french;
    }();
    return collator.compare(one, other);
}

QString editorText(const QTextDocument &document)
{
    QString text = document.toRawText();
    for (QChar &c : text) {
        switch (c.unicode()) {
        case 0x2028: // line and paragraph ends, and the borders of tables
        case 0x2029:
        case 0xFDD0:
        case 0xFDD1:
            c = '\n';
        }
    }
    return text;
}

double numericValue(const QString &text)
{
    QString number;
    bool hasPoint = false;
    for (const QChar c : text) {
        if (c == ' ' || c == '\t' || c == '\n' || c == '\r')
            continue;
        const bool isSign = number.isEmpty() && (c == '-' || c == '+');
        const bool isPoint = c == '.' && !hasPoint;
        if (!isSign && !isPoint && !isAsciiDigit(c))
            break;
        hasPoint = hasPoint || isPoint;
        number += c;
    }
    return number.toDouble();
}

QString sToSafeName(const QString &text)
{
    if (trimBlanks(text).isEmpty())
        return text;
    QString name = text;
    for (QChar &c : name)
        if (unsafeInNames.contains(c))
            c = '_';
    return name;
}

qsizetype iFindPunctuation(const QString &text)
{
    for (qsizetype i = 0; i < text.size(); ++i)
        if (punctuation.contains(text[i]))
            return i;
    return -1;
}

QString LeftOf(const QString &text, const QString &separator)
{
    const auto at = separator.isEmpty() ? -1 : text.indexOf(separator);
    return at < 0 ? text : text.left(at);
}

QString RightOf(const QString &text, const QString &separator)
{
    const auto at = separator.isEmpty() ? -1 : text.indexOf(separator);
    return at < 0 ? text : text.mid(at + separator.size());
}

QString LeftOfLast(const QString &text, const QString &separator)
{
    const auto at = lastOccurrence(text, separator);
    return at < 0 ? text : text.left(at);
}

QString RightOfLast(const QString &text, const QString &separator)
{
    const auto at = lastOccurrence(text, separator);
    return at < 0 ? text : text.mid(at + separator.size());
}

QString sWrapText(const QString &text, int width, const QString &lineEnd, int tabColumns)
{
    const auto fits = [&](QStringView piece) { return fitting(piece, width, tabColumns) == piece.size(); };
    if (width <= 0 || fits(trimBlanks(QStringView(text))))
        return text;
    QString result;
    const auto append = [&](QStringView piece, const QString &lineBreak) {
        if (!result.isEmpty())
            result += lineBreak;
        result += piece;
    };
    const QStringView all(text);
    int lineEnds = 0; // one closes a line, and every second one after it gives an empty line
    for (qsizetype from = 0; from < all.size();) {
        const auto found = all.indexOf('\n', from);
        const auto to = found < 0 ? all.size() : found;
        QStringView line = all.mid(from, to - from);
        const bool isEmpty = line.isEmpty();
        if (isEmpty) {
            if (++lineEnds == 2) {
                if (!result.isEmpty())
                    result += '\n';
                lineEnds = 0;
            }
            from = to + 1;
        } else {
            const QString lineBreak = (fits(line) ? QString() : lineEnd) + '\n';
            while (!fits(line)) {
                const Cut cut = cutLine(line, fitting(line, width, tabColumns));
                append(line.left(cut.length), lineBreak);
                line = line.mid(cut.next);
            }
            if (!line.isEmpty())
                append(line, lineBreak);
            lineEnds = 0;
            from = to; // the line's end stays before what follows
        }
        if (from < all.size() && fits(all.mid(from))) {
            if (isEmpty)
                result += '\n';
            return result + text.mid(from);
        }
    }
    return result;
}

QString sWrapTextTab(const QString &text, int width, const QString &lineEnd)
{
    return sWrapText('\t' + text, width, lineEnd).replace("\n", "\n\t");
}
