#include "velmo/exchange/importermemo.h"

#include "common/core/host.h"
#include "common/documents/exchange/exchangefile.h"
#include "common/documents/memo/memoimport.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "ui_importermemo.h"
#include "velmo/core/session.h"

#include <QDialog>

namespace velmo
{

namespace
{

const QString memoImportTopic = "Importation Zozi";

struct Source {
    QString proposed, title, filter, suffix; // of the file chooser
    QString busyText;
    Result<MemoContent> (*read)(const QString &path);
};
const Source textSource{ "Fichier.txt", "Importer un fichier texte Zozi", "Fichiers TXT (*.txt)|*.txt",
    ".txt", "Importation d'un fichier texte en cours...", importMemoTXT };
const Source rtfSource{ "Fichier.rtf", "Importer un fichier RTF", "Rich Text File (*.rtf)|*.rtf", ".rtf",
    "Lecture du fichier RTF...", importMemoRTF };

class ImporterMemo : public QDialog
{
public:
    explicit ImporterMemo(Session &session);

private:
    void import(const Source &source);

    Session &m_session;
    Ui::ImporterMemo m_ui;
};

ImporterMemo::ImporterMemo(Session &session)
    : QDialog(dialogParent())
    , m_session(session)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image2, "memo");
    m_ui.OptionRTF->setFocus();
    setHelpTopic(this, memoImportTopic, "ImportExportMemo");
    connect(m_ui.Importer, &QAbstractButton::clicked, this,
        [this] { import(m_ui.OptionTXT->isChecked() ? textSource : rtfSource); });
    connect(m_ui.CommAide, &QAbstractButton::clicked, this, [] { AfficheAide(memoImportTopic); });
}

void ImporterMemo::import(const Source &source)
{
    const QString path = sGetDialogOpenFile(
        source.proposed, source.title, source.filter + '|' + allFilesFilter, source.suffix);
    if (path.isEmpty())
        return;
    const BusyScope busy(source.busyText);
    auto memo = std::make_unique<MemoDocument>();
    const Outcome read = whileWaiting({}, [&] {
        auto content = source.read(path);
        if (!content)
            return Outcome::failed(content.reason());
        memo->replaceAll(std::move(*content));
        return Outcome::done();
    });
    if (!read)
        return ErrorReport(read.reason());
    accept();
    m_session.adopt(Kind::Memo, std::move(memo), importedPath(path, ".MMO"));
}

} // namespace

void showMemoImport(Session &session)
{
    ImporterMemo(session).exec();
}

} // namespace velmo
