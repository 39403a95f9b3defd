#pragma once

#include "common/core/markup/rtfreader.h"

#include <QHash>

// The plain text of a document or fragment: list items with their labels, cells parted by tabs; without
// pictures, notes and hidden text.
QString sRtfToText(const QString &rtf);
QString sRtfToText(const QByteArray &rtf);

// A document's headings, each with the body text below it. Text before the first heading comes as a first
// entry of level 0, without title.
struct OutlineEntry {
    int level = 0; // 1 to 9
    QString title; // on one line
    QString text;
};
struct RtfOutline {
    std::vector<OutlineEntry> entries;
    RtfReport report;
};
RtfOutline rtfOutline(const QByteArray &rtf);
// The text of a heading, on one line.
QString headingTitle(const RtfParagraph &heading);

// What a document says about itself; a missing field is empty.
class RtfInformation
{
public:
    explicit RtfInformation(const QByteArray &rtf);
    explicit RtfInformation(const QHash<QString, QString> &fields); // as a receiver got them

    // `keyword` as in the file: "\title".
    QString sRtfInfoField(const QString &keyword) const;
    QString sRtfInfoTitle() const { return sRtfInfoField("\\title"); }
    QString sRtfInfoSubject() const { return sRtfInfoField("\\subject"); }
    QString sRtfInfoAuthor() const { return sRtfInfoField("\\author"); }
    QString sRtfInfoManager() const { return sRtfInfoField("\\manager"); }
    QString sRtfInfoCompany() const { return sRtfInfoField("\\company"); }
    QString sRtfInfoCategory() const { return sRtfInfoField("\\category"); }
    QString sRtfInfoKeywords() const { return sRtfInfoField("\\keywords"); }
    QString sRtfInfoComment() const { return sRtfInfoField("\\doccomm"); }
    QString sRtfInfoVersion() const { return sRtfInfoField("\\version"); }

private:
    QHash<QString, QString> m_fields;
};
