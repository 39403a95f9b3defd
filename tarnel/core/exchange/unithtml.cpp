#include "tarnel/core/exchange/unithtml.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfflattener.h"
#include "common/core/markup/rtfreceivers.h"
#include "common/core/markup/uniquenames.h"

#include <QList>
#include <algorithm>
#include <utility>

namespace tarnel
{

namespace
{

// Paragraphs that follow each other with one layout share a <P>.
struct Layout {
    Qt::Alignment alignment;
    int left = 0;
    int firstLine = 0;

    bool isCentred() const { return alignment.testFlag(Qt::AlignHCenter); }
    bool operator==(const Layout &) const = default;
};

struct Emphasis {
    bool RtfLook::*isOn;
    QLatin1String opening;
    QLatin1String closing;
};

const Emphasis emphases[] = {
    { &RtfLook::bold, QLatin1String("<B>"), QLatin1String("</B>") },
    { &RtfLook::italic, QLatin1String("<I>"), QLatin1String("</I>") },
    { &RtfLook::underline, QLatin1String("<U>"), QLatin1String("</U>") },
};

// The length of the bullet that begins a text, with the tab or blank behind it; 0 when there is none.
qsizetype bulletLength(QStringView text)
{
    if (!text.startsWith(u'•') && !text.startsWith(u'·'))
        return 0;
    return text.size() > 1 && (text[1] == '\t' || text[1] == ' ') ? 2 : 1;
}

// A browser drops a blank that begins a line or follows another: those become no-break blanks.
// `afterBlank` goes on from one piece of a paragraph to the next.
void keepBlanks(QString &text, bool &afterBlank)
{
    for (QChar &character : text) {
        const bool isBlank = character == ' ' || character == '\t' || character == '\n';
        if (std::exchange(afterBlank, isBlank) && character == ' ')
            character = QChar::Nbsp;
    }
}

class HtmlWriter : public RtfFlattener
{
public:
    explicit HtmlWriter(UniqueNames &anchors)
        : m_anchors(anchors)
    {
    }

    QString take()
    {
        finishRow();
        closeGroup();
        return std::move(m_html);
    }

private:
    void flatParagraph(const RtfParagraph &paragraph) override
    {
        const QString title = paragraph.heading > 0 ? headingTitle(paragraph) : QString();
        if (title.isEmpty())
            return writeBody(paragraph);
        closeGroup();
        m_html += sHtmlAnchorHeading(title, paragraph.heading, m_anchors.unique(htmlAnchorName(title)));
    }

    void writeBody(const RtfParagraph &paragraph)
    {
        const Layout layout{ paragraph.layout.alignment, paragraph.layout.left, paragraph.layout.firstLine };
        if (m_group == layout) {
            // Inside a list item: behind it, the break would show as an empty line.
            m_html += "<BR>" + std::exchange(m_itemEnd, {}) + '\n';
        } else {
            closeGroup();
            openGroup(layout);
        }
        const qsizetype bullet = bulletLength(paragraph.text());
        if (layout.left > 0) {
            m_html += "<DT>";
            m_itemEnd = "</DT>";
        }
        if (bullet > 0) {
            m_html += "<DD><LI>"; // which ends a <DT>
            m_itemEnd = "</LI></DD>";
        }
        writeRuns(paragraph.runs, bullet);
    }

    void openGroup(const Layout &layout)
    {
        m_html += layout.isCentred() ? "<P><CENTER>" : "<P>";
        m_group = layout;
    }

    void closeGroup()
    {
        if (!m_group)
            return;
        m_html += std::exchange(m_itemEnd, {});
        m_html += m_group->isCentred() ? "</CENTER></P>\n" : "</P>\n";
        m_group.reset();
    }

    void writeRuns(const std::vector<RtfRun> &runs, qsizetype toSkip)
    {
        bool afterBlank = true;
        for (const RtfRun &run : runs) {
            if (run.kind != RtfRun::Characters)
                continue;
            QString text = run.text.mid(toSkip);
            toSkip -= run.text.size() - text.size();
            if (text.isEmpty())
                continue;
            emphasize(run.look);
            keepBlanks(text.replace(QChar::LineSeparator, '\n'), afterBlank);
            m_html += htmlEntities(text).replace('\n', "<BR>\n");
        }
        emphasize({});
    }

    // Tags nest: to end an outer one, those inside it are closed too, and opened again.
    void emphasize(const RtfLook &look)
    {
        const auto hasEnded = [&](const Emphasis *emphasis) { return !(look.*emphasis->isOn); };
        while (std::ranges::any_of(m_open, hasEnded))
            m_html += m_open.takeLast()->closing;
        for (const Emphasis &emphasis : emphases) {
            if (look.*emphasis.isOn && !m_open.contains(&emphasis)) {
                m_html += emphasis.opening;
                m_open += &emphasis;
            }
        }
    }

    UniqueNames &m_anchors;
    QString m_html;
    std::optional<Layout> m_group;
    QString m_itemEnd; // closes the indented paragraph or list item that was written last
    QList<const Emphasis *> m_open;
};

} // namespace

Result<QString> unitHtml(
    const QByteArray &rtf, const std::optional<ReferenceStyle> &style, UniqueNames &anchors)
{
    HtmlWriter writer(anchors);
    ReferenceStyler styler(writer, style);
    if (const Outcome read = readStoredRtf(rtf, styler); !read)
        return Result<QString>::failed(read.reason());
    return writer.take();
}

Result<QString> ConvertRtfToHtml(const QByteArray &rtf, const HtmlOptions &options)
{
    UniqueNames anchors;
    Result<QString> page = unitHtml(rtf, std::nullopt, anchors);
    if (page && options.entete)
        page->prepend(sHtmlPageStart(options) + '\n');
    if (page && options.fin)
        page->append(sHtmlPageEnd() + '\n');
    return page;
}

} // namespace tarnel
