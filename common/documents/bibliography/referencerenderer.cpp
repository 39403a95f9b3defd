#include "common/documents/bibliography/referencerenderer.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"

#include <algorithm>

namespace
{

constexpr int titleWidth = 67; // on paper

const QString &lineEnd(RenderTarget target)
{
    static const QString text = "\n", html = "<BR>\n", rtf = "\\par\n";
    return target == RenderTarget::Html ? html : target == RenderTarget::Rtf ? rtf : text;
}

// The text of a model is the user's own markup. Only what lies outside ASCII is escaped.
QString asMarkup(const QString &text, QString (*escape)(const QString &))
{
    const auto isAscii = [](QChar c) { return c.unicode() < 128; };
    QString markup;
    for (qsizetype i = 0; i < text.size();) {
        const bool ascii = isAscii(text[i]);
        const qsizetype start = i;
        while (i < text.size() && isAscii(text[i]) == ascii)
            ++i;
        markup += ascii ? text.mid(start, i - start) : escape(text.mid(start, i - start));
    }
    return markup;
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
        m_printsNorme = std::ranges::any_of(modele.elements(), [](const ParsedModele::Element &element) {
            return element.tag && element.tag->field == &ReferenceBiblio::norme;
        });
        for (const ParsedModele::Element &element : modele.elements())
            add(element);
        if (m_breakPending)
            m_out += lineEnd(m_target);
        m_out += lineEnd(m_target);
        closeSpans();
        escapeOpenBraces();
        return m_target == RenderTarget::Printer ? wrapForPaper(m_out) : std::move(m_out);
    }

private:
    bool isText() const { return m_target == RenderTarget::Text || m_target == RenderTarget::Printer; }

    void add(const ParsedModele::Element &element)
    {
        const ModeleTag *tag = element.tag;
        if (tag && tag->isExtended && !m_rules.style.extendedFields)
            return addUnknownTag(element.text);

        switch (element.kind) {
        case TokenKind::Literal:
            if (element.text.startsWith('<'))
                return addUnknownTag(element.text);
            writePending();
            addLiteral(element.text);
            m_isSpaced = m_afterEmptyField = false;
            break;
        case TokenKind::Comma:
        case TokenKind::CommaTag:
            if (!m_afterEmptyField)
                m_commaPending = m_isSpaced = true;
            if (element.kind == TokenKind::Comma)
                endEmptyField();
            break;
        case TokenKind::Blank:
            if (!m_afterEmptyField) {
                if (!m_isSpaced) {
                    m_out += ' ';
                    m_afterStop = false;
                }
                m_isSpaced = true;
            }
            endEmptyField();
            break;
        case TokenKind::Period: // ends a sentence: the comma before it has nothing more to separate
            if (!m_afterStop)
                m_out += '.';
            m_commaPending = m_isSpaced = m_afterEmptyField = m_afterStop = false;
            break;
        case TokenKind::LineBreak:
            m_breakPending = m_isSpaced = true;
            break;
        case TokenKind::Style:
            openSpan(*tag);
            break;
        case TokenKind::SpanEnd:
            closeSpan(*tag);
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
        addLiteral(text);
        m_isSpaced = m_afterStop = false;
    }

    void endEmptyField()
    {
        if (m_target != RenderTarget::Rtf || !m_rules.style.rtfDropsAllAfterEmptyField)
            m_afterEmptyField = false;
    }

    QString markupOf(const ModeleTag &tag) const
    {
        return isText() ? QString() : m_target == RenderTarget::Html ? tag.html : tag.rtf;
    }

    void openSpan(const ModeleTag &tag)
    {
        const QString markup = markupOf(tag);
        m_out += markup;
        if (markup.startsWith('{') || markup.startsWith('<')) // a bare control word of RTF opens nothing
            m_openSpans.push_back(tag.span);
    }

    void closeSpan(const ModeleTag &tag)
    {
        const auto open = std::find(m_openSpans.rbegin(), m_openSpans.rend(), tag.span);
        if (open == m_openSpans.rend())
            return;
        m_openSpans.erase(std::next(open).base());
        m_out += markupOf(tag);
    }

    // After the last paragraph's end, so that it keeps its indent.
    void closeSpans()
    {
        while (!m_openSpans.empty())
            closeSpan(endTagOf(m_openSpans.back()));
        if (!m_out.endsWith('\n'))
            m_out += '\n';
    }

    void addIndent(const ModeleTag &tag)
    {
        if (!isText() && markupOf(tag).isEmpty())
            return;
        writePending();
        if (isText())
            m_out += '\t';
        else
            openSpan(tag);
        if (isText() || tag.span == Span::None)
            m_isSpaced = true;
    }

    const QString &storedValue(const ModeleTag &tag) const
    {
        if (tag.field == &ReferenceBiblio::norme && m_rules.style.singleAuthorField)
            return m_reference.auteurs;
        if (tag.field == &ReferenceBiblio::auteurs && !m_printsNorme)
            return authorOf(m_reference, m_rules.style);
        if (tag.field == &ReferenceBiblio::pages && m_rules.style.pageCountInText && isText()
            && !trimBlanks(m_reference.nombrePages).isEmpty())
            return m_reference.nombrePages;
        return m_reference.*tag.field;
    }

    void addField(const ModeleTag &tag)
    {
        if (tag.kind == TokenKind::Description && !m_rules.description)
            return;
        const QString value = printedValue(storedValue(tag), m_rules.style);
        if (value.isEmpty()) {
            m_afterEmptyField = true;
            return;
        }
        const bool comma = m_commaPending, lineBreak = m_breakPending, afterEmptyField = m_afterEmptyField;
        writePending();
        m_out += field(tag, value);
        m_isSpaced = m_afterEmptyField = false;
        m_afterStop = endsWithStop(value);
        if (tag.kind == TokenKind::Description) { // what stood before it comes once more behind it
            m_commaPending = comma;
            m_breakPending = lineBreak;
            m_afterEmptyField = afterEmptyField;
        }
    }

    void addLiteral(const QString &text)
    {
        if (isText())
            m_out += text;
        else if (m_target == RenderTarget::Html)
            m_out += asMarkup(text, htmlEntities);
        else if (m_rules.style.modeleIsRtfMarkup)
            addRtfMarkup(asMarkup(text, rtfEscape));
        else
            m_out += sRtfEncode(text);
    }

    // A brace without its partner, or a backslash with nothing behind it, would ruin the whole file: it is
    // written as the plain character.
    void addRtfMarkup(const QString &markup)
    {
        for (qsizetype i = 0; i < markup.size(); ++i) {
            if (markup[i] == '\\') {
                m_out += '\\';
                if (i + 1 < markup.size())
                    ++i;
            } else if (markup[i] == '{') {
                m_openBraces.push_back(m_out.size());
            } else if (markup[i] == '}' && m_openBraces.empty()) {
                m_out += '\\';
            } else if (markup[i] == '}') {
                m_openBraces.pop_back();
            }
            m_out += markup[i];
        }
    }

    void escapeOpenBraces()
    {
        for (; !m_openBraces.empty(); m_openBraces.pop_back())
            m_out.insert(m_openBraces.back(), '\\');
    }

    QString field(const ModeleTag &tag, const QString &value) const
    {
        const bool isKey = tag.field == &ReferenceBiblio::reference;
        const QString shown = tag.kind == TokenKind::ShortKey ? sReferenceCourte(value, 3) : value;
        if (m_target == RenderTarget::Html)
            return isKey ? keyAnchor(shown, value, false, m_rules) : htmlValue(shown);
        if (m_target == RenderTarget::Rtf)
            return isKey ? rtfEscape(shown) : rtfValue(shown, m_rules.style);
        if (tag.kind != TokenKind::Titre && tag.kind != TokenKind::Description)
            return shown;
        const QString &untrimmed = storedValue(tag);
        if (m_target == RenderTarget::Text)
            return untrimmed;
        return tag.kind == TokenKind::Titre ? printedTitle(untrimmed)
                                            : '\t' + QString(untrimmed).replace('\n', "\n\t");
    }

    // A title that begins its line has a width of its own. Any other is wrapped with the rest of its line.
    QString printedTitle(const QString &title) const
    {
        const QString before = m_out.mid(m_out.lastIndexOf('\n') + 1);
        const bool beginsLine = before.count('\t') == before.size();
        return beginsLine ? wrapForPaper(before + title, titleWidth).mid(before.size()) : title;
    }

    void writePending()
    {
        if (m_commaPending)
            m_out += m_rules.style.comma;
        if (m_breakPending)
            m_out += lineEnd(m_target);
        m_commaPending = m_breakPending = m_afterStop = false;
    }

    const ReferenceBiblio &m_reference;
    const RenderTarget m_target;
    const RenderRules &m_rules;
    QString m_out;
    std::vector<Span> m_openSpans; // the innermost last
    std::vector<qsizetype> m_openBraces; // where those of the model's own text stand in m_out
    bool m_printsNorme = false; // the model has a tag of its own for it
    bool m_commaPending = false; // a comma, to be written if something follows
    bool m_breakPending = false; // a line break, likewise
    bool m_isSpaced = false; // something separates already: the next blank is dropped
    bool m_afterEmptyField = false; // after an empty field the next comma and blank are dropped
    bool m_afterStop = false; // after a field that ends with a full stop the model's own is dropped
};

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

Impression referencePassages(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const RenderRules &rules)
{
    if (const ParsedModele *modele = modeles ? modeleOf(reference, *modeles, {}) : nullptr)
        return { { renderReference(reference, *modele, RenderTarget::Printer, rules) } };
    return fixedLayoutPassages(reference, rules);
}
