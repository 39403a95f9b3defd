#include "common/core/textstyle.h"

#include <QStringList>

namespace
{

// In the order of Alignement.
const QStringList alignementWords{ "Gauche", "Droite", "Centré", "Justifié" };
constexpr Qt::AlignmentFlag alignmentFlags[]
    = { Qt::AlignLeft, Qt::AlignRight, Qt::AlignHCenter, Qt::AlignJustify };

} // namespace

QFont TextStyle::font() const
{
    QFont font(police);
    if (taille > 0)
        font.setPointSizeF(taille);
    font.setBold(gras);
    font.setItalic(italique);
    font.setUnderline(souligne);
    font.setStrikeOut(barre);
    return font;
}

PartialStyle allParts(const TextStyle &style)
{
    return { style.police, style.taille, style.gras, style.italique, style.souligne, style.barre,
        style.couleur };
}

TextStyle changed(TextStyle style, const PartialStyle &change)
{
    style.police = change.police.value_or(style.police);
    style.taille = change.taille.value_or(style.taille);
    style.gras = change.gras.value_or(style.gras);
    style.italique = change.italique.value_or(style.italique);
    style.souligne = change.souligne.value_or(style.souligne);
    style.barre = change.barre.value_or(style.barre);
    style.couleur = change.couleur.value_or(style.couleur);
    return style;
}

QString alignementWord(Alignement alignement)
{
    return alignementWords[int(alignement)];
}

Alignement alignementOf(const QString &word)
{
    return Alignement(std::max<qsizetype>(alignementWords.indexOf(word), 0));
}

Qt::Alignment qtAlignment(Alignement alignement)
{
    return alignmentFlags[int(alignement)];
}

std::optional<double> fontSizeOf(QString text)
{
    constexpr double largest = 1638; // what RTF can hold
    const double size = text.replace(',', '.').toDouble();
    return size >= 1 && size <= largest ? std::optional(size) : std::nullopt;
}

QString colourNumber(const QColor &colour)
{
    if (!colour.isValid())
        return {};
    return QString::number(colour.red() | colour.green() << 8 | colour.blue() << 16);
}

QColor colourOfNumber(const QString &number)
{
    bool ok = false;
    const int value = number.toInt(&ok);
    // Larger and negative numbers name a colour of the desktop, which is the usual one.
    if (!ok || value < 0 || value > 0xffffff)
        return {};
    return QColor(value & 0xff, value >> 8 & 0xff, value >> 16);
}
