#include "tarnel/media/mediatexts.h"

#include "common/gui/dialogs/dialogs.h"

namespace tarnel
{

const MediaTexts &mediaTexts(Domain domain)
{
    static const MediaTexts texts[] = {
        {
            .kind = "Image",
            .ofKind = "de l'Image",
            .askDelete = "Confirmez-vous la suppression de l'Image",
            .deleting = "Suppression de l'Image",
            .askModify = "Confirmez-vous la modification de l'Image",
            .modifying = "Modification de l'Image",
            .filter = "Windows Bitmap (*.bmp)|*.bmp|Windows Meta File (*.wmf)|*.wmf|Icon File (*.ico)|*.ico|"
                      "Compuserve GIF (*.gif)|*.gif|"
                + allFilesFilter,
            .openButton = "VoirImage",
            .openIcon = ":/icons/image.svg",
            .openHelp = "Permet de visualiser le fichier physique de la référence Image.",
        },
        {
            .kind = "Son",
            .ofKind = "du Son",
            .askDelete = "Confirmez-vous la suppression du Son",
            .deleting = "Suppression du Son",
            .askModify = "Confirmez-vous la modification de le Son",
            .modifying = "Modification du Son",
            .filter = waveFilter + "Midi File (*.mid)|*.mid|MP3 File (*.mp3)|*.mp3|" + allFilesFilter,
            .openButton = "EcouterSon",
            .openIcon = ":/icons/sound.svg",
            .openHelp = "Permet d'écouter le fichier physique de la référence Son",
        },
        {
            .kind = "Film",
            .ofKind = "du Film",
            .askDelete = "Confirmez-vous la suppression de la référence sur le Film",
            .deleting = "Suppression du Film",
            .askModify = "Confirmez-vous la modification de la référence sur le Film",
            .modifying = "Modification du Film",
            .filter = movFilter + aviFilter + mpegFilter + allFilesFilter,
            .openButton = "JouerClip",
            .openIcon = ":/icons/film.svg",
            .openHelp = "Permet de lancer la visualisation du fichier physique de la référence Film",
        },
        {
            .kind = "Fichier",
            .ofKind = "du Fichier",
            .askDelete = "Confirmez-vous la suppression de la référence sur le Fichier",
            .deleting = "Suppression de la référence Fichier",
            .askModify = "Confirmez-vous la modification de la référence Fichier",
            .modifying = "Modification de la référence Fichier",
            .filter = "Exécutables (*.exe)|*.exe|Librairies Windows (*.dll)|*.dll|Fichiers TXT (*.txt)|*.txt|"
                + allFilesFilter,
            .openButton = "ExeFichier",
            .openIcon = ":/icons/file-run.svg",
            .openHelp = "Permet d'ouvrir ou d'exécuter la référence Fichier",
        },
    };
    return texts[int(domain) - int(Domain::Image)];
}

} // namespace tarnel
