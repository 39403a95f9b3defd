#include "common/documents/biblio/referencerenderer.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/text.h"
#include "common/documents/biblio/referencekeys.h"

namespace
{

// "-1" stands for an empty field in the files and the base of older programs.
bool isEmptyField(const QString &field)
{
    const QStringView view(field);
    const bool candidate = view.isEmpty() || view.front() == ' ' || view.front() == '-';
    if (!candidate)
        return false;
    const QString value = trimBlanks(field);
    return value.isEmpty() || value == "-1";
}

// Both programs' fixed widths of a printed line.
constexpr int lineWidth = 75;
constexpr int titleWidth = 67;

const QString &lineEnd(RenderTarget target)
{
    static const QString text = "\n", html = "<BR>\n", rtf = "\\par\n";
    return target == RenderTarget::Html ? html : target == RenderTarget::Rtf ? rtf : text;
}

// A text that may have several lines, as the page shows it.
QString htmlLines(const QString &text)
{
    return sHtmlEncode(text).replace("\n", "<BR>\n");
}

// Text of a model is the user's own markup: entities and tags that it holds reach the page.
QString htmlLiteral(const QString &text)
{
    QString html;
    for (qsizetype i = 0; i < text.size();) {
        const auto isAscii = [](QChar c) { return c.unicode() < 128; };
        const bool ascii = isAscii(text[i]);
        const qsizetype start = i;
        while (i < text.size() && isAscii(text[i]) == ascii)
            ++i;
        html += ascii ? text.mid(start, i - start) : htmlEntities(text.mid(start, i - start));
    }
    return html;
}

// The anchor is that of the full key, whatever form of it is shown.
QString anchor(const QString &text, const QString &key, bool gras, const RenderRules &rules)
{
    const QString name = htmlAnchorName(key);
    return sHtmlAnchor(text, gras, true, rules.anchors ? rules.anchors->unique(name) : name);
}

// One reference on its way through a model.
class Renderer
{
public:
    Renderer(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules)
        : m_reference(reference)
        , m_target(target)
        , m_rules(rules)
    {
        m_out.reserve(500); // most references fit
    }

    QString render(const ParsedModele &modele)
    {
        for (const ParsedModele::Element &element : modele.elements())
            add(element);
        if (m_breakPending)
            m_out += lineEnd(m_target);
        m_out += lineEnd(m_target);
        return std::move(m_out);
    }

private:
    bool isText() const { return m_target == RenderTarget::Text || m_target == RenderTarget::Printer; }

    void add(const ParsedModele::Element &element)
    {
        const ModeleTag *tag = element.tag;
        if (tag && tag->composerOnly && !m_rules.composerTags)
            return addUnknownTag(element.text);

        switch (element.kind) {
        case TokenKind::Literal:
            if (element.text.startsWith('<'))
                return addUnknownTag(element.text);
            writePending();
            m_out += literal(element.text);
            m_isSpaced = m_afterEmptyField = false;
            break;
        case TokenKind::Comma:
        case TokenKind::CommaTag:
            if (!m_afterEmptyField)
                m_commaPending = m_isSpaced = true;
            if (element.kind == TokenKind::Comma)
                m_afterEmptyField = false;
            break;
        case TokenKind::Blank:
            if (!m_afterEmptyField) {
                if (!m_isSpaced)
                    m_out += ' ';
                m_isSpaced = true;
            }
            m_afterEmptyField = false;
            break;
        case TokenKind::Period: // ends a sentence: the comma before it has nothing more to separate
            m_out += '.';
            m_commaPending = m_isSpaced = m_afterEmptyField = false;
            break;
        case TokenKind::LineBreak:
            m_breakPending = m_isSpaced = true;
            break;
        case TokenKind::Style:
            if (!isText())
                m_out += m_target == RenderTarget::Html ? tag->html : tag->rtf;
            break;
        case TokenKind::Indent:
            addIndent(*tag);
            break;
        default:
            addField(*tag);
        }
    }

    void addUnknownTag(const QString &text)
    {
        m_out += literal(text);
        m_isSpaced = false;
    }

    void addIndent(const ModeleTag &tag)
    {
        const QString markup = isText() ? QString("\t") : m_target == RenderTarget::Html ? tag.html : tag.rtf;
        if (markup.isEmpty())
            return;
        writePending();
        m_out += markup;
        if (isText() || markup == "\\tab ")
            m_isSpaced = true;
    }

    void addField(const ModeleTag &tag)
    {
        if (tag.kind == TokenKind::Description && !m_rules.description)
            return;
        const QString &value = m_reference.*tag.field;
        if (isEmptyField(value)) {
            m_afterEmptyField = true;
            return;
        }
        const bool comma = m_commaPending, lineBreak = m_breakPending, afterEmptyField = m_afterEmptyField;
        writePending();
        m_out += field(tag.kind, value);
        m_isSpaced = m_afterEmptyField = false;
        if (tag.kind == TokenKind::Description) { // what stood before it comes once more behind it
            m_commaPending = comma;
            m_breakPending = lineBreak;
            m_afterEmptyField = afterEmptyField;
        }
    }

    QString literal(const QString &text) const
    {
        return isText() ? text : m_target == RenderTarget::Html ? htmlLiteral(text) : sRtfEncode(text);
    }

    QString field(TokenKind kind, const QString &value) const
    {
        const QString trimmed = trimBlanks(value);
        if (kind == TokenKind::Key || kind == TokenKind::ShortKey) {
            const QString key = kind == TokenKind::Key ? trimmed : sReferenceCourte(trimmed, 3);
            return isText()                      ? key
                : m_target == RenderTarget::Html ? anchor(key, trimmed, false, m_rules)
                                                 : rtfEscape(key);
        }
        if (m_target == RenderTarget::Html)
            return htmlLines(trimmed);
        if (m_target == RenderTarget::Rtf)
            return sRtfEncode(trimmed);
        if (kind != TokenKind::Titre && kind != TokenKind::Description)
            return trimmed;
        if (m_target == RenderTarget::Text)
            return value;
        return kind == TokenKind::Titre ? sWrapText(value, titleWidth) : sWrapTextTab(value, lineWidth);
    }

    void writePending()
    {
        if (m_commaPending)
            m_out += m_rules.separator;
        if (m_breakPending)
            m_out += lineEnd(m_target);
        m_commaPending = m_breakPending = false;
    }

    const ReferenceBiblio &m_reference;
    const RenderTarget m_target;
    const RenderRules &m_rules;
    QString m_out;
    bool m_commaPending = false; // a comma, to be written if something follows
    bool m_breakPending = false; // a line break, likewise
    bool m_isSpaced = false; // something separates already: the next blank is dropped
    bool m_afterEmptyField = false; // after an empty field the next comma and blank are dropped
};

QString publicationLine(const ReferenceBiblio &reference)
{
    QString line;
    for (const QString &field : { reference.revue, reference.edition, reference.pays, reference.volume,
             reference.date, reference.pages })
        if (!isEmptyField(field))
            line += trimBlanks(field) + ",";
    return line + (isEmptyField(reference.annee) ? QString() : trimBlanks(reference.annee)) + ". ";
}

// A field for lines that are written also when it is empty.
QString valueOf(const QString &field)
{
    return isEmptyField(field) ? QString() : trimBlanks(field);
}

Impression fixedText(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules)
{
    QString text = valueOf(reference.reference) + "\n\t" + valueOf(reference.auteurs) + ",\n";
    if (!isEmptyField(reference.norme))
        text += "\t" + trimBlanks(reference.norme) + ",\n";
    text += sWrapTextTab(isEmptyField(reference.titre) ? QString() : reference.titre, lineWidth) + ",\n";
    text += sWrapTextTab(publicationLine(reference), lineWidth) + "\n";
    if (!isEmptyField(reference.isbn))
        text += "\t" + trimBlanks(reference.isbn) + ".\n";
    if (!rules.description || isEmptyField(reference.description))
        return { { text + "\n" } };

    const QString titre = "Description de l'ouvrage : \n";
    return {
        { text + "\n" },
        { .text = target == RenderTarget::Printer ? " " + titre : titre, .bold = true },
        { .text = sWrapText(reference.description, lineWidth) + "\n", .italic = true },
        { "\n" },
    };
}

QString fixedHtml(const ReferenceBiblio &reference, const RenderRules &rules)
{
    const auto line = [](const QString &field, const QString &end) {
        return isEmptyField(field) ? QString() : htmlEntities(trimBlanks(field)) + end + "<BR>\n";
    };
    const QString key = valueOf(reference.reference);
    QString html = "<LI>" + anchor(key, key, true, rules) + "\n<UL>\n";
    html += line(reference.auteurs, ",") + line(reference.norme, ",");
    html += "<I>" + htmlEntities(valueOf(reference.titre)) + "</I>,<BR>\n";
    html += sHtmlEncode(publicationLine(reference)) + "<BR>\n";
    html += line(reference.isbn, ".");
    if (rules.description && !isEmptyField(reference.description))
        html += "<UL>\n<B> Description de l'ouvrage : </B>\n" + htmlLines(trimBlanks(reference.description))
            + "\n</UL>\n";
    return html + "</UL></LI><BR>\n";
}

QString fixedRtf(const ReferenceBiblio &reference, const RenderRules &rules)
{
    const auto line = [](const QString &field, const QString &end) {
        return isEmptyField(field) ? QString() : "\\pard\\li567 " + rtfEscape(trimBlanks(field)) + end + "\n";
    };
    QString rtf = "{\\b " + sRtfEncode(valueOf(reference.reference)) + "}\\par\n";
    rtf += line(reference.auteurs, ",\\par") + line(reference.norme, ",\\par");
    rtf += "{\\i " + rtfEscape(valueOf(reference.titre)) + "},\\par\n";
    rtf += sRtfEncode(publicationLine(reference)) + "\\par\\pard\n";
    rtf += line(reference.isbn, ".\\par\\pard");
    if (rules.description && !isEmptyField(reference.description))
        rtf += "\\li1134{\\b Description de l'ouvrage : }\n" + sRtfEncode(trimBlanks(reference.description))
            + "\\par\\pard\n";
    return rtf + "\\par\n";
}

// The model that lays a reference out, none for the fixed layout.
const ParsedModele *modeleOf(
    const ReferenceBiblio &reference, const ModelesReference &modeles, const QString &name)
{
    return modeles.modele(name.isEmpty() ? reference.modele : name);
}

} // namespace

QString renderReference(const ReferenceBiblio &reference, const ParsedModele &modele, RenderTarget target,
    const RenderRules &rules)
{
    return Renderer(reference, target, rules).render(modele);
}

QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
    const QString &modeleName, RenderTarget target, const RenderRules &rules)
{
    const ParsedModele *modele = modeleOf(reference, modeles, modeleName);
    return modele ? renderReference(reference, *modele, target, rules)
                  : renderFixedLayout(reference, target, rules);
}

QString renderFixedLayout(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules)
{
    if (target == RenderTarget::Html)
        return fixedHtml(reference, rules);
    if (target == RenderTarget::Rtf)
        return fixedRtf(reference, rules);
    QString text;
    for (const PrintedPassage &passage : fixedText(reference, target, rules))
        text += passage.text;
    return text;
}

Impression referencePassages(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const RenderRules &rules)
{
    if (const ParsedModele *modele = modeles ? modeleOf(reference, *modeles, {}) : nullptr)
        return { { renderReference(reference, *modele, RenderTarget::Printer, rules) } };

    return fixedText(reference, RenderTarget::Printer, rules);
}
