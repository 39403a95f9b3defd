#include "common/documents/memo/memoexport.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"
#include "common/documents/exchange/helpproject.h"

#include <algorithm>

namespace
{

bool isFilledSheet(const MemoItem &item)
{
    return item.feuille && !item.texte.isEmpty();
}

QString exportText(const MemoContent &memo)
{
    QString out;
    for (const MemoBranche &branche : memo.branches) {
        out += branche.item.nom + '\n';
        if (!branche.item.feuille)
            out += '\n';
        else if (!branche.item.texte.isEmpty())
            out += '\t' + branche.item.texte.text() + '\n';
    }
    return out;
}

// --- RTF for a word processor

// Items become headings of their level, sheets have their text below. A sheet that is called like the node
// above it shares its heading.
class WordWriter
{
public:
    QString write(const MemoContent &memo)
    {
        m_out = sRtfDocumentStart(true) + '\n';
        for (const MemoBranche &branche : memo.branches) {
            if (branche.niveau < 2)
                continue;
            const int level = std::min(branche.niveau - 1, 9);
            const QString title = trimBlanks(branche.item.nom);
            if (isFilledSheet(branche.item)) {
                if (!m_node || m_node->niveau != branche.niveau - 1 || trimBlanks(m_node->item.nom) != title)
                    heading(level, title);
                body(level, branche.item.texte.text());
                m_node = nullptr;
            } else if (!branche.item.feuille && !title.isEmpty()) {
                heading(level, title);
                m_node = &branche;
            }
        }
        endHeading();
        return m_out + "}\n";
    }

private:
    void heading(int level, const QString &title)
    {
        endHeading();
        m_out += sRtfHeadingStart(level) + rtfEscape(title) + sRtfHeadingEnd(level) + '\n';
        m_headingIsOpen = true;
    }
    void body(int level, const QString &text)
    {
        m_out += "\\par" + sRtfBodyStyle(level) + rtfEscape(text) + "\\par}\n";
        m_headingIsOpen = false;
    }
    // The text below a heading ends its paragraph; where none follows, this does.
    void endHeading()
    {
        if (m_headingIsOpen)
            m_out += "\\par\n";
        m_headingIsOpen = false;
    }

    QString m_out;
    bool m_headingIsOpen = false;
    const MemoBranche *m_node = nullptr; // the node whose heading was written last, with nothing below yet
};

// --- RTF for help compilers

ExportFiles exportHelp(const MemoContent &memo, TypeRtf type, const QString &path)
{
    const QString contents = "TABLE DES MATIERES";
    HelpFile help(type, path, contents);

    struct Topic {
        const MemoItem &item;
        QString title, id;
    };
    std::vector<Topic> topics;
    for (const MemoBranche &branche : memo.branches) {
        if (isFilledSheet(branche.item)) {
            const QString title = trimBlanks(branche.item.nom);
            topics.push_back({ branche.item, title, help.addTopic(title) });
        }
    }
    help.endTopic();
    for (const Topic &topic : topics) {
        help.startTopic(topic.title, topic.id, true, sRtfTopicId(contents));
        help.write(sRtfParagraph(topic.item.texte.text()));
        help.endTopic();
    }
    return help.finish();
}

// --- HTML

// What the contents and the body both show: the items below the root, neighbours of one name once.
struct Entry {
    const MemoBranche &branche;
    QString title;
    QString anchor; // empty for a name that repeats the one before
};

std::vector<Entry> htmlEntries(const MemoContent &memo)
{
    UniqueNames anchors;
    std::vector<Entry> entries;
    for (size_t i = 1; i < memo.branches.size(); ++i) {
        const QString title = trimBlanks(memo.branches[i].item.nom);
        if (title.isEmpty())
            continue;
        const bool repeated = !entries.empty() && entries.back().title == title;
        entries.push_back(
            { memo.branches[i], title, repeated ? QString() : anchors.unique(htmlAnchorName(title)) });
    }
    return entries;
}

QString exportHtml(const MemoContent &memo, const HtmlOptions &html)
{
    const std::vector<Entry> entries = htmlEntries(memo);
    QString out = sHtmlPageStart(html) + '\n';

    int level = 0;
    for (const Entry &entry : entries) {
        if (entry.branche.niveau != level)
            out += sHtmlListLevel(entry.branche.niveau, level) + '\n';
        level = entry.branche.niveau;
        if (!entry.anchor.isEmpty())
            out += "<LI>" + sHtmlLinkToAnchor(entry.title, false, entry.anchor) + "</LI>\n";
    }
    out += sHtmlCloseLists(level) + "\n<HR>\n";

    for (const Entry &entry : entries) {
        if (!entry.anchor.isEmpty())
            out += htmlHeadingAround(
                       sHtmlAnchor(entry.title, false, true, entry.anchor), entry.branche.niveau)
                + '\n';
        if (isFilledSheet(entry.branche.item))
            out += "<UL>\n" + htmlRunningText(entry.branche.item.texte.text(), html) + "\n</UL><HR>\n";
    }
    if (html.fin)
        out += sHtmlPageEnd() + '\n';
    return out;
}

} // namespace

QString memoExportRefusal(const MemoDocument &memo)
{
    return memo.count() <= 1
        ? "Exportation impossible l'arbre Memo est vide ! La racine seule ne peut être exportée."
        : QString();
}

ExportFiles exportMemo(
    const MemoContent &memo, const MemoExportOptions &options, const HtmlOptions &html, const QString &path)
{
    switch (options.format) {
    case FormatExport::Texte:
        return { { path, exportText(memo) } };
    case FormatExport::Rtf:
        if (options.typeRtf == TypeRtf::Word)
            return { { path, WordWriter().write(memo) } };
        return exportHelp(memo, options.typeRtf, path);
    case FormatExport::Html:
        break;
    }
    return { { path, exportHtml(memo, html) } };
}
