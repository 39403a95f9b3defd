#include "common/documents/bibliography/renderrules.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/text.h"
#include "common/documents/bibliography/referencebiblio.h"

#include <algorithm>

QString printedValue(const QString &field, const RenderStyle &style)
{
    if (style.valuesAsStored)
        return field;
    const QString value = trimBlanks(field);
    return value == "-1" ? QString() : value; // an empty field of the file
}

const QString &authorOf(const ReferenceBiblio &reference, const RenderStyle &style)
{
    return printedValue(reference.auteurs, style).isEmpty() ? reference.norme : reference.auteurs;
}

bool endsWithStop(const QString &text)
{
    return trimBlanks(QStringView(text)).endsWith(u'.');
}

QString rtfValue(const QString &value, const RenderStyle &style)
{
    return style.valuesAsStored ? rtfEscape(value) : sRtfEncode(value);
}

QString htmlValue(const QString &value)
{
    return sHtmlEncode(value).replace("\n", "<BR>\n");
}

QString keyAnchor(const QString &shown, const QString &key, bool bold, const RenderRules &rules)
{
    const QString name = htmlAnchorName(key);
    return sHtmlAnchor(shown, bold, true, rules.anchors ? rules.anchors->unique(name) : name);
}

QString wrapForPaper(const QString &text, int width)
{
    // The eightieth column lies a hair beyond the margin.
    constexpr int paperColumns = 79, narrowest = 24;
    QStringList lines = text.split('\n');
    for (QString &line : lines) {
        const auto tabs = std::ranges::find_if(line, [](QChar c) { return c != '\t'; }) - line.begin();
        const QString indent = line.left(tabs);
        const int columns = std::min(width, std::max(paperColumns - paperTabColumns * int(tabs), narrowest));
        line = indent + sWrapText(line.mid(tabs), columns, {}, paperTabColumns).replace('\n', '\n' + indent);
    }
    return lines.join('\n');
}
