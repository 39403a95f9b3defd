#include "tarnel/core/exchange/documentexport.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/core/markup/rtfcomposer.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "tarnel/core/exchange/htmlpages.h"
#include "tarnel/core/exchange/unithtml.h"
#include "tarnel/database/base.h"

#include <functional>

namespace tarnel
{

namespace
{

const QString walkingTheTree = "Boucle sur les niveaux d'arborescence du Document courant...";

using NodeWriter = std::function<Outcome(const Niveau &node, const QByteArray &unit)>;

Outcome writeNodes(const ExportSource &source, const NodeWriter &write)
{
    for (const Niveau &node : source.nodes) {
        showProgress(u"Boucle sur les Unités Textuelles du Document : ", node.titre);
        const auto unit = source.base.niveaux().unit(source.document, node.id);
        const Outcome written = unit ? write(node, *unit) : Outcome::failed(unit.reason());
        if (!written) {
            return Outcome::failed(
                "Lecture de l'Unité Textuelle du Node <" + node.titre + "> impossible.\n" + written.reason());
        }
    }
    return Outcome::done();
}

// Appends the lines of a unit to a text.
class LineWriter : public RtfFlattener
{
public:
    explicit LineWriter(QString &text)
        : m_text(text)
    {
    }

    using RtfFlattener::finishRow;

private:
    void flatParagraph(const RtfParagraph &paragraph) override { m_text += paragraph.text() + '\n'; }

    QString &m_text;
};

// Apostrophes stay as they were typed, or a title would come back changed from an import.
QString rtfTitle(const QString &title)
{
    QString rtf;
    for (const QChar character : title)
        rtf += character == '\'' || character == '`' ? QString(character) : sRtfEncode(character);
    return rtf;
}

// A paragraph of its own, also below the ninth level, where there is no heading style.
QString rtfHeading(const Niveau &node)
{
    const int level = node.depth + 1;
    const QString start = sRtfHeadingStart(level);
    return (start.isEmpty() ? R"(\pard\plain \f8\fs20 )" : start) + rtfTitle(node.titre)
        + sRtfHeadingEnd(level) + R"(\par)";
}

} // namespace

Result<ExportFiles> documentAsText(const ExportSource &source, const QString &path)
{
    const BusyScope busy(walkingTheTree);
    QString text;
    LineWriter lines(text);
    const Outcome written = writeNodes(source, [&](const Niveau &node, const QByteArray &unit) {
        text += node.titre + "\n\n";
        const Outcome read = readStoredRtf(unit, lines);
        lines.finishRow();
        text += "\n\n";
        return read;
    });
    if (!written)
        return Result<ExportFiles>::failed(written.reason());
    return ExportFiles{ { path, text } };
}

Result<ExportFiles> documentAsRtf(const ExportSource &source, const QString &path)
{
    const BusyScope busy(walkingTheTree);
    RtfComposer composer(RtfComposer::Start::Standard);
    ReferenceStyler styler(composer, source.style);
    const Outcome written = writeNodes(source, [&](const Niveau &node, const QByteArray &unit) {
        composer.addMarkup(rtfHeading(node));
        return readStoredRtf(unit, styler);
    });
    if (!written)
        return Result<ExportFiles>::failed(written.reason());
    return ExportFiles{ { path, QString::fromLatin1(composer.finish()) } };
}

Result<ExportFiles> documentAsHtml(
    const ExportSource &source, const HtmlOptions &options, const QString &path)
{
    const BusyScope busy(walkingTheTree);
    // The nodes get their anchors first, so a heading inside a unit never takes the name of one.
    UniqueNames anchors;
    std::vector<ContentsEntry> contents;
    for (const Niveau &node : source.nodes)
        contents.push_back({ node.depth + 1, node.titre, anchors.unique(htmlAnchorName(node.titre)) });

    QString text = textStart(contents, options);
    MainMsg("Boucle sur les Unités Textuelles du Document...");
    auto entry = contents.begin();
    const Outcome written = writeNodes(source, [&](const Niveau &, const QByteArray &unit) {
        const Result<QString> html = unitHtml(unit, source.style, anchors);
        if (!html)
            return Outcome::failed(html.reason());
        text += htmlSection(*entry++, *html);
        return Outcome::done();
    });
    if (!written)
        return Result<ExportFiles>::failed(written.reason());
    text += textEnd(options);
    return options.frame ? framePages(contents, text, options, path) : ExportFiles{ { path, text } };
}

} // namespace tarnel
