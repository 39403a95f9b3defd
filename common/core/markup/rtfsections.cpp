#include "common/core/markup/rtfsections.h"

#include "common/core/markup/rtfcomposer.h"

namespace
{

class SectionCutter : public RtfReceiver
{
public:
    void paragraph(const RtfParagraph &paragraph) override
    {
        if (paragraph.heading == 0) {
            addToBody(paragraph);
            return;
        }
        finishSection();
        m_section = { paragraph.heading, headingTitle(paragraph), {} };
        RtfParagraph rest{ .runs = paragraph.runs };
        std::erase_if(rest.runs, [](const RtfRun &run) { return run.kind == RtfRun::Characters; });
        if (!rest.runs.empty())
            addToBody(rest);
    }

    void information(const QByteArray &field, const QString &value) override
    {
        m_fields.insert(QString::fromLatin1(field), value);
    }

    RtfSections take(const RtfReport &report)
    {
        finishSection();
        return { std::move(m_sections), RtfInformation(m_fields), report };
    }

private:
    void addToBody(const RtfParagraph &paragraph)
    {
        m_hasText = m_hasText || !paragraph.isBlank();
        m_body.paragraph(paragraph);
    }

    void finishSection()
    {
        if (m_hasText)
            m_section.rtf = m_body.finish();
        if (m_hasText || m_section.level > 0)
            m_sections.push_back(std::move(m_section));
        m_body = RtfComposer();
        m_hasText = false;
    }

    std::vector<RtfSection> m_sections;
    QHash<QString, QString> m_fields;
    RtfSection m_section;
    RtfComposer m_body;
    bool m_hasText = false;
};

} // namespace

RtfSections rtfSections(const QByteArray &rtf)
{
    SectionCutter cutter;
    const RtfReport report = readRtf(rtf, cutter);
    return cutter.take(report);
}
