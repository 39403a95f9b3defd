#pragma once

#include "common/documents/bibliography/referencebiblio.h"

#include <QStringList>
#include <memory>
#include <vector>

// The language of the reference models.

enum class TokenKind {
    Literal, // and what looks like a tag but is none
    Comma,
    Blank,
    Period,
    Field,
    Key,
    ShortKey,
    Titre,
    Description,
    Style, // begins a span where it stands
    SpanEnd,
    Indent, // written after what is pending
    LineBreak,
    CommaTag,
};

// What a pair of tags encloses.
enum class Span { None, Bold, Italic, Underline, Indent };

struct ModeleTag {
    QString form;
    TokenKind kind;
    QString ReferenceBiblio::*field = nullptr;
    QString html, rtf;
    Span span = Span::None;
    bool isExtended = false; // known only where references have the extended fields
};

// The tags that the editor offers, in their short form: those that print a field, and those for layout.
QStringList itemTags();
QStringList styleTags();

const ModeleTag &endTagOf(Span span);

// Long tag forms are accepted everywhere and kept in their short form.
QString sBalisesCourtes(const QString &text);

// A model text taken apart once, so that thousands of references can go through it.
class ParsedModele
{
public:
    explicit ParsedModele(const QString &text = {});

    struct Element {
        TokenKind kind;
        QString text;
        const ModeleTag *tag = nullptr;
    };
    const std::vector<Element> &elements() const { return *m_elements; }

private:
    std::shared_ptr<const std::vector<Element>> m_elements;
};
