#pragma once

#include <QByteArrayView>
#include <optional>
#include <string_view>

// A control word with its number: \fs24.
struct RtfWord {
    std::string_view name;
    std::optional<int> number;
};

struct RtfToken {
    enum Kind {
        End,
        Open,
        Close,
        Word,
        Symbol, // a backslash and one sign: \~
        Byte, // \'e9, and the escaped \\ \{ \}
        Text,
        Binary, // the bytes behind \bin
    };

    Kind kind = End;
    RtfWord word;
    char character = 0; // of a symbol or a byte
    QByteArrayView bytes; // of a text or binary data
};

// Cuts RTF into its tokens, which point into the given bytes.
class RtfTokens
{
public:
    explicit RtfTokens(QByteArrayView rtf);

    RtfToken next();

private:
    RtfToken readText();
    RtfToken readControl();
    RtfToken readSymbol();
    std::optional<int> readNumber();
    QByteArrayView take(qsizetype length);

    const char *m_at;
    const char *const m_end;
};
