#include "tarnel/exchange/importcommands.h"

#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/core/exchange/importedfile.h"
#include "tarnel/core/exchange/memoimport.h"
#include "tarnel/core/exchange/rtfimport.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/media/player/movieduration.h"

namespace tarnel
{

namespace
{

constexpr int mostListedFiles = 20; // a longer message box would outgrow the screen
const QString importTopic = "ImportationDocument";

// False without an open base, which the user is told.
bool canImport(const Workspace &workspace, const QString &kind)
{
    const bool isOpen = workspace.session().IsBaseOpen();
    if (!isOpen)
        InfoMessage("Aucune Base n'est ouverte, importation d'un fichier " + kind + " impossible.");
    return isOpen;
}

void showImportedBranch(DocumentSession &document, RecordId root)
{
    const BusyScope busy("Initialisation de valeurs et affichage de l'arbre...");
    for (const Domain domain : { Domain::Image, Domain::Son, Domain::Film })
        emit document.elementsChanged(domain);
    if (succeeded(document.tree().refresh()) && succeeded(document.tree().verify())
        && document.currentNode() == noNode)
        document.ChangeNodeCourant(root);
}

void tellMissingFiles(const QStringList &paths)
{
    if (paths.isEmpty())
        return;
    QString text = "Ces fichiers liés sont introuvables, seules leurs références ont été importées :\n\n"
        + paths.mid(0, mostListedFiles).join('\n');
    if (paths.size() > mostListedFiles)
        text += QString("\n... (%1 fichiers en tout)").arg(paths.size());
    InfoMessage(text);
}

} // namespace

void ImporteFichierRTF(Workspace &workspace)
{
    if (!canImport(workspace, "RTF"))
        return;
    const HelpTopicScope help(importTopic);
    const QString path
        = sGetDialogOpenFile("Fichier.rtf", "Importation d'un fichier RTF", "Rich Text File (*.rtf)|*.rtf");
    if (path.isEmpty())
        return;
    Session &session = workspace.session();
    const Result<RecordId> document = whileWaiting(
        "Lecture du fichier <" + path + ">...", [&] { return ImportRtfDocument(session.base(), path); });
    if (!succeeded(document))
        return;
    session.countDocuments();
    workspace.OuvreFenetreDocument(*document);
}

void ImporteFichierMMO(EditionForm &window)
{
    DocumentSession &document = window.document();
    if (!document.SaveTextUnit())
        return;
    const HelpTopicScope help(importTopic);
    const QString path = sGetDialogOpenFile(
        "*.mmo", "Importer une base Zozi", "Fichiers Zozi (*.mmo)|*.mmo|" + textOrAllFilesFilter, ".mmo");
    if (path.isEmpty())
        return;
    const BusyScope busy("Importation d'un Zozi...");
    const MemoImportOrder order{ document.id(), path, iGetMovieDuration };
    const Result<ImportedMemo> memo
        = whileWaiting("Importation de l'ancien fichier Zozi <" + path + ">, veuillez patienter s.v.p...",
            [&base = document.base(), &order] { return ImporteAncienMemo(base, order); });
    if (!succeeded(memo))
        return;
    showImportedBranch(document, memo->root);
    tellMissingFiles(memo->missingFiles);
}

void ImporteFichierINI(Workspace &workspace)
{
    if (!canImport(workspace, "INI"))
        return;
    const QString path
        = sGetDialogOpenFile("Fichier.ini", "Importation d'un fichier INI", "Fichiers INI (*.ini)|*.ini");
    if (path.isEmpty())
        return;
    succeeded(whileWaiting("Importation du fichier INI <" + path + ">, veuillez patienter s.v.p...",
        [&] { return checkOpens(path, "fichier INI"); }));
}

} // namespace tarnel
