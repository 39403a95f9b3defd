#pragma once

#include <QString>
#include <optional>

// The sign that a field such as `SYMBOL 179 \f "Symbol"` stands for.
struct FieldSign {
    QString text;
    QString font; // in which it has to be shown; empty when any will do
};

// Nothing for any other instruction. `font` is that of the text around the field.
std::optional<FieldSign> signOfField(const QString &instruction, const QString &font);
