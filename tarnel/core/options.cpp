#include "tarnel/core/options.h"

#include "common/core/settings.h"

#include <QDir>
#include <QStandardPaths>

namespace tarnel
{

namespace
{

const QString optionsSection = "Options";
const QString listSection = "Liste";
const QString styleSection = "Style";
constexpr int mostFolders = 1000; // a damaged count must not hold up the start

constexpr std::pair<const char *, bool Options::*> switches[] = {
    { "position", &Options::restorePlace },
    { "base_ouverte", &Options::openLastBase },
    { "barre1", &Options::restoreDomain },
    { "index", &Options::foundTextInViewer },
    { "play_clip", &Options::internalPlayer },
    { "style_ref", &Options::styleReferences },
    { "style_crochet", &Options::styleBrackets },
};
constexpr std::pair<const char *, QString Options::*> paths[] = {
    { "defaut1", &Options::basesFolder },
    { "defaut", &Options::referenceBase },
};
constexpr std::pair<const char *, bool TextStyle::*> styleAttributes[] = {
    { "gras", &TextStyle::gras },
    { "italique", &TextStyle::italique },
    { "souligne", &TextStyle::souligne },
    { "barre", &TextStyle::barre },
};

QString documentsFolder()
{
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QDir(folder).exists() ? folder : QDir::homePath();
}

QString folderKey(qsizetype index)
{
    return "fichier" + QString::number(index + 1);
}

QStringList readMediaFolders(const IniFile &settings)
{
    QStringList folders;
    const int count = std::min(settings.iGetIniInt(listSection, "nb_fichier", 0), mostFolders);
    for (int i = 0; i < count; ++i) {
        const QString folder = settings.sGetIniString(listSection, folderKey(i));
        if (!folder.isEmpty() && !folders.contains(folder))
            folders << folder;
    }
    return folders;
}

void putMediaFolders(IniFile &settings, const QStringList &folders)
{
    settings.PutIniInt(listSection, "nb_fichier", int(folders.size()));
    for (qsizetype i = 0; i < folders.size(); ++i)
        settings.PutIniString(listSection, folderKey(i), folders[i]);
}

TextStyle readReferenceStyle(const IniFile &settings)
{
    TextStyle style = defaultReferenceStyle();
    const QString police = settings.sGetIniString(styleSection, "fonte");
    if (police.isEmpty())
        return style;
    style.police = police;
    for (const auto &[key, member] : styleAttributes)
        style.*member = settings.bGetIniBoolean(styleSection, key, style.*member);
    style.taille = fontSizeOf(settings.sGetIniString(styleSection, "taille")).value_or(style.taille);
    style.couleur = colourOfNumber(settings.sGetIniString(styleSection, "couleur"));
    return style;
}

void EnregistreStyleRef(IniFile &settings, const TextStyle &style)
{
    for (const auto &[key, member] : styleAttributes)
        settings.PutIniBoolean(styleSection, key, style.*member);
    settings.PutIniString(styleSection, "fonte", style.police);
    settings.PutIniString(styleSection, "taille", QString::number(style.taille));
    settings.PutIniString(styleSection, "couleur", colourNumber(style.couleur));
    settings.PutIniString(styleSection, "alignement", alignementWord(Alignement::Justifie));
}

} // namespace

Options LoadOptions(const IniFile &settings)
{
    Options options{ .basesFolder = documentsFolder(), .referenceBase = defaultReferenceBase(settings) };
    for (const auto &[key, member] : switches)
        options.*member = settings.bGetIniBoolean(optionsSection, key, options.*member);
    for (const auto &[key, member] : paths)
        options.*member = settings.sGetIniString(optionsSection, key, options.*member);
    options.mediaFolders = readMediaFolders(settings);
    options.referenceStyle = readReferenceStyle(settings);
    return options;
}

void SaveOptions(IniFile &settings, const Options &options, const Options &before)
{
    const auto changed
        = [&, all = !settings.exists()](auto member) { return all || options.*member != before.*member; };
    for (const auto &[key, member] : switches)
        if (changed(member))
            settings.PutIniBoolean(optionsSection, key, options.*member);
    for (const auto &[key, member] : paths)
        if (changed(member))
            settings.PutIniString(optionsSection, key, options.*member);
    if (changed(&Options::mediaFolders))
        putMediaFolders(settings, options.mediaFolders);
    if (changed(&Options::referenceStyle))
        EnregistreStyleRef(settings, options.referenceStyle);
}

QString defaultReferenceBase(const IniFile &settings)
{
    return QFileInfo(settings.path()).dir().absoluteFilePath("Tarnel.mdl");
}

QString basePassword(const IniFile &settings)
{
    return IniFile(settings.path()).sGetIniString(optionsSection, "mot_de_passe", "4kvw%!#tjqz8");
}

} // namespace tarnel
