#include "common/core/markup/rtfreceivers.h"

#include "common/core/text.h"
#include "common/core/textencoding.h"

namespace
{

class PlainText : public RtfReceiver
{
public:
    void paragraph(const RtfParagraph &paragraph) override
    {
        if (paragraph.end == RtfParagraph::Row && m_text.endsWith('\t'))
            m_text.chop(1); // the last cell's
        m_text += lineOf(paragraph);
        m_text += paragraph.end == RtfParagraph::Cell ? '\t' : '\n';
    }

    // Without the end of its last line.
    QString take()
    {
        if (m_text.endsWith('\n'))
            m_text.chop(1);
        return std::exchange(m_text, {});
    }

private:
    static QString lineOf(const RtfParagraph &paragraph)
    {
        return paragraph.label.isEmpty() ? paragraph.text() : paragraph.label + '\t' + paragraph.text();
    }

    QString m_text;
};

class Outline : public RtfReceiver
{
public:
    void paragraph(const RtfParagraph &paragraph) override
    {
        if (paragraph.heading == 0) {
            m_body.paragraph(paragraph);
            return;
        }
        const QString title = headingTitle(paragraph);
        if (title.isEmpty())
            return;
        finishEntry();
        m_entries.push_back({ paragraph.heading, title, {} });
    }

    std::vector<OutlineEntry> take()
    {
        finishEntry();
        return std::move(m_entries);
    }

private:
    void finishEntry()
    {
        const QString text = m_body.take();
        if (!m_entries.empty())
            m_entries.back().text = text;
        else if (!text.trimmed().isEmpty())
            m_entries.push_back({ 0, {}, text });
    }

    std::vector<OutlineEntry> m_entries;
    PlainText m_body;
};

class InformationFields : public RtfReceiver
{
public:
    explicit InformationFields(QHash<QString, QString> &fields)
        : m_fields(fields)
    {
    }

    void paragraph(const RtfParagraph &) override { }
    void information(const QByteArray &field, const QString &value) override
    {
        m_fields.insert(QString::fromLatin1(field), value);
    }

private:
    QHash<QString, QString> &m_fields;
};

// A text that holds RTF, such as a field of a record, may hold characters that no RTF file could.
QByteArray bytesOf(const QString &rtf)
{
    QByteArray bytes;
    bytes.reserve(rtf.size());
    for (const QChar c : rtf) {
        if (const int byte = windows1252(c); byte >= 0)
            bytes += char(byte);
        else
            bytes += "{\\uc0\\u" + QByteArray::number(c.unicode()) + '}';
    }
    return bytes;
}

} // namespace

QString sRtfToText(const QByteArray &rtf)
{
    PlainText text;
    readRtf(rtf, text);
    return text.take();
}

QString sRtfToText(const QString &rtf)
{
    return sRtfToText(bytesOf(trimBlanks(rtf)));
}

RtfOutline rtfOutline(const QByteArray &rtf)
{
    Outline outline;
    const RtfReport report = readRtf(rtf, outline);
    return { outline.take(), report };
}

QString headingTitle(const RtfParagraph &heading)
{
    return heading.text(' ').replace('\t', ' ').trimmed();
}

RtfInformation::RtfInformation(const QHash<QString, QString> &fields)
    : m_fields(fields)
{
}

RtfInformation::RtfInformation(const QByteArray &rtf)
{
    InformationFields information(m_fields);
    readRtf(rtf, information);
}

QString RtfInformation::sRtfInfoField(const QString &keyword) const
{
    return m_fields.value(keyword.mid(keyword.startsWith('\\') ? 1 : 0));
}
