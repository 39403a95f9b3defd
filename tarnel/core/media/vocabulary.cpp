#include "tarnel/core/media/vocabulary.h"

#include "common/core/text.h"

#include <algorithm>

namespace tarnel
{

namespace
{

constexpr char unknownWave[] = "Unknown wave-audio";

constexpr std::pair<int, const char *> waveFormats[] = {
    { 0x0000, "Microsoft Corporation - unknown" },
    { 0x0001, "Microsoft Corporation - PCM" },
    { 0x0002, "Microsoft Corporation - ADPCM" },
    { 0x0005, "IBM Corporation - CVSD" },
    { 0x0006, "Microsoft Corporation - A LAW" },
    { 0x0007, "Microsoft Corporation - MU LAW" },
    { 0x0010, "OKI - ADPCM" },
    { 0x0011, "Intel Corporation - DVI ADPCM" },
    { 0x0012, "Videologic - MediaSpace ADPCM" },
    { 0x0013, "Sierra Semiconductor Corp - ADPCM" },
    { 0x0014, "Antex Electronics Corporation - G723 ADPCM" },
    { 0x0015, "DSP Solutions, Inc. - DIGISTD" },
    { 0x0016, "DSP Solutions, Inc. - DIGIFIX" },
    { 0x0017, "Dialogic Corporation - OKI ADPCM" },
    { 0x0020, "Yamaha Corporation of America - ADPCM" },
    { 0x0021, "Speech Compression - SONARC" },
    { 0x0022, "DSP Group, Inc. - TRUESPEECH" },
    { 0x0023, "Echo Speech Corporation - ECHOSC1" },
    { 0x0024, "Audiofile - AF36" },
    { 0x0025, "Audio Processing Technology - APTX" },
    { 0x0026, "AudioFile - AF10" },
    { 0x0030, "Dolby Laboratories - AC2" },
    { 0x0031, "Microsoft Corporation - GSM610" },
    { 0x0033, "Antex Electronics Corporation - ADPCME" },
    { 0x0034, "Control Resources Limited - VQLPC" },
    { 0x0035, "DSP Solutions, Inc. - DIGIREAL" },
    { 0x0036, "DSP Solutions, Inc. - DIGIADPCM" },
    { 0x0037, "Control Resources Limited - CR10" },
    { 0x0038, "Natural MicroSystems - VBXADPCM" },
    { 0x0039, "Crystal Semiconductor - IMA ADPCM" },
    { 0x0040, "Antex Electronics Corporation - G721" },
    { 0x0050, "Microsoft Corporation - MPEG" },
    { 0x0200, "Creative Labs, Inc. - ADPCM" },
    { 0x0202, "Creative Labs, Inc. - FASTSPEECH8" },
    { 0x0203, "Creative Labs, Inc. - FASTSPEECH10" },
    { 0x0300, "Fujitsu Corp. - FM_TOWNS_SND" },
    { 0x1000, "Ing C. Olivetti & C., S.p.A. - OLI GSM" },
    { 0x1001, "Ing C. Olivetti & C., S.p.A. - OLI ADPCM" },
    { 0x1002, "Ing C. Olivetti & C., S.p.A. - OLI CELP" },
    { 0x1003, "Ing C. Olivetti & C., S.p.A. - OLI SBC" },
    { 0x1004, "Ing C. Olivetti & C., S.p.A. - OLI OPR" },
};

QStringList sorted(QStringList list)
{
    std::sort(list.begin(), list.end(), frenchLess);
    return list;
}

} // namespace

const QStringList &unitesImage()
{
    static const QStringList list{ "cm", "%", "pouces", "points", "picas", "colonnes" };
    return list;
}

const QStringList &unitesResolution()
{
    static const QStringList list{ "pixels/cm", "pixels/pouce" };
    return list;
}

const QStringList &formatsImage()
{
    static const QStringList list = sorted({ "Amiga IFF", "Compuserve GIF 87a Entrelacé",
        "Compuserve GIF 87a Non entrelacé", "Compuserve GIF 89a Entrelacé",
        "Compuserve GIF 89a Non entrelacé", "Photoshop - PSD/PDD", "Brut - RAW", "Pixar - PXR",
        "Tagged Image File Format - TIFF", "Portable Network Grphics - PNG",
        "Truevision Targa - TGA/VDA/ICB/VST", "MacPaint - MAC", "Microsoft Paint - MSP",
        "Portable Bitmap - PBM", "Windows Metafile - WMF", "Macintoch PICT - PIC/PCT", formatRgbBitmap,
        formatRleBitmap, formatOs2Bitmap, "Gem Paint - IMG", "Deluxe Paint - LMB", "Sun Raster Image - RAS",
        "Encapsulated PostScript - EPS", "Image JPEG/JFIF Compliant - JPG/JIF" });
    return list;
}

const QStringList &modesImage()
{
    static const QStringList list = sorted({ "Bitmap", "Niveaux de gris", "Bichromie", "Couleurs Indexées",
        "Couleurs RVB (RGB)", "Couleurs CMJN", "Couleurs Lab" });
    return list;
}

const QStringList &couleursImage()
{
    static const QStringList list{ "Non défini", "2 (1 bit)", "16 (4 bits)", "256 (8 bits)", "32K (15 bits)",
        "64K (16 bits)", "16 Millions (24 bits)" };
    return list;
}

const QStringList &formatsSon()
{
    static const QStringList list = [] {
        QStringList names{ unknownWave, "Intel Corporation - IMA ADPCM", "Séquence MIDI - MID" };
        for (const auto &[tag, name] : waveFormats)
            names << name;
        return sorted(names);
    }();
    return list;
}

QString sGetWaveFormatName(int formatTag)
{
    for (const auto &[tag, name] : waveFormats)
        if (tag == formatTag)
            return name;
    return formatTag == -1 ? "Unregistered wave development" : unknownWave;
}

const QStringList &canauxSon()
{
    static const QStringList list{ " Mono", " Stéréo" };
    return list;
}

const QStringList &tauxSon()
{
    static const QStringList list{ " 11 Khz", " 22 Khz", " 44 Khz" };
    return list;
}

const QStringList &taillesSon()
{
    static const QStringList list{ " 8 Bits", " 16 Bits", " 32 Bits", " 64 Bits" };
    return list;
}

const QStringList &categoriesFilm()
{
    static const QStringList list = sorted({ "Calculer", "Commercial", "Documentaire", "Education",
        "Evaluation", "Emission télévisée", "Série télévisée", "Informations", "Familiale", "Court métrage",
        "Long métrage", "Publicitaire", "Scientifique", "Sportif", "Technique", "Autre" });
    return list;
}

const QStringList &typesFilm()
{
    static const QStringList list{ "Couleur", "Noir et Blanc" };
    return list;
}

const QStringList &formatsOrigine()
{
    static const QStringList list = sorted({ "Analogique", "Numérique", "BETACAM", "DVCPRO", "DVCAM", "Hi8",
        "VHS", "VHS C", "S-VHS", "S-VHS C", "U-Matic", "U-Matic SP", "Autre" });
    return list;
}

const QStringList &formatsNumeriques()
{
    static const QStringList list{ "ActiveMovie", "AVI", "FLI", "M-JPEG", "MPEG - MPG", "MPEG-1", "MPEG-2",
        "MPEG-3", "MPEG-4", "MPEG-7", "QuickTime - MOV" };
    return list;
}

const QStringList &decors()
{
    static const QStringList list{ "Naturel", "Calculer", "Studio", "Laboratoire" };
    return list;
}

const QStringList &interieurExterieur()
{
    static const QStringList list{ "Intérieur", "Extérieur" };
    return list;
}

const QStringList &jourNuit()
{
    static const QStringList list{ "Jour", "Nuit" };
    return list;
}

} // namespace tarnel
