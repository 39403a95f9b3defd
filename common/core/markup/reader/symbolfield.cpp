#include "common/core/markup/reader/symbolfield.h"

#include "common/core/markup/codepages.h"
#include "common/core/textencoding.h"

#include <QRegularExpression>

std::optional<FieldSign> signOfField(const QString &instruction, const QString &font)
{
    constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;
    static const QRegularExpression symbol(R"(^\s*SYMBOLE?\s+(?:0x([0-9a-f]+)|([0-9]+)))", anyCase);
    static const QRegularExpression fontSwitch(R"re(\\f\s*(?:"([^"]*)"|(\S+)))re", anyCase);

    const QRegularExpressionMatch field = symbol.match(instruction);
    const char32_t code
        = field.capturedLength(1) > 0 ? field.captured(1).toUInt(nullptr, 16) : field.captured(2).toUInt();
    if (code < ' ' || code > QChar::LastValidCodePoint)
        return {};
    const QRegularExpressionMatch named = fontSwitch.match(instruction);
    const QString used = named.hasMatch() ? named.captured(1) + named.captured(2) : font;
    const bool isByte = code <= 0xFF || (code >> 8) == 0xF0;
    if (isByte && (isSymbolFont(used) || used.contains("dings", Qt::CaseInsensitive))) {
        const QChar sign = signOf(uchar(code), used);
        return FieldSign{ sign, isPrivateSign(sign) ? used : QString() };
    }
    return FieldSign{ code <= 0xFF ? fromWindows1252(uchar(code)) : QString::fromUcs4(&code, 1), {} };
}
