#include "tarnel/core/exchange/htmlpages.h"

#include "common/core/files.h"
#include "common/core/markup/html.h"

#include <functional>

namespace tarnel
{

namespace
{

QString line(const QString &piece)
{
    return piece + '\n';
}

QString lineIf(bool wanted, const QString &piece)
{
    return wanted ? line(piece) : QString();
}

// The lists of the last entry stay open.
QString contentsList(
    const std::vector<ContentsEntry> &contents, const std::function<QString(const ContentsEntry &)> &link)
{
    QString html;
    int level = 0;
    for (const ContentsEntry &entry : contents) {
        html += lineIf(entry.level != level, sHtmlListLevel(entry.level, level));
        html += line("<LI>" + link(entry) + "</LI>");
        level = entry.level;
    }
    return html;
}

QString frame(const QString &name, const QString &file)
{
    return "<FRAME SCROLLING=AUTO MARGINWIDTH=5 MARGINHEIGHT=5 NAME=\"" + name + "\" SRC=\""
        + htmlFileReference(file) + "\">";
}

QString frameset(const QString &contentsFile, const QString &textFile, const HtmlOptions &options)
{
    return lineIf(options.entete, sHtmlPageStartNoDoctype(options)) + line("<FRAMESET ROWS=\"40%,60%\">")
        + line("\t\t" + frame("table", contentsFile)) + line('\t' + frame("display", textFile))
        + line("\t<NOFRAMES>") + line("\t</NOFRAMES>") + line("</FRAMESET>") + lineIf(options.fin, "</HTML>");
}

QString contentsFrame(
    const std::vector<ContentsEntry> &contents, const QString &textFile, const HtmlOptions &options)
{
    const auto link = [&](const ContentsEntry &entry) {
        return sHtmlLinkToFile(entry.title, textFile, "TARGET=\"display\"", entry.anchor);
    };
    return lineIf(options.entete, sHtmlPageStart(options, "Table des matières"))
        + contentsList(contents, link) + lineIf(options.fin, sHtmlPageEnd());
}

QString textFrameStart(const HtmlOptions &options)
{
    return line(sHtmlBodyBackground(options.back.value())) + line(sHtmlBodyColor(options.couleur.value()))
        + line(sHtmlImage(options.image.value(), true)) + line("") + line("</HEAD>");
}

} // namespace

QString htmlSection(const ContentsEntry &entry, const QString &text)
{
    return line(htmlHeadingAround(sHtmlAnchor(entry.title, false, true, entry.anchor), entry.level))
        + line("<UL>") + text + line("</UL>");
}

QString textStart(const std::vector<ContentsEntry> &contents, const HtmlOptions &options)
{
    if (options.frame)
        return textFrameStart(options);
    const auto link
        = [](const ContentsEntry &entry) { return sHtmlLinkToAnchor(entry.title, false, entry.anchor); };
    return lineIf(options.entete, sHtmlPageStartNoDoctype(options)) + contentsList(contents, link)
        + line(sHtmlCloseLists(contents.empty() ? 0 : contents.back().level)) + line("<HR>");
}

QString textEnd(const HtmlOptions &options)
{
    return lineIf(options.fin, sHtmlPageEnd());
}

ExportFiles framePages(const std::vector<ContentsEntry> &contents, const QString &text,
    const HtmlOptions &options, const QString &path)
{
    const QStringList paths = framePaths(path);
    const QString contentsFile = fileNamePart(paths[0]);
    const QString textFile = fileNamePart(paths[1]);
    return {
        { path, frameset(contentsFile, textFile, options) },
        { paths[0], contentsFrame(contents, textFile, options) },
        { paths[1], text },
    };
}

QStringList framePaths(const QString &path)
{
    const QString start = path.chopped(fileNamePart(path).size()) + fileStem(path);
    return { start + "_table.htm", start + "_display.htm" };
}

} // namespace tarnel
