#pragma once

#include <QString>

// Pieces of RTF documents (Windows-1252, French), for word processors and help compilers. The exporters
// write them in the order they choose and end the document with "}". Texts are given as typed and escaped
// here, once. Lines end with LF.

// Any text as RTF, in ASCII: typographic apostrophes, \'hh, \uN? for what lies outside Windows-1252,
// \tab, and \par at line ends.
QString sRtfEncode(const QString &text);

// The same with apostrophes and the letters of Windows-1252 as they are: for texts that must arrive
// exactly as typed. The file is written in Windows-1252, which holds every character of the result.
QString rtfEscape(const QString &text);

// The way back from both: escapes become characters; other control words and groups stay.
QString sRtfDecode(const QString &rtf);

// Belongs into the header of every document: where it is missing, LibreOffice puts narrow blanks between two
// typed ones.
inline const QString rtfGenerator = R"({\*\generator RTF;})";

QString sRtfHeader();
// The standard tables, followed by entries of the caller's, whose numbers begin with these.
constexpr int firstFreeRtfFont = 9;
constexpr int firstFreeRtfColor = 17;
QString sRtfFontTable(const QString &moreFonts = {});
QString sRtfColorTable(const QString &moreColors = {});
// Everything before the first text of a word processor's document, A4 with headings 1 to 9.
QString sRtfDocumentStart(bool portrait, const QString &moreFonts = {}, const QString &moreColors = {});

// Empty for a level outside 1 to 9.
QString sRtfHeadingStart(int level);
QString sRtfHeadingEnd(int level);
// Opens a group, which the caller closes after the text.
QString sRtfBodyStyle(int level);

QString sRtfParagraph(const QString &text);
QString sRtfBold(const QString &text);
QString sRtfCenteredTitle(const QString &text);

// Help compilers find a topic by its identifier. For several topics of one title, pass
// UniqueNames::unique(sRtfTopicId(title)) as the `id` of the topic and of the links to it.
QString sRtfTopicId(const QString &text);
QString sRtfHelpStyleSheet();
// The first topic of a file, with a large underlined title. Opens three groups, which the caller closes.
QString sRtfHelpTopicTitle(const QString &title, const QString &id = {});
QString sRtfHelpTopic(const QString &title, bool bigTitle, const QString &id = {});
QString sRtfHelpHotSpot(const QString &text, const QString &id = {});
