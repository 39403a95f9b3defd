#include "velmo/core/kind.h"

namespace velmo
{

const KindTexts &textsOf(Kind kind)
{
    static const KindTexts texts[] = {
        {
            .extension = ".MMO",
            .filter = "Fichiers mémo (*.MMO)|*.MMO",
            .newName = "NOUVEAU.MMO",
            .newTitle = "Nom de la nouvelle base Zozi.",
            .openTitle = "Ouverture d'une base Zozi",
            .saveTitle = "Nom de la base Zozi",
            .optionSection = "MemoOption",
            .titleKey = "titre_memo",
            .recentSection = "MemoFile",
            .helpTopic = "Zozi",
            .opening = "Ouverture de la base Zozi <%1>, veuillez patienter s.v.p...",
            .saving = "Sauvegarde de la base Zozi, patientez s.v.p...",
            .closing = "Fermeture de l'arbre Zozi...",
            .cannotOpen = "Ouverture du fichier Zozi impossible, fichier <%1> inexistant ou acces interdit.",
            .cannotRead = "Chargement de la base Zozi impossible, une erreur c'est produite",
            .cannotSave = "Problème lors de la sauvegarde de l'arbre",
            .nothingToSave = "Sauvegarde impossible, l'arbre est vide.",
            .saveQuestion = "Souhaitez-vous sauvegarder l'arbre Zozi ?",
        },
        {
            .extension = ".BIB",
            .filter = "Fichiers bibliographie (*.BIB)|*.BIB",
            .newName = "NOUVEAU.BIB",
            .newTitle = "Nom de la nouvelle base Bibliographie.",
            .openTitle = "Ouverture d'une base Bibliographie",
            .saveTitle = "Nom de la base Bibliographie",
            .optionSection = "BiblioOption",
            .titleKey = "titre_biblio",
            .recentSection = "BiblioFile",
            .helpTopic = "Bibliographie",
            .opening = "Ouverture et chargement d'une base Bibliographie, veuillez patienter s.v.p...",
            .saving = "Sauvegarde de la base Bibliographie, patientez s.v.p...",
            .closing = "Fermeture de la Bibliographie...",
            .cannotOpen = "Ouverture du fichier Bibliographie impossible, fichier <%1> inexistant ou acces "
                          "interdit.",
            .cannotRead
            = "Ouverture et chargement de la base Bibliographie impossible, une erreur est survenue.",
            .cannotSave = "Problème lors de la sauvegarde de la base Bibliographie, sauvegarde impossible.",
            .nothingToSave = "Sauvegarde impossible, la liste des références est vide.",
            .saveQuestion = "Souhaitez-vous sauvegarder les références bibliographiques ?",
        },
        {
            .extension = ".GLO",
            .filter = "Fichiers glossaire (*.GLO)|*.GLO",
            .newName = "NOUVEAU.GLO",
            .newTitle = "Nom de la nouvelle base Glossaire.",
            .openTitle = "Ouverture d'une base Glossaire ",
            .saveTitle = "Nom de la base Glossaire",
            .optionSection = "GlossOption",
            .titleKey = "titre_gloss",
            .recentSection = "GlossFile",
            .helpTopic = "Glossaire",
            .opening = "Ouverture et chargement du Glossaire <%1>, veuillez patienter s.v.p...",
            .saving = "Sauvegarde de la base Glossaire en cours, patientez s.v.p...",
            .closing = "Fermeture du Glossaire...",
            .cannotOpen = "Ouverture du Glossaire impossible, fichier <%1> inexistant ou acces interdit.",
            .cannotRead = "Chargement du Glossaire <%1> impossible, erreur de lecture.",
            .cannotSave = "Problème lors de la sauvegarde de la base Glossaire, sauvegarde impossible.",
            .nothingToSave = "Sauvegarde impossible, le Glossaire est vide.",
            .saveQuestion = "Souhaitez-vous sauvegarder le Glossaire ?",
        },
    };
    return texts[indexOf(kind)];
}

std::optional<Kind> kindOfFile(const QString &path)
{
    for (const Kind kind : allKinds)
        if (path.endsWith(textsOf(kind).extension, Qt::CaseInsensitive))
            return kind;
    return {};
}

} // namespace velmo
