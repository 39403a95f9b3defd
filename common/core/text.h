#pragma once

#include <QString>
#include <QStringList>

class QTextDocument;

// Blanks are U+0020 alone: tabs and no-break blanks belong to a text that someone typed.
QString trimBlanks(const QString &text);
QStringView trimBlanks(QStringView text);

// A value that its file gives one line: line breaks become blanks.
QString oneLine(const QString &text);

// For a text from outside that is to be stored as RTF, which keeps no control characters. Tabs stay, and line
// ends of every kind.
QString withoutControls(QString text);

// A text as searches compare it: typographic apostrophes and no-break blanks, which word processors put in by
// themselves, become the signs of the keyboard. Every character keeps its position.
QString withTypedSigns(QString text);

// The order of every sorted list: French, without regard to letter case.
int frenchCompare(const QString &one, const QString &other);
inline bool frenchLess(const QString &one, const QString &other)
{
    return frenchCompare(one, other) < 0;
}

// What an editor holds, no-break blanks kept, lines ended by LF. The one way to read an editor's text.
QString editorText(const QTextDocument &document);

// 0 to 9 alone: Qt's isDigit() also takes the digits of other scripts.
constexpr bool isAsciiDigit(QChar c)
{
    return c >= u'0' && c <= u'9';
}

// The number at the start of a text, blanks aside, 0 when there is none.
double numericValue(const QString &text);

// Accented letters, blanks and punctuation become "_": for file and anchor names.
QString sToSafeName(const QString &text);

// Position of the first punctuation mark, -1 when there is none.
qsizetype iFindPunctuation(const QString &text);

// The text before or after a separator; the whole text when it does not occur.
QString LeftOf(const QString &text, const QString &separator);
QString RightOf(const QString &text, const QString &separator);
QString LeftOfLast(const QString &text, const QString &separator);
QString RightOfLast(const QString &text, const QString &separator);

// Cuts long lines at a blank, a longer word at the width. `lineEnd` stands before each line break of a
// line that is cut. A tabulation counts as one character, on paper as the columns that it takes there.
QString sWrapText(const QString &text, int width, const QString &lineEnd = {}, int tabColumns = 1);
inline constexpr int paperTabColumns = 8;
// The same with a tabulation before every line.
QString sWrapTextTab(const QString &text, int width, const QString &lineEnd = {});
