#include "tarnel/core/media/inspection.h"

#include "common/core/dates.h"
#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/text.h"
#include "common/core/zfileinfo.h"
#include "tarnel/core/media/mediaheaders.h"
#include "tarnel/core/media/vocabulary.h"

#include <QFile>
#include <QFileInfo>
#include <cerrno>

namespace tarnel
{

namespace
{

// The field keeps its value when no entry has the text.
void chooseContaining(QString &field, const QStringList &entries, const QString &text)
{
    const auto found
        = std::ranges::find_if(entries, [&](const QString &entry) { return entry.contains(text); });
    if (!text.isEmpty() && found != entries.end())
        field = *found;
}

void chooseEqual(QString &field, const QStringList &entries, const QString &text)
{
    if (entries.contains(text))
        field = text;
}

void setPixels(QString &measure, qint64 pixels)
{
    measure = storedMeasure({ QString::number(pixels), measureOf(measure).unit });
}

QString yesOrNo(bool value)
{
    return value ? "Oui" : "Non";
}

QString extensionOf(const QString &path)
{
    return QFileInfo(path).suffix().toUpper();
}

Outcome readImage(QFile &file, MediaElement &image)
{
    QString key = extensionOf(image.path);
    if (key == "GIF")
        key = QString::fromLatin1(file.peek(6).mid(3)); // the version: "87a", "89a"
    if (key != "BMP") // only its header tells one bitmap from another
        chooseContaining(image.format, formatsImage(), key);
    if (!bIsBitmapFile(file))
        return Outcome::done();

    const Result<BitmapInfoHeader> header = bGetBitmapInfoHeader(file);
    if (!header)
        return Outcome::failed(header.reason());
    image.format = header->os2     ? formatOs2Bitmap
        : header->runLengthEncoded ? formatRleBitmap
                                   : formatRgbBitmap;
    if (image.fichier.tailleKo.isEmpty())
        image.fichier.tailleKo = QString::number(double(header->imageSize) / 1000);
    setPixels(image.largeur, header->width);
    setPixels(image.hauteur, header->height);
    chooseContaining(image.couleurs, couleursImage(), QString("(%1 bit").arg(header->bitCount));
    return Outcome::done();
}

Outcome readSound(QFile &file, Inspection &inspection)
{
    MediaElement &sound = inspection.element;
    chooseContaining(sound.format, formatsSon(), extensionOf(sound.path));
    if (!bIsWaveFile(file))
        return Outcome::done();

    const Result<WaveFormat> wave = bGetWaveFormat(file);
    if (!wave)
        return Outcome::failed(wave.reason());
    sound.canal = wave->channels == 1 ? canauxSon().first() : canauxSon().last();
    chooseEqual(sound.taux, tauxSon(), QString(" %1 Khz").arg(wave->samplesPerSec / 1000));
    chooseEqual(sound.taille, taillesSon(), QString(" %1 Bits").arg(wave->bitsPerSample));
    const QString name = sGetWaveFormatName(wave->formatTag);
    sound.format.clear();
    chooseEqual(sound.format, formatsSon(), name);
    inspection.description = "Durée : " + sCalculTemps(wave->seconds);
    if (sound.format.isEmpty())
        *inspection.description += "\nFormat son : " + name;
    return Outcome::done();
}

Outcome readFilm(QFile &file, Inspection &inspection, const DurationReader &duration)
{
    MediaElement &film = inspection.element;
    chooseContaining(film.numerique, formatsNumeriques(), extensionOf(film.path));
    if (!bIsAviFile(file)) {
        const auto seconds = duration ? duration(film.path) : 0;
        if (seconds > 0 || film.duree.isEmpty()) // one that is not told may have been typed
            film.duree = sCalculTemps(seconds);
        return Outcome::done();
    }

    const Result<AviFileInfo> avi = bGetAviFileInfo(file);
    film.duree = sCalculTemps(avi ? avi->seconds : 0);
    if (!avi)
        return Outcome::failed(avi.reason());
    film.image = QString::number(avi->frameRate);
    inspection.description = "Type : " + avi->fileType
        + QString("\nHauteur x Largeur : %1 x %2").arg(avi->height).arg(avi->width)
        + QString(" - Longeur : %1 frames").arg(avi->length) + "\nCompressé : " + yesOrNo(avi->compressed)
        + " - Copyright Info : " + yesOrNo(avi->copyrighted);
    return Outcome::done();
}

Outcome readHeaders(Domain domain, Inspection &inspection, const DurationReader &duration)
{
    QFile file(inspection.element.path);
    if (isHeldFile(file.fileName()))
        return Outcome::failed(heldFileReason);
    if (!file.open(QIODevice::ReadOnly))
        return Outcome::failed(frenchReason(errno));
    if (domain == Domain::Image)
        return readImage(file, inspection.element);
    if (domain == Domain::Son)
        return readSound(file, inspection);
    return readFilm(file, inspection, duration);
}

} // namespace

QString proposedTitle(const QString &path)
{
    const QString name = fileNamePart(path);
    const QString title = trimBlanks(LeftOfLast(name, "."));
    return title.isEmpty() ? name : title;
}

Inspection inspectFile(
    Domain domain, const QString &path, const MediaElement &fields, const DurationReader &duration)
{
    const bool wantsVersion = domain == Domain::Fichier && !isHeldFile(path);
    const zFileInfo info = wantsVersion ? zFileInfo(path) : zFileInfo::withoutOpening(path);
    Inspection inspection{ .element = fields, .title = proposedTitle(path) };
    inspection.element.path = path;
    inspection.element.fichier = { .date = info.FileDate,
        .heure = info.FileTime,
        .tailleKo = trimBlanks(info.FileSizeKo),
        .version = info.FileVersion,
        .copyright = info.LegalCopyright,
        .product = info.ProductName,
        .societe = info.CompanyName };
    if (domain == Domain::Image)
        inspection.element.mode.clear();

    if (domain == Domain::Fichier)
        inspection.description = info.InternalName + '\n' + info.FileDescription;
    else if (const Outcome read = readHeaders(domain, inspection, duration); !read)
        inspection.trouble = read.reason() + "\n" + path;
    if (inspection.element.fichier.tailleKo.isEmpty())
        inspection.element.fichier.tailleKo = "0";
    return inspection;
}

MediaElement Inspection::filled() const
{
    MediaElement filled = element;
    if (trimBlanks(filled.libelle).isEmpty())
        filled.libelle = title;
    const QString lines = description.value_or(QString());
    if (filled.info.trimmed().isEmpty() && !lines.isEmpty())
        filled.info = lines;
    else if (!lines.trimmed().isEmpty() && placeOfLines(filled.info, lines) < 0)
        filled.info += (filled.info.endsWith('\n') ? "" : "\n") + lines;
    return filled;
}

FileFacts storedFacts(Domain domain, const MediaElement &stored)
{
    const QString type = extensionOf(stored.path);
    const QStringList formats = domain == Domain::Image ? formatsImage() : formatsSon();
    const bool isNamed = !type.isEmpty()
        && std::ranges::any_of(formats, [&](const QString &format) { return format.contains(type); });
    FileFacts facts{ stored, stored };
    if (isNamed || type == "WAV")
        facts.without.format.clear();
    return facts;
}

MediaElement elementOfFile(Domain domain, const QString &path, const DurationReader &duration)
{
    return inspectFile(domain, path, newElement(domain), duration).filled();
}

} // namespace tarnel
