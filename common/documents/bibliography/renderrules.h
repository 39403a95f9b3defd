#pragma once

#include <QString>

class UniqueNames;
struct ReferenceBiblio;

enum class RenderTarget { Text, Printer, Html, Rtf };

// How the references of one program differ from those of the other.
struct RenderStyle {
    QString comma = ","; // what a comma becomes
    // Page and volume counts, genre and language have their tags and their lines.
    bool extendedFields = false;
    // A norm stands in the authors' field: "<NORME>" prints that field, and the fixed layouts print it once.
    bool singleAuthorField = false;
    // Values are not trimmed, "-1" is a text like any other, and RTF keeps apostrophes and accents as they
    // are.
    bool valuesAsStored = false;
    bool pageCountInText = false; // for "<PAGES>"
    bool modeleIsRtfMarkup = false; // else its own text is escaped
    bool rtfDropsAllAfterEmptyField = false; // every comma and blank, not only the first
};

struct RenderRules {
    bool description = false; // with the description
    RenderStyle style;
    // The anchors of the page that the references go to. Without it each keeps its plain name.
    UniqueNames *anchors = nullptr;
};

// --- What the ways to write a reference have in common.

inline constexpr int wrappedLineWidth = 75;

// Empty for a field that has nothing to print.
QString printedValue(const QString &field, const RenderStyle &style);
// A standard is the work of the body that wrote it.
const QString &authorOf(const ReferenceBiblio &reference, const RenderStyle &style);
// Whether a full stop behind this text would be its second.
bool endsWithStop(const QString &text);
QString rtfValue(const QString &value, const RenderStyle &style);
// A value that may have several lines, as the page shows it.
QString htmlValue(const QString &value);
// The anchor is that of the full key, whatever form of it is shown.
QString keyAnchor(const QString &shown, const QString &key, bool bold, const RenderRules &rules);

// Wraps every line so that it fits the paper with its indent, which the following lines keep.
QString wrapForPaper(const QString &text, int width = wrappedLineWidth);
