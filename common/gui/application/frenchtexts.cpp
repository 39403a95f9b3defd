#include "common/gui/application/frenchtexts.h"

#include <QHash>

QString FrenchTexts::translate(const char *, const char *source, const char *, int) const
{
    static const QHash<QByteArray, QString> texts{
        { "Double Sided Printing", "Impression recto verso" },
        { "Off", "Non" },
        { "Long side binding", "Reliure sur le grand côté" },
        { "Short side binding", "Reliure sur le petit côté" },
        { "Pages", "Pages" },
        { "Specify pages or ranges separated by commas. Ranges are specified by two numbers separated by "
          "a hyphen. E.g: 3,5-7,9 prints pages 3, 5, 6, 7 and 9.",
            "Numéros de pages séparés par des virgules, ou intervalles de deux numéros séparés par un "
            "tiret. Par exemple, 3,5-7,9 imprime les pages 3, 5, 6, 7 et 9." },
        { "Invalid Pages Definition", "Pages non valides" },
        { "%1 does not follow the correct syntax. Please use ',' to separate ranges and pages, '-' to "
          "define ranges and make sure ranges do not intersect with each other.",
            "%1 n'est pas une liste de pages. Séparez les pages par des virgules, les bornes d'un "
            "intervalle par un tiret, et évitez les intervalles qui se recoupent." },
        { "Duplex Settings Conflicts", "Conflit de réglages recto verso" },
        { "There are conflicts in duplex settings. Do you want to fix them?",
            "Les réglages recto verso sont en conflit. Voulez-vous les corriger ?" },
        { "Printer Properties", "Propriétés de l'imprimante" },
        { "Page Setup Conflicts", "Conflit de mise en page" },
        { "There are conflicts in page setup options. Do you want to fix them?",
            "Les options de mise en page sont en conflit. Voulez-vous les corriger ?" },
        { "Advanced Option Conflicts", "Conflit d'options avancées" },
        { "There are conflicts in some advanced options. Do you want to fix them?",
            "Des options avancées sont en conflit. Voulez-vous les corriger ?" },
        { "There are conflicts in some options. Please fix them.",
            "Des options sont en conflit. Corrigez-les." },
        { "Advanced", "Avancé" },
        { "Authentication Needed", "Identification nécessaire" },
        { "Authentication needed to use %1 on %2.", "Identifiez-vous pour utiliser %1 sur %2." },
        { "Authentication needed to use %1.", "Identifiez-vous pour utiliser %1." },
        { "Username:", "Nom d'utilisateur :" },
        { "Password:", "Mot de passe :" },
        { "Automatic", "Automatique" },
        { "Drive", "Lecteur" },
        { "File", "Fichier" },
        { "Folder", "Dossier" },
        { "Shortcut", "Raccourci" },
        { "Unknown", "Inconnu" },
        { "<b>The name \"%1\" cannot be used.</b><p>Try using another name, with fewer characters or no "
          "punctuation marks.",
            "<b>Le nom « %1 » ne peut être utilisé.</b><p>Essayez un autre nom, plus court ou sans signes "
            "de ponctuation." },
        { "Name", "Nom" },
        { "Value", "Valeur" },
        { "Centimeters (cm)", "Centimètres (cm)" },
    };
    return texts.value(source);
}
