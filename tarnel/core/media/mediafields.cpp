#include "tarnel/core/media/mediafields.h"

#include "common/core/dates.h"
#include "common/core/text.h"
#include "tarnel/core/media/vocabulary.h"

#include <QRegularExpression>

namespace tarnel
{

namespace
{

QString withoutNumber(const QString &stored)
{
    return storedMeasure({ {}, measureOf(stored).unit });
}

void setFirstSoundOptions(MediaElement &element)
{
    element.canal = canauxSon().first();
    element.taux = tauxSon().first();
    element.taille = taillesSon().first();
}

MediaElement newImage()
{
    const QString size = storedMeasure({ {}, defaultUniteImage });
    return { .largeur = size,
        .hauteur = size,
        .resolution = storedMeasure({}),
        .mode = modesImage().first(),
        .couleurs = couleursImage().first() };
}

MediaElement newFilm()
{
    MediaElement film{ .date = sDateDuJour(),
        .duree = sCalculTemps(0),
        .type = typesFilm().first(),
        .sonorise = true,
        .numerique = formatsNumeriques().last(),
        .image = "12",
        .jourNuit = jourNuit().first(),
        .interieurExterieur = interieurExterieur().first(),
        .decor = decors().first() };
    setFirstSoundOptions(film);
    return film;
}

} // namespace

MediaElement newElement(Domain domain)
{
    if (domain == Domain::Image)
        return newImage();
    if (domain == Domain::Film)
        return newFilm();
    MediaElement element;
    if (domain == Domain::Son)
        setFirstSoundOptions(element);
    return element;
}

MediaElement clearedElement(Domain domain, const MediaElement &element)
{
    MediaElement cleared = newElement(domain);
    cleared.format = element.format;
    if (domain == Domain::Image) {
        cleared.largeur = withoutNumber(element.largeur);
        cleared.hauteur = withoutNumber(element.hauteur);
        cleared.resolution = withoutNumber(element.resolution);
        cleared.mode = element.mode;
        cleared.couleurs = element.couleurs;
    } else if (domain == Domain::Son) {
        cleared.canal = element.canal;
        cleared.taux = element.taux;
        cleared.taille = element.taille;
    } else if (domain == Domain::Film) {
        cleared.date.clear();
        cleared.duree.clear();
        cleared.categorie = element.categorie;
        cleared.type = element.type;
    }
    return cleared;
}

Measure measureOf(const QString &stored)
{
    if (!stored.contains('|'))
        return { stored };
    bool isNumber = false;
    const int unit = RightOfLast(stored, "|").toInt(&isNumber);
    return { LeftOfLast(stored, "|"), isNumber ? unit : -1 };
}

QString storedMeasure(const Measure &measure)
{
    return measure.number + '|' + QString::number(measure.unit);
}

QString shownFileDate(Domain domain, const QString &stored)
{
    static const QRegularExpression shortYear("/(..)$");
    QString date = sFormatDate(stored);
    return domain == Domain::Fichier ? date : date.replace(shortYear, "/19\\1");
}

qsizetype placeOfLines(const QString &text, const QString &lines)
{
    return QString('\n' + text + '\n').indexOf('\n' + lines + '\n');
}

MediaElement FileFacts::withdrawFrom(MediaElement present) const
{
    using Element = MediaElement;
    if (present.info != with.info && !lines.trimmed().isEmpty())
        if (const qsizetype place = placeOfLines(present.info, lines); place >= 0)
            present.info.remove(std::max<qsizetype>(place - 1, 0), lines.size() + 1);
    for (QString Element::*field : { &Element::libelle, &Element::info, &Element::largeur, &Element::hauteur,
             &Element::couleurs, &Element::format, &Element::canal, &Element::taux, &Element::taille,
             &Element::numerique, &Element::image, &Element::duree })
        if (present.*field == with.*field)
            present.*field = without.*field;
    return present;
}

} // namespace tarnel
