#include "velmo/exchange/importerglossaire.h"

#include "common/documents/exchange/exchangefile.h"
#include "common/documents/glossary/glossaireimport.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "ui_importerglossaire.h"

namespace velmo
{

namespace
{

const QString glossaireImportTopic = "Importation Glossaire";

class ImporterGlossaire : public QDialog
{
public:
    ImporterGlossaire();

    // Reads what the user has chosen, once the dialog is accepted.
    Outcome read(GlossaireDocument &glossaire) const;
    const QString &path() const { return m_path; }

private:
    void chooseFile();
    bool hasColons() const { return m_ui.OptionDeuxPoints->isChecked(); }

    Ui::ImporterGlossaire m_ui;
    QString m_path;
};

ImporterGlossaire::ImporterGlossaire()
    : QDialog(dialogParent())
{
    m_ui.setupUi(this);
    setHelpTopic(this, glossaireImportTopic, "ImportExportMemo");
    const auto showSujet = [this](bool shown) {
        m_ui.LabelSujet->setVisible(shown);
        m_ui.TextSujet->setVisible(shown);
        if (shown)
            m_ui.TextSujet->setFocus();
    };
    showSujet(false);
    connect(m_ui.OptionDeuxPoints, &QAbstractButton::toggled, this, showSujet);
    connect(m_ui.Importer, &QAbstractButton::clicked, this, &ImporterGlossaire::chooseFile);
    connect(m_ui.Fermer, &QAbstractButton::clicked, this, &QDialog::reject);
    connect(m_ui.CommAide, &QAbstractButton::clicked, this, [] { AfficheAide(glossaireImportTopic); });
}

void ImporterGlossaire::chooseFile()
{
    const QString refusal = hasColons() ? colonImportRefusal(m_ui.TextSujet->text()) : QString();
    if (!refusal.isEmpty()) {
        ErrorReport(refusal);
        m_ui.TextSujet->setFocus();
        return;
    }
    m_path = sGetDialogOpenFile(
        "Fichier.txt", "Importer un fichier texte Glossaire", textOrAllFilesFilter, ".txt");
    if (!m_path.isEmpty())
        accept();
}

Outcome ImporterGlossaire::read(GlossaireDocument &glossaire) const
{
    const QString busyText = hasColons() ? "Importation d'un Glossaire à partir d'un fichier texte..."
                                         : "Importation d'un Glossaire à partir d'un fichier TXT...";
    return whileWaiting(busyText, [&, byColons = hasColons(), sujet = m_ui.TextSujet->text()] {
        auto imported
            = byColons ? ImporteGlossaireDeuxPoints(sujet, m_path) : ImporteGlossaireLignesBlanches(m_path);
        if (!imported)
            return Outcome::failed(imported.reason());
        glossaire.replaceAll(std::move(imported->termes));
        for (const QString &sujet : imported->sujets)
            glossaire.addSujet(sujet);
        return Outcome::done();
    });
}

} // namespace

void showGlossaireImport(Session &session)
{
    ImporterGlossaire dialog;
    if (dialog.exec() != QDialog::Accepted)
        return;
    auto glossaire = std::make_unique<GlossaireDocument>();
    if (const Outcome read = dialog.read(*glossaire); !read)
        return ErrorReport(read.reason());
    session.adopt(Kind::Glossaire, std::move(glossaire), importedPath(dialog.path(), ".GLO"));
}

} // namespace velmo
