#pragma once

#include <QStringList>

// The fixed choices of the media tabs, in the order in which their lists show them.
namespace tarnel
{

// The base stores a unit as its place in one of these two: their order must never change.
const QStringList &unitesImage();
const QStringList &unitesResolution();
constexpr int defaultUniteImage = 3;

const QStringList &formatsImage();
const QStringList &modesImage();
const QStringList &couleursImage();

const QStringList &formatsSon();
QString sGetWaveFormatName(int formatTag);

// The captions of the three groups of options of a sound. They are stored as they are, with their blank.
const QStringList &canauxSon();
const QStringList &tauxSon();
const QStringList &taillesSon();

const QStringList &categoriesFilm();
const QStringList &typesFilm();
const QStringList &formatsOrigine();

const QStringList &formatsNumeriques();
const QStringList &decors();
const QStringList &interieurExterieur();
const QStringList &jourNuit();

inline const QString formatOs2Bitmap = "OS/2 Bitmap - BMP";
inline const QString formatRgbBitmap = "Windows Bitmap - BMP RGB Encoded";
inline const QString formatRleBitmap = "Windows Bitmap - BMP RLE Encoded";

} // namespace tarnel
