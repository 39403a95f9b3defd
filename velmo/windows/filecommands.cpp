#include "velmo/windows/filecommands.h"

#include "common/core/host.h"
#include "common/gui/dialogs/dialogs.h"
#include "velmo/exchange/biblioexchange.h"
#include "velmo/exchange/importerglossaire.h"
#include "velmo/exchange/importermemo.h"
#include "velmo/windows/optioninsertion.h"

namespace velmo
{

namespace
{

QString chooserFilter(const QString &kind)
{
    return kind + '|' + textOrAllFilesFilter;
}

QString askFileToOpen(const Session &session, Kind kind)
{
    const KindTexts &texts = textsOf(kind);
    const QString last = session.lastPath(kind);
    return sGetDialogOpenFile(
        last.isEmpty() ? texts.newName : last, texts.openTitle, chooserFilter(texts.filter), texts.extension);
}

// Asks again as long as the user names the file of another open document.
QString askFreeFile(const Session &session, Kind kind, const std::function<QString()> &ask)
{
    for (;;)
        if (const QString path = ask(); path.isEmpty() || session.mayUseFile(kind, path))
            return path;
}

} // namespace

void NouvelleBase(Session &session)
{
    const Kind kind = session.activeKind();
    const KindTexts &texts = textsOf(kind);
    const QString path = askFreeFile(session, kind, [&] {
        return sGetDialogNewFile(texts.newName, texts.newTitle, chooserFilter(texts.filter), texts.extension);
    });
    if (!path.isEmpty())
        session.create(kind, path);
}

void OuvreBase(Session &session)
{
    const Kind kind = session.activeKind();
    if (const QString path = askFileToOpen(session, kind); !path.isEmpty())
        session.open(kind, path);
}

QString chooseFileToSave(const Session &session, Kind kind)
{
    const KindTexts &texts = textsOf(kind);
    const QString filter = kind == Kind::Glossaire ? "Fichiers Glossaire (*.glo)|*.glo" : texts.filter;
    return askFreeFile(session, kind, [&] {
        return sGetDialogSaveFile(
            session.document(kind)->path(), texts.saveTitle, chooserFilter(filter), texts.extension);
    });
}

void SauvegardeBaseSous(Session &session)
{
    const Kind kind = session.activeKind();
    // A memo's root alone can be written: it is the start of a memo.
    if (kind != Kind::Memo && session.document(kind)->isEmpty()) {
        InfoMessage(kind == Kind::Biblio ? "Sauvegarde impossible, la liste des références est vide"
                                         : "Sauvegarde impossible, le Glossaire est vide");
        return;
    }
    if (const QString path = chooseFileToSave(session, kind); !path.isEmpty())
        session.saveAs(kind, path);
}

void ImporteBase(Session &session)
{
    switch (session.activeKind()) {
    case Kind::Memo:
        return showMemoImport(session);
    case Kind::Biblio:
        return showBiblioImport(session);
    case Kind::Glossaire:
        return showGlossaireImport(session);
    }
}

void insertFile(Session &session, Kind kind)
{
    const auto how = askInsertion(kind);
    if (!how)
        return;
    if (const QString path = askFileToOpen(session, kind); !path.isEmpty())
        session.insert(kind, path, *how);
}

} // namespace velmo
