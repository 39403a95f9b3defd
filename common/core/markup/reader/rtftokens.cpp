#include "common/core/markup/reader/rtftokens.h"

#include "common/core/text.h"

#include <algorithm>
#include <charconv>

namespace
{

bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool isLineEnd(char c)
{
    return c == '\r' || c == '\n';
}

bool isReserved(char c)
{
    return c == '\\' || c == '{' || c == '}';
}

} // namespace

RtfTokens::RtfTokens(QByteArrayView rtf)
    : m_at(rtf.begin())
    , m_end(rtf.end())
{
}

RtfToken RtfTokens::next()
{
    m_at = std::find_if_not(m_at, m_end, isLineEnd);
    if (m_at == m_end)
        return {};
    if (!isReserved(*m_at))
        return readText();
    const char first = *m_at++;
    if (first == '\\')
        return readControl();
    return { first == '{' ? RtfToken::Open : RtfToken::Close };
}

RtfToken RtfTokens::readText()
{
    const char *const end = std::find_if(m_at, m_end, [](char c) { return isReserved(c) || isLineEnd(c); });
    return { .kind = RtfToken::Text, .bytes = take(end - m_at) };
}

RtfToken RtfTokens::readControl()
{
    const QByteArrayView letters = take(std::find_if_not(m_at, m_end, isLetter) - m_at);
    if (letters.isEmpty())
        return readSymbol();
    const RtfWord word{ { letters.data(), size_t(letters.size()) }, readNumber() };
    if (m_at < m_end && *m_at == ' ')
        ++m_at;
    if (word.name == "bin")
        return { .kind = RtfToken::Binary, .bytes = take(word.number.value_or(0)) };
    return { RtfToken::Word, word };
}

RtfToken RtfTokens::readSymbol()
{
    if (m_at == m_end)
        return {};
    const char symbol = *m_at++;
    if (symbol != '\'')
        return { .kind = isReserved(symbol) ? RtfToken::Byte : RtfToken::Symbol, .character = symbol };
    uchar byte = 0;
    const auto digits = std::from_chars(m_at, m_at + std::min<qsizetype>(2, m_end - m_at), byte, 16);
    m_at = digits.ptr;
    return { .kind = RtfToken::Byte, .character = char(byte) };
}

std::optional<int> RtfTokens::readNumber()
{
    const bool isNegative = m_end - m_at > 1 && *m_at == '-' && isAsciiDigit(m_at[1]);
    if (isNegative)
        ++m_at;
    if (m_at == m_end || !isAsciiDigit(*m_at))
        return {};
    int number = 0;
    for (; m_at < m_end && isAsciiDigit(*m_at); ++m_at)
        number = std::min(number, 99'999'999) * 10 + (*m_at - '0');
    return isNegative ? -number : number;
}

QByteArrayView RtfTokens::take(qsizetype length)
{
    const QByteArrayView taken(m_at, std::clamp<qsizetype>(length, 0, m_end - m_at));
    m_at += taken.size();
    return taken;
}
