#include "tarnel/media/typedtext.h"

#include <QLineEdit>
#include <algorithm>

namespace tarnel
{

namespace
{

// Whether nothing of `first` was deleted: what was typed stands in one place of it.
bool isWholeIn(const QString &first, const QString &text)
{
    const auto differs = std::ranges::mismatch(first, text).in1;
    return text.size() >= first.size() && text.endsWith(first.sliced(differs - first.begin()));
}

} // namespace

TypedText::TypedText(QLineEdit *field)
    : QObject(field)
    , m_field(field)
{
    connect(field, &QLineEdit::textEdited, this, &TypedText::follow);
}

void TypedText::restart()
{
    m_first = m_last = m_field->text();
    m_isReplaced = false;
}

bool TypedText::isTyped() const
{
    return m_isReplaced || m_field->text() != m_first;
}

void TypedText::follow(const QString &text)
{
    m_isReplaced = m_field->isModified() && (m_isReplaced || text == m_last || !isWholeIn(m_first, text));
    m_last = text;
}

} // namespace tarnel
