#include "common/documents/bibliography/modeletags.h"

#include <QHash>
#include <algorithm>

namespace
{

const std::vector<ModeleTag> &tags()
{
    static const std::vector<ModeleTag> all{
        { "<REF>", TokenKind::Key, &ReferenceBiblio::reference },
        { "<REF3>", TokenKind::ShortKey, &ReferenceBiblio::reference },
        { "<AUTEURS>", TokenKind::Field, &ReferenceBiblio::auteurs },
        { "<TITRE>", TokenKind::Titre, &ReferenceBiblio::titre },
        { "<NORME>", TokenKind::Field, &ReferenceBiblio::norme },
        { "<REVUE>", TokenKind::Field, &ReferenceBiblio::revue },
        { "<COLL./EDIT.>", TokenKind::Field, &ReferenceBiblio::edition },
        { "<PAYS/VILLE>", TokenKind::Field, &ReferenceBiblio::pays },
        { "<VOLUME>", TokenKind::Field, &ReferenceBiblio::volume },
        { "<MOIS/JOUR>", TokenKind::Field, &ReferenceBiblio::date },
        { "<PAGES>", TokenKind::Field, &ReferenceBiblio::pages },
        { "<ANNEE>", TokenKind::Field, &ReferenceBiblio::annee },
        { "<ISBN>", TokenKind::Field, &ReferenceBiblio::isbn },
        { "<DESC.>", TokenKind::Description, &ReferenceBiblio::description },
        { "<TOME>", TokenKind::Field, &ReferenceBiblio::nombreTomes, {}, {}, Span::None, true },
        { "<NBRE_TOMES>", TokenKind::Field, &ReferenceBiblio::nombreTomes, {}, {}, Span::None, true },
        { "<NBRE_PAGES>", TokenKind::Field, &ReferenceBiblio::nombrePages, {}, {}, Span::None, true },
        { "<GENRE>", TokenKind::Field, &ReferenceBiblio::genre, {}, {}, Span::None, true },
        { "<LANGUE>", TokenKind::Field, &ReferenceBiblio::langue, {}, {}, Span::None, true },
        { "<NOTES>", TokenKind::Description, &ReferenceBiblio::description, {}, {}, Span::None, true },
        { "<GRAS>", TokenKind::Style, nullptr, "<B>", "{\\b ", Span::Bold },
        { "<!GRAS>", TokenKind::SpanEnd, nullptr, "</B>", "}", Span::Bold },
        { "<ITAL>", TokenKind::Style, nullptr, "<I>", "{\\i ", Span::Italic },
        { "<!ITAL>", TokenKind::SpanEnd, nullptr, "</I>", "}", Span::Italic },
        { "<SOUL>", TokenKind::Style, nullptr, "", "{\\ul ", Span::Underline },
        { "<!SOUL>", TokenKind::SpanEnd, nullptr, "", "}", Span::Underline },
        { "<CR>", TokenKind::LineBreak },
        { "<TAB>", TokenKind::Indent, nullptr, "", "\\tab " },
        { "<RETRAIT>", TokenKind::Indent, nullptr, "<UL>\n", "{\\li567 ", Span::Indent },
        { "<RETRAIT2>", TokenKind::Indent, nullptr, "<UL>\n", "\\fi-567 ", Span::Indent },
        { "<!RETRAIT>", TokenKind::SpanEnd, nullptr, "</UL>\n", "}\n", Span::Indent },
        { "<VIRG>", TokenKind::CommaTag },
    };
    return all;
}

const std::vector<std::pair<QString, QString>> &longForms()
{
    static const std::vector<std::pair<QString, QString>> forms{
        { "<TABULATION>", "<TAB>" },
        { "<ITALIQUE>", "<ITAL>" },
        { "<!ITALIQUE>", "<!ITAL>" },
        { "<SOULIGNE>", "<SOUL>" },
        { "<!SOULIGNE>", "<!SOUL>" },
        { "<COLLECTION/EDITION>", "<COLL./EDIT.>" },
        { "<DESCRIPTION>", "<DESC.>" },
    };
    return forms;
}

const ModeleTag *findTag(const QString &form)
{
    static const QHash<QString, const ModeleTag *> index = [] {
        QHash<QString, const ModeleTag *> found;
        for (const ModeleTag &tag : tags())
            found.insert(tag.form, &tag);
        for (const auto &[longForm, shortForm] : longForms())
            found.insert(longForm, found.value(shortForm));
        return found;
    }();
    return index.value(form);
}

QStringList offeredTags(bool styles)
{
    QStringList forms;
    for (const ModeleTag &tag : tags())
        if (!tag.isExtended && (tag.field == nullptr) == styles)
            forms += tag.form;
    return forms;
}

TokenKind kindOf(QChar character)
{
    switch (character.unicode()) {
    case ',':
        return TokenKind::Comma;
    case ' ':
        return TokenKind::Blank;
    case '.':
        return TokenKind::Period;
    default:
        return TokenKind::Literal;
    }
}

} // namespace

QStringList itemTags()
{
    return offeredTags(false);
}

QStringList styleTags()
{
    return offeredTags(true);
}

const ModeleTag &endTagOf(Span span)
{
    return *std::ranges::find_if(
        tags(), [span](const ModeleTag &tag) { return tag.kind == TokenKind::SpanEnd && tag.span == span; });
}

QString sBalisesCourtes(const QString &text)
{
    QString shortened = text;
    for (const auto &[longForm, shortForm] : longForms())
        shortened.replace(longForm, shortForm);
    return shortened;
}

ParsedModele::ParsedModele(const QString &text)
{
    auto elements = std::make_shared<std::vector<Element>>();
    for (qsizetype i = 0; i < text.size();) {
        if (text[i] == '<') {
            const qsizetype end = text.indexOf('>', i);
            const QString form = end < 0 ? text.mid(i) + ">" : text.mid(i, end + 1 - i);
            const ModeleTag *tag = findTag(form);
            elements->push_back({ tag ? tag->kind : TokenKind::Literal, form, tag });
            i = end < 0 ? text.size() : end + 1;
            continue;
        }
        const TokenKind kind = kindOf(text[i]);
        elements->push_back({ kind, text.mid(i, 1) });
        ++i;
        while (kind == TokenKind::Literal && i < text.size() && text[i] != '<' && kindOf(text[i]) == kind)
            elements->back().text += text[i++];
    }
    m_elements = std::move(elements);
}
