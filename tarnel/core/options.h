#pragma once

#include "common/core/textstyle.h"

#include <QStringList>

class IniFile;

namespace tarnel
{

// A reference is a part of a paragraph, so its style has no alignment to choose: it is always stored as
// justified.
inline TextStyle defaultReferenceStyle()
{
    return { .alignement = Alignement::Justifie };
}

// The user's preferences. Each member is followed by its key in the settings file.
struct Options {
    bool restorePlace = false; // position
    bool openLastBase = false; // base_ouverte
    bool restoreDomain = true; // barre1
    bool foundTextInViewer = true; // index
    bool internalPlayer = true; // play_clip
    QString basesFolder; // defaut1
    QString referenceBase; // defaut
    QStringList mediaFolders; // the section Liste
    bool styleReferences = false; // style_ref
    bool styleBrackets = true; // style_crochet
    TextStyle referenceStyle = defaultReferenceStyle(); // the section Style

    bool operator==(const Options &) const = default;
};

// What is missing or makes no sense reads as the default.
Options LoadOptions(const IniFile &settings);
// Puts what differs from `before`, so that another running program's changes stay; everything into a
// file that does not exist yet.
void SaveOptions(IniFile &settings, const Options &options, const Options &before);

// Tarnel.mdl beside the settings. It is made from the schema when it is first needed.
QString defaultReferenceBase(const IniFile &settings);

// As the settings file has it now. Never shown, and never written back.
QString basePassword(const IniFile &settings);

} // namespace tarnel
