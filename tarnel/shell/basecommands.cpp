#include "tarnel/shell/basecommands.h"

#include "common/core/desktop/volumes.h"
#include "common/core/files.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/core/basecopy.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/newbase.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/shell/dialogs/preferencesform.h"
#include "tarnel/shell/documentcommands.h"

#include <QDir>
#include <algorithm>

namespace tarnel
{

namespace
{

const QString descriptionFilter = "Fichier Tarnel (*.tvq)|*.tvq";
const QString descriptionSuffix = ".tvq";
const QString copying = "Copie de la base...";

bool mayReplace(const QString &path)
{
    return !FileExists(path)
        || confirmed("Le fichier de destination existe déjà : " + path + "\nSouhaitez-vous le remplacer ?",
            Answer::No);
}

// What a new database of this name would destroy: the one that is there, and its backup, which the new one's
// own would replace. A backup that holds the same as its database is no loss of its own.
QStringList destroyedBy(const QString &newDatabase)
{
    QStringList destroyed{ newDatabase, backupName(newDatabase, true) };
    destroyed.removeIf([](const QString &path) { return !FileExists(path); });
    if (destroyed.size() == 2
        && whileWaiting("Contrôle de la sauvegarde...", [&] { return hasExactBackup(newDatabase); }))
        destroyed.removeLast();
    return destroyed;
}

bool mayReplaceDatabase(const QString &path)
{
    return std::ranges::all_of(destroyedBy(path), mayReplace);
}

// Empty when the user does not know where it is either.
QString locateDatabase(const Description &description, const QString &path)
{
    if (const QString found = findDatabase(description, path); !found.isEmpty())
        return found;
    if (!confirmed("Impossible d'accèder aux données de la base <" + description.name
            + "> Souhaitez-vous désignez son nouvel emplacement ?"))
        return {};
    return sGetDialogOpenFile(QFileInfo(path).dir().filePath(description.name),
        "Sélectionnez le fichier de données la base manquante", "Base de données (*.bdd)|*.bdd", ".bdd");
}

std::optional<Description> readOrReport(const QString &path)
{
    const Result<Description> description
        = whileWaiting("Ouverture et lecture des informations de description de la base...",
            [&] { return readDescription(path); });
    if (description)
        return *description;
    ErrorReport("Erreur pendant l'ouverture de la base Tarnel : \n" + path, description.reason());
    return {};
}

bool openOrReport(Session &session, const QString &description, const QString &database)
{
    const HelpTopicScope help("Mot de passe"); // a base is mostly refused for that
    return succeeded(session.openBase(description, database));
}

void openBase(Workspace &workspace, const QString &description, const QString &database)
{
    if (openOrReport(workspace.session(), description, database))
        openFirstDocument(workspace);
}

void OpenBaseDescription(Workspace &workspace, const QString &path)
{
    if (const auto description = readOrReport(path))
        if (const QString database = locateDatabase(*description, path); !database.isEmpty())
            openBase(workspace, path, database);
}

// Every question has been asked.
void closeBase(Workspace &workspace)
{
    const BusyScope busy("Sauvegarde configuration...");
    workspace.session().rememberPlace(workspace.lastPlace());
    succeeded(workspace.session().closeBase());
}

// The database of a new base in a folder that may hold one already. Empty when the user cancels.
QString chooseNewDatabase(const QString &description)
{
    const QFileInfo database(databaseBeside(description));
    const QStringList destroyed = destroyedBy(database.filePath());
    if (destroyed.isEmpty())
        return mayReplace(description) ? database.filePath() : QString();
    Answer answer = Answer::Yes;
    for (const QString &path : destroyed)
        if (answer == Answer::Yes)
            answer = AskQuestion("Une base du même nom <" + QFileInfo(path).fileName()
                    + "> existe déjà dans le répertoire désigné.\nSouhaitez-vous la supprimer ?",
                Answer::No);
    if (answer != Answer::No)
        return answer == Answer::Yes ? database.filePath() : QString();

    const QString second = secondDatabaseBeside(description);
    const auto keepOld = [&] {
        return !database.exists() || bCopyFile(database.filePath(), database.filePath() + ".old", false);
    };
    return mayReplaceDatabase(second) && whileWaiting(copying, keepOld) ? second : QString();
}

// A file of another kind that the user has agreed to replace keeps none of its lines.
Outcome describeNewBase(const QString &description, const QString &database)
{
    Outcome outcome = readDescription(description) ? Outcome::done() : writeFile(description, "[Base]\r\n");
    if (outcome)
        outcome = writeDescription(description, database);
    return outcome ? outcome : Outcome::failed(description + "\n" + outcome.reason());
}

Outcome createFiles(Session &session, const QString &description, const QString &database)
{
    const QString reference = session.options().referenceBase;
    const QString password = basePassword(session.settings());
    const auto create = sameFile(reference, defaultReferenceBase(session.settings())) ? createBaseFromDefault
                                                                                      : createBaseFrom;
    return whileWaiting("Création de la base...", [&] {
        Outcome outcome = checkNotInUse(database);
        if (outcome && QFileInfo(database).isSymLink()) // else the base that it leads to would be replaced
            QFile::remove(database);
        if (outcome)
            outcome = create(reference, database, password);
        return outcome ? describeNewBase(description, database) : outcome;
    });
}

bool hasReferenceBase(const Session &session)
{
    const QString &reference = session.options().referenceBase;
    return FileExists(reference) || sameFile(reference, defaultReferenceBase(session.settings()));
}

// Empty when the user cancels or the name is refused.
QString chooseCopy(const Session &session)
{
    const BusyScope busy("Sélection d'un fichier...");
    const QString chosen
        = sGetDialogNewFile(QFileInfo(session.descriptionPath()).dir().filePath("Fichier.tvq"),
            "Selection d'un fichier d'enregistrement Tarnel", descriptionFilter, descriptionSuffix);
    if (chosen.isEmpty())
        return {};
    const bool suffixed = chosen.endsWith(descriptionSuffix, Qt::CaseInsensitive);
    const QString target = suffixed ? chosen : chosen + descriptionSuffix;
    if (session.isOwnFile(chosen) || session.isOwnFile(target) || session.isOwnFile(databaseBeside(target))) {
        ErrorReport("Copie du fichier impossible : " + target, "Ce nom est celui de la base ouverte");
        return {};
    }
    return (suffixed || mayReplace(target)) && mayReplaceDatabase(databaseBeside(target)) ? target
                                                                                          : QString();
}

} // namespace

void CreeNouvelleBase(Workspace &workspace)
{
    Session &session = workspace.session();
    if (!hasReferenceBase(session)) {
        InfoMessage("Impossible d'accéder à la base de référence, veuillez indiquer le fichier contenant la "
                    "base de référence.");
        AffichePreferences(session);
        return;
    }
    const QString chosen = sGetDialogDirectory(
        "Sélectionner ou saisisser le répertoire de la nouvelle base Tarnel", session.options().basesFolder);
    if (chosen.isEmpty())
        return;
    const QDir folder(QDir::cleanPath(chosen));
    const Outcome made = folder.isRoot() ? Outcome::failed("Une base porte le nom de son répertoire")
                                         : createFolder(folder.path());
    if (!made)
        return ErrorReport(
            "Création de la nouvelle base Velmo impossible", folder.path() + "\n" + made.reason());

    const QString description = folder.absoluteFilePath(folder.dirName() + descriptionSuffix);
    const QString database = chooseNewDatabase(description);
    if (database.isEmpty())
        return;
    if (const Outcome created = createFiles(session, description, database); !created)
        return ErrorReport("Création nouvelle base annulée", created.reason());
    if (succeeded(session.openBase(description, database)))
        NouveauDocument(workspace);
}

void SelectionneBase(Workspace &workspace)
{
    const QDir folder(workspace.session().options().basesFolder);
    const QString path = [&] {
        const BusyScope busy("Sélection d'une base Tarnel...");
        return sGetDialogOpenFile(folder.filePath("*.tvq"), "Ouvrir une base Tarnel", descriptionFilter);
    }();
    if (!path.isEmpty())
        OpenBaseDescription(workspace, path);
}

void OuvreAncienFichier(Workspace &workspace, const QString &description)
{
    Session &session = workspace.session();
    if (!FileExists(description)) {
        session.forgetRecentBase(description);
        return InfoMessage("Le fichier <" + description + "> est inexistant");
    }
    if (session.IsBaseOpen()
        && !(readOrReport(description) && confirmed("Une base est déjà ouverte souhaitez-vous la fermer ?")
            && FermeBaseCourante(workspace)))
        return;
    OpenBaseDescription(workspace, description);
}

// The original stays open until its copy is complete. The copy takes the changed units that the original
// could not: one on a full disk, for example, or one that was moved or removed.
void EnregistreBaseSous(Workspace &workspace)
{
    Session &session = workspace.session();
    if (!session.base().hasMoved())
        workspace.saveTextUnits();
    const QString target = chooseCopy(session);
    if (target.isEmpty())
        return;
    session.rememberPlace(workspace.lastPlace());
    const Outcome copied
        = whileWaiting(copying, [&base = session.base(), source = session.descriptionPath(), target] {
              return copyBase(base, source, target);
          });
    if (!copied)
        return ErrorReport(
            "Copie du fichier impossible : " + session.descriptionPath() + " > " + target, copied.reason());
    if (succeeded(session.moveTo(target)))
        workspace.saveTextUnits();
}

bool FermeBaseCourante(Workspace &workspace)
{
    if (!workspace.session().IsBaseOpen())
        return true;
    if (!workspace.mayCloseAll())
        return false;
    closeBase(workspace);
    return true;
}

void openBaseAtStart(Workspace &workspace, const QString &commandLine)
{
    const Options &options = workspace.session().options();
    const QString last = options.openLastBase ? workspace.session().recentBases().value(0) : QString();
    const QString path = commandLine.isEmpty() ? last : commandLine;
    if (path.isEmpty())
        return;
    OuvreAncienFichier(workspace, path);
    if (!workspace.activeWindow() || !options.restoreDomain)
        return;
    if (const auto description = readDescription(path); description && description->lastDomain)
        workspace.activeWindow()->showDomain(*description->lastDomain);
}

} // namespace tarnel
