#pragma once

#include "tarnel/database/domain.h"

#include <QString>

namespace tarnel
{

// What one media tab says in other words than the next.
struct MediaTexts {
    QString kind; // "Image"
    QString ofKind; // "de l'Image"
    QString askDelete, deleting, askModify, modifying;
    QString filter; // of the file chooser
    QString openButton, openIcon, openHelp;
};

const MediaTexts &mediaTexts(Domain domain);

inline const QString waveFilter = "Sons (*.wav)|*.wav|";
inline const QString movFilter = "Séquences QuickTime (*.mov)|*.mov|";
inline const QString aviFilter = "Séquences AVI (*.avi)|*.avi|";
inline const QString mpegFilter = "Séquences MPEG (*.mpg)|*.mpg|";

} // namespace tarnel
