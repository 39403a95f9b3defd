#include "velmo/windows/memo/linkedfiles.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/devices/sound.h"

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

void openWith(const QString &program, const QString &file)
{
    if (file.isEmpty())
        return;
    if (!program.isEmpty())
        MainMsg("Lancement du programme : " + program);
    if (const Outcome outcome = openDocumentWith(program, file); !outcome)
        ErrorReport("Lancement document : " + file, outcome.reason());
}

} // namespace

void VoirImage(const QString &path, const Session &session)
{
    openWith(session.options().imageViewer, findLinked(path, session));
}

void EcouterSon(const QString &path, const Session &session)
{
    const QString file = findLinked(path, session);
    if (!file.isEmpty() && bCompareExtension(file, ".wav"))
        EcouteSon(file);
    else
        openWith(session.options().soundPlayer, file);
}

void JouerClip(const QString &path, const Session &session)
{
    openWith(session.options().videoPlayer, findLinked(path, session));
}

} // namespace velmo
