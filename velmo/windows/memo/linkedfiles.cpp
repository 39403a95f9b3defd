#include "velmo/windows/memo/linkedfiles.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/devices/sound.h"
#include "velmo/windows/preference.h"

namespace velmo
{

namespace
{

QString findLinked(const QString &path, const Session &session)
{
    if (trimBlanks(path).isEmpty())
        return {};
    const QString found = findStoredFile(path, session.memo() ? session.memo()->path() : QString());
    if (found.isEmpty())
        InfoMessage("Le fichier <" + path + "> est inexistant");
    return found;
}

// `question` asks for the program when there is none.
void openWith(QString Options::*setting, const QString &file, const QString &question, Session &session,
    QWidget *parent)
{
    if (file.isEmpty())
        return;
    const QString program = session.options().*setting;
    if (!hasProgramFor(program, file)) {
        InfoMessage(question);
        Preference preference(session, parent);
        preference.showMemoPage();
        preference.exec();
        return;
    }
    if (!program.isEmpty())
        MainMsg("Lancement du programme : " + program);
    if (const Outcome outcome = openDocumentWith(program, file); !outcome)
        ErrorReport("Lancement document : " + file, outcome.reason());
}

} // namespace

void VoirImage(const QString &path, Session &session, QWidget *parent)
{
    openWith(&Options::imageViewer, findLinked(path, session),
        "Vous devez indiquer le programme de visualisation d'une image", session, parent);
}

void EcouterSon(const QString &path, Session &session, QWidget *parent)
{
    const QString file = findLinked(path, session);
    if (!file.isEmpty() && bCompareExtension(file, ".wav"))
        EcouteSon(file);
    else
        openWith(&Options::soundPlayer, file, "Vous devez indiquer le programme d'écoute des sons", session,
            parent);
}

void JouerClip(const QString &path, Session &session, QWidget *parent)
{
    openWith(&Options::videoPlayer, findLinked(path, session),
        "Vous devez indiquer le programme de visualisation d'une vidéo numérique", session, parent);
}

} // namespace velmo
