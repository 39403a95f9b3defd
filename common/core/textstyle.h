#pragma once

#include <QColor>
#include <QFont>
#include <QString>
#include <optional>

enum class Alignement { Gauche, Droite, Centre, Justifie };

// The look of a text, as a plain value: of the references in a unit, of a Document's tree, of a stored style.
struct TextStyle {
    QString police = "MS Sans Serif";
    double taille = 8; // points
    bool gras = false;
    bool italique = false;
    bool souligne = false;
    bool barre = false;
    QColor couleur; // not valid while none was ever chosen: the text keeps its usual colour
    Alignement alignement = Alignement::Gauche;

    QFont font() const;

    bool operator==(const TextStyle &) const = default;
};

// Parts of a style: what all of a text shares, or what a change sets. The others differ, or stay as they are.
struct PartialStyle {
    std::optional<QString> police;
    std::optional<double> taille;
    std::optional<bool> gras, italique, souligne, barre;
    std::optional<QColor> couleur;
};

PartialStyle allParts(const TextStyle &style);
TextStyle changed(TextStyle style, const PartialStyle &change);

// "Gauche", "Droite", "Centré" or "Justifié". Any other word reads as the first.
QString alignementWord(Alignement alignement);
Alignement alignementOf(const QString &word);
Qt::Alignment qtAlignment(Alignement alignement);

// A size in points, written with a point or a comma. Nothing for one that no text can have.
std::optional<double> fontSizeOf(QString text);

// A colour as it is stored: the decimal text of a number whose low byte is red, empty for none.
QString colourNumber(const QColor &colour);
QColor colourOfNumber(const QString &number);
