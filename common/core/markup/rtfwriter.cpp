#include "common/core/markup/rtfwriter.h"

#include "common/core/text.h"
#include "common/core/textencoding.h"

#include <QRegularExpression>
#include <algorithm>

namespace
{

// The paragraph looks of headings 1 to 9. Each is used twice: in the style sheet, without which a word
// processor sees no headings, and at the start of every heading.
const char *const headingLooks[] = {
    R"(\s1\qj\sb240\sa60\keepn \b\f5\fs28\lang1036\kerning28 )",
    R"(\s2\qj\sb240\sa60\keepn \b\i\f5\lang1036 )",
    R"(\s3\qj\sb240\sa60\keepn \b\f4\lang1036 )",
    R"(\s4\qj\sb240\sa60\keepn \b\i\f4\lang1036 )",
    R"(\s5\qj\sb240\sa60 \f5\fs22\lang1036 )",
    R"(\s6\qj\sb240\sa60 \i\f5\fs22\lang1036 )",
    R"(\s7\qj\sb240\sa60 \f5\fs20\lang1036 )",
    R"(\s8\qj\sb240\sa60 \i\f5\fs20\lang1036 )",
    R"(\s9\qj\sb240\sa60 \i\f5\fs18\lang1036 )",
};

bool isHeadingLevel(int level)
{
    return level >= 1 && level <= 9;
}

QString styleSheet()
{
    QString sheet = R"({\stylesheet{\qj \f8\fs20\lang1036 \snext0 Normal;})";
    for (int level = 1; level <= 9; ++level) {
        const QString look = headingLooks[level - 1];
        // Where the look names no size, \plain at the start of the heading has set 12 points.
        sheet += '{' + look + (look.contains(R"(\fs)") ? "" : R"(\fs24)") + R"(\outlinelevel)"
            + QString::number(level - 1) + R"(\sbasedon0\snext0 heading )" + QString::number(level) + ";}";
    }
    return sheet
        + R"({\*\cs10 \additive Default Paragraph Font;})"
          R"({\*\cs15 \additive\fs16 \sbasedon10 annotation reference;})"
          R"({\s16\qj \f8\fs20\lang1036 \sbasedon0\snext16 annotation text;}})";
}

void appendHex(QString &rtf, int byte)
{
    static const char digits[] = "0123456789abcdef";
    rtf += R"(\')";
    rtf += digits[byte >> 4];
    rtf += digits[byte & 15];
}

// What both ways of escaping have in common; false for a character that they treat differently.
bool appendEscape(QString &rtf, QChar c)
{
    if (c == '\\' || c == '{' || c == '}') {
        rtf += '\\';
        rtf += c;
    } else if (c == '\t') {
        rtf += R"(\tab )";
    } else if (c == '\n') {
        rtf += R"(\par )";
    } else if (c < ' ') {
        appendHex(rtf, c.unicode());
    } else if (windows1252(c) < 0) {
        rtf += R"(\u)" + QString::number(qint16(c.unicode())) + '?';
    } else {
        return false;
    }
    return true;
}

// An escape of a single character, which stands for it wherever it occurs.
struct Escape {
    QStringView rtf;
    char16_t character;
};

const Escape escapes[] = {
    { uR"(\\)", '\\' },
    { uR"(\{)", '{' },
    { uR"(\})", '}' },
    { uR"(\~)", 0xA0 },
    { uR"(\rquote )", '\'' },
    { uR"(\lquote )", '`' },
    { uR"(\ldblquote )", '"' },
    { uR"(\rdblquote )", '"' },
    { uR"(\tab )", '\t' },
    { uR"(\par )", '\n' },
};

// Reads the escape at the start of `rtf` and returns its length, 0 when there stands none.
qsizetype readEscape(QStringView rtf, QChar &character)
{
    for (const Escape &escape : escapes) {
        if (rtf.startsWith(escape.rtf)) {
            character = escape.character;
            return escape.rtf.size();
        }
    }
    static const QRegularExpression numbered(
        R"(\\(?:'([0-9a-fA-F]{2})|u(-?[0-9]{1,5}) ?(?:\\'[0-9a-fA-F]{2}|[^\\{}])?))");
    const auto match = numbered.match(rtf.left(16).toString(), 0, QRegularExpression::NormalMatch,
        QRegularExpression::AnchorAtOffsetMatchOption);
    if (!match.hasMatch())
        return 0;
    character = match.capturedLength(1) > 0 ? fromWindows1252(uchar(match.captured(1).toInt(nullptr, 16)))
                                            : QChar(char16_t(match.captured(2).toInt()));
    return match.capturedLength();
}

QString idOr(const QString &id, const QString &title)
{
    return id.isEmpty() ? sRtfTopicId(title) : id;
}

} // namespace

QString sRtfEncode(const QString &text)
{
    QString rtf;
    rtf.reserve(text.size() + text.size() / 8);
    for (const QChar c : text) {
        if (appendEscape(rtf, c))
            continue;
        if (c == '\'')
            rtf += R"(\rquote )";
        else if (c == '`')
            rtf += R"(\lquote )";
        else if (c > QChar('~'))
            appendHex(rtf, windows1252(c));
        else
            rtf += c;
    }
    return rtf;
}

QString rtfEscape(const QString &text)
{
    QString rtf;
    rtf.reserve(text.size() + text.size() / 8);
    for (const QChar c : text)
        if (!appendEscape(rtf, c))
            rtf += c;
    return rtf;
}

QString sRtfDecode(const QString &rtf)
{
    QString text;
    text.reserve(rtf.size());
    for (qsizetype at = 0; at < rtf.size();) {
        QChar character = rtf[at];
        const qsizetype length = character == '\\' ? readEscape(QStringView(rtf).mid(at), character) : 0;
        text += character;
        at += std::max<qsizetype>(length, 1);
    }
    return text;
}

QString sRtfHeader()
{
    return R"({\rtf1\ansi\pard\plain\fs20\deff3)";
}

QString sRtfFontTable(const QString &moreFonts)
{
    return R"({\fonttbl{\f0\fswiss MS Sans Serif;}{\f1\froman MS Serif;}{\f2\fmodern Courier;})"
           R"({\f3\fswiss Arial;}{\f4\froman Times New Roman;}{\f5\fmodern Courier New;}{\f6\fdecor Symbol;})"
           R"({\f8\froman Times New Roman;})"
        + moreFonts + '}';
}

QString sRtfColorTable(const QString &moreColors)
{
    return R"({\colortbl;)"
           R"(\red0\green0\blue0;\red128\green0\blue0;\red0\green128\blue0;\red128\green128\blue0;)"
           R"(\red0\green0\blue128;\red128\green0\blue128;\red0\green128\blue128;\red128\green128\blue128;)"
           R"(\red192\green192\blue192;\red255\green0\blue0;\red0\green255\blue0;\red255\green255\blue0;)"
           R"(\red0\green0\blue255;\red255\green0\blue255;\red0\green255\blue255;\red255\green255\blue255;)"
        + moreColors + '}';
}

QString sRtfDocumentStart(bool portrait, const QString &moreFonts, const QString &moreColors)
{
    // Only one blank behind a control word belongs to it: a second would be text before the first heading.
    const QString page = portrait ? R"(\paperw11907\paperh16840)" : R"(\paperw16840\paperh11907)";
    const QString section = portrait ? R"( \psz9)" : R"( \lndscpsxn)";
    return sRtfHeader() + '\n' + sRtfFontTable(moreFonts) + '\n' + sRtfColorTable(moreColors) + '\n'
        + styleSheet() + rtfGenerator + '\n' + page
        + R"(\margl1418\margr1418\margt1418\margb1418 )"
          R"(\widowctrl\ftnbj\aenddoc\hyphhotz425\makebackup\hyphcaps0\formshade \fet0\sectd)"
        + section
        + R"(\linex0\headery709\footery709\colsx709\endnhere)"
          R"( {\*\pnseclvl1\pnucrm\pnstart1\pnindent720\pnhang{\pntxta .}})"
          R"({\*\pnseclvl2\pnucltr\pnstart1\pnindent720\pnhang{\pntxta .}})"
          R"({\*\pnseclvl3\pndec\pnstart1\pnindent720\pnhang{\pntxta .}})"
          R"({\*\pnseclvl4 \pnlcltr\pnstart1\pnindent720\pnhang{\pntxta )}})"
          R"({\*\pnseclvl5\pndec\pnstart1\pnindent720\pnhang{\pntxtb (}{\pntxta )}})"
          R"({\*\pnseclvl6\pnlcltr\pnstart1\pnindent720\pnhang{\pntxtb (}{\pntxta )}})"
          R"({\*\pnseclvl7\pnlcrm\pnstart1\pnindent720\pnhang {\pntxtb (}{\pntxta )}})"
          R"({\*\pnseclvl8\pnlcltr\pnstart1\pnindent720\pnhang{\pntxtb (}{\pntxta )}})"
          R"({\*\pnseclvl9\pnlcrm\pnstart1\pnindent720\pnhang{\pntxtb (}{\pntxta )}})"
          R"(\pard\plain \qj \f8\fs20\lang1036)";
}

QString sRtfHeadingStart(int level)
{
    if (!isHeadingLevel(level))
        return {};
    const char *const ends[] = { R"({\b0 )", R"({\i0 )", "", "", "", "", "", " ", "" };
    return QString(R"(\pard\plain )") + headingLooks[level - 1] + ends[level - 1];
}

QString sRtfHeadingEnd(int level)
{
    return level == 1 || level == 2 ? "}" : "";
}

QString sRtfBodyStyle(int level)
{
    return isHeadingLevel(level) ? R"(\pard \plain \f8\fs20\lang1036 {\f4 )" : "";
}

QString sRtfParagraph(const QString &text)
{
    return R"(\pard )" + sRtfEncode(text) + R"( \par)";
}

QString sRtfBold(const QString &text)
{
    return R"({\b )" + sRtfEncode(text) + '}';
}

QString sRtfCenteredTitle(const QString &text)
{
    return R"(\qc{\fs32)" + sRtfBold(text) + "}\\par\n\\pard";
}

QString sRtfTopicId(const QString &text)
{
    static const QString replaced = " \t',:;?()\\/!&{}[]=-+|`~#%.$§µ@\""
                                    "éèàùêïçûôöëæåðñòóúýÿãá"
                                    "ÉÊÈÀÏÇÛÙÚÜÝÁÂÃÄËÌÅÆÍÎÐÑÒÓÔÕÖ";
    if (trimBlanks(text).isEmpty())
        return text;
    QString id = text;
    for (QChar &c : id) // help compilers know neither line ends in an identifier nor other alphabets
        if (replaced.contains(c) || c < ' ' || windows1252(c) < 0)
            c = '_';
    return id;
}

QString sRtfHelpStyleSheet()
{
    return "{\\stylesheet{\\s0\\snext0 Base;}{\\s1\\fs36\\snext1 Banner Base;}}\n";
}

QString sRtfHelpTopicTitle(const QString &title, const QString &id)
{
    const QString shown = rtfEscape(title);
    return R"(\pard\s0 {${\footnote $ )" + shown + R"(}} {#{\footnote # )" + idOr(id, title)
        + R"(}} {\plain {\plain\fs40\b\ul )" + shown + " \\par {\\plain \\par\n";
}

QString sRtfHelpTopic(const QString &title, bool bigTitle, const QString &id)
{
    const QString shown = rtfEscape(title);
    const QString context = idOr(id, title);
    return R"(#{\footnote # )" + context + "}\n" + R"(${\footnote $ )" + shown + "}\n" + R"(K{\footnote K )"
        + context + "}\n" + R"(\keepn )" + (bigTitle ? R"({\fs32 )" + shown + " } " : QString())
        + R"(\par\pard)";
}

QString sRtfHelpHotSpot(const QString &text, const QString &id)
{
    return R"({\uldb )" + sRtfEncode(text) + R"(}{\v )" + idOr(id, text) + R"(} \par)";
}
