#include "common/documents/bibliography/fixedlayout.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"

#include <optional>

namespace
{

// What the layouts print of a reference. An empty text stands for a line that is left out, if it can be.
struct Lines {
    QString key, auteurs, norme, titre, publication, isbn, description;
    std::optional<QString> counts;
};

QString joined(std::initializer_list<QString> fields, const RenderStyle &style)
{
    QString line;
    for (const QString &field : fields)
        if (const QString value = printedValue(field, style); !value.isEmpty())
            line += value + style.comma;
    return line;
}

QString publicationOf(const ReferenceBiblio &reference, const RenderStyle &style)
{
    QString line = joined({ reference.revue, reference.edition, reference.pays, reference.volume,
                              reference.date, reference.pages, reference.annee },
        style);
    line.chop(style.comma.size()); // a full stop takes the place of the last one
    return line + (endsWithStop(line) ? " " : ". ");
}

Lines linesOf(const ReferenceBiblio &reference, const RenderRules &rules)
{
    const RenderStyle &style = rules.style;
    Lines lines{
        .key = printedValue(reference.reference, style),
        .auteurs = printedValue(reference.auteurs, style),
        .norme = style.singleAuthorField ? QString() : printedValue(reference.norme, style),
        .titre = printedValue(reference.titre, style),
        .publication = publicationOf(reference, style),
        .isbn = printedValue(reference.isbn, style),
        .description = rules.description ? printedValue(reference.description, style) : QString(),
    };
    const auto positive = [](const QString &count) { return numericValue(count) > 0 ? count : QString(); };
    if (style.extendedFields)
        lines.counts = joined({ positive(reference.nombrePages), positive(reference.nombreTomes),
                                  reference.genre, reference.langue },
            style);
    return lines;
}

Impression asText(const ReferenceBiblio &reference, bool onPaper, const RenderRules &rules)
{
    const Lines lines = linesOf(reference, rules);
    const QString end = rules.style.comma + '\n';
    const auto indented = [onPaper](const QString &line) {
        return onPaper ? '\t' + line : sWrapTextTab(line, wrappedLineWidth);
    };
    QString text = lines.key + '\n';
    if (!lines.auteurs.isEmpty() || lines.norme.isEmpty())
        text += '\t' + lines.auteurs + end;
    if (!lines.norme.isEmpty())
        text += '\t' + lines.norme + end;
    text += indented(lines.titre.isEmpty() ? QString() : reference.titre) + end;
    text += indented(lines.publication) + '\n';
    if (!lines.isbn.isEmpty())
        text += '\t' + lines.isbn + ".\n";
    text = (onPaper ? wrapForPaper(text) : text) + '\n';
    if (lines.description.isEmpty())
        return { { text } };

    const QString heading = "Description de l'ouvrage : \n";
    return {
        { text },
        { .text = onPaper ? ' ' + heading : heading, .bold = true },
        { .text
            = sWrapText(reference.description, wrappedLineWidth, {}, onPaper ? paperTabColumns : 1) + '\n',
            .italic = true },
        { "\n" },
    };
}

QString asHtml(const Lines &lines, const RenderRules &rules)
{
    const auto line = [](const QString &value, const QString &end) {
        return value.isEmpty() ? QString() : htmlEntities(value) + end + "<BR>\n";
    };
    QString html = "<LI>" + keyAnchor(lines.key, lines.key, true, rules) + "\n<UL>\n";
    html += line(lines.auteurs, ",") + line(lines.norme, ",");
    html += "<I>" + htmlEntities(lines.titre) + "</I>,<BR>\n";
    html += sHtmlEncode(lines.publication) + "<BR>\n";
    if (lines.counts)
        html += sHtmlEncode(*lines.counts) + "<BR>\n";
    html += line(lines.isbn, ".");
    if (!lines.description.isEmpty())
        html += "<UL>\n<B> Description de l'ouvrage : </B>\n" + htmlValue(lines.description) + "\n</UL>\n";
    return html + "</UL></LI><BR>\n";
}

QString asRtf(const Lines &lines, const RenderStyle &style)
{
    const auto line = [](const QString &value, const QString &end) {
        return value.isEmpty() ? QString() : "\\pard\\li567 " + rtfEscape(value) + end + '\n';
    };
    QString rtf = "{\\b " + rtfValue(lines.key, style) + "}\\par\n";
    rtf += line(lines.auteurs, ",\\par") + line(lines.norme, ",\\par");
    rtf += "{\\i " + rtfEscape(lines.titre) + "},\\par\n";
    rtf += rtfValue(lines.publication, style) + "\\par\\pard\n";
    if (lines.counts)
        rtf += rtfValue(*lines.counts, style) + "\\par\\pard\n";
    rtf += line(lines.isbn, ".\\par\\pard");
    if (!lines.description.isEmpty())
        rtf += "\\li1134{\\b Description de l'ouvrage : }\n" + rtfValue(lines.description, style)
            + "\\par\\pard\n";
    return rtf + "\\par\n";
}

} // namespace

QString renderFixedLayout(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules)
{
    if (target == RenderTarget::Html)
        return asHtml(linesOf(reference, rules), rules);
    if (target == RenderTarget::Rtf)
        return asRtf(linesOf(reference, rules), rules.style);
    QString text;
    for (const PrintedPassage &passage : asText(reference, target == RenderTarget::Printer, rules))
        text += passage.text;
    return text;
}

Impression fixedLayoutPassages(const ReferenceBiblio &reference, const RenderRules &rules)
{
    return asText(reference, true, rules);
}
