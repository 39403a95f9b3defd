#include "velmo/exchange/importerbiblio.h"

#include "common/core/host.h"
#include "common/documents/biblio/referenceexport.h"
#include "common/documents/biblio/referenceimport.h"
#include "common/gui/dialogs.h"
#include "common/gui/guihost.h"
#include "common/gui/helpwindow.h"
#include "ui_importerbiblio.h"
#include "velmo/exchange/exportcontext.h"

#include <QDialog>

namespace velmo
{

namespace
{

const QString helpTopic = "Importation Bibliographie";

class ImporterBiblio : public QDialog
{
public:
    enum class Mode { Import, Export };

    ImporterBiblio(Session &session, Mode mode);

private:
    SeparatedFields fields() const;
    bool refuses(const QString &refusal, QWidget *field);
    void import();
    void exportTheme();

    Session &m_session;
    Ui::ImporterBiblio m_ui;
};

ImporterBiblio::ImporterBiblio(Session &session, Mode mode)
    : QDialog(dialogParent())
    , m_session(session)
{
    m_ui.setupUi(this);
    setHelpTopic(this, helpTopic);
    connect(m_ui.CommAide, &QPushButton::clicked, this, [] { AfficheAide(helpTopic); });
    if (mode == Mode::Export) {
        setWindowTitle("Exporter des références bibliographiques");
        m_ui.ZoneImport->setTitle(" Liste des items à exporter ");
        m_ui.ListeTheme->addItems(session.biblio()->themes());
        m_ui.ListeTheme->show();
        m_ui.TextTheme->hide();
        m_ui.Importer->setText("Exporter");
        connect(m_ui.Importer, &QPushButton::clicked, this, [this] { exportTheme(); });
    } else {
        connect(m_ui.Importer, &QPushButton::clicked, this, [this] { import(); });
    }
    m_ui.LabelTheme->setBuddy(
        mode == Mode::Export ? static_cast<QWidget *>(m_ui.ListeTheme) : m_ui.TextTheme);
    m_ui.LabelTheme->buddy()->setFocus();
}

SeparatedFields ImporterBiblio::fields() const
{
    const std::pair<const QCheckBox *, QString ReferenceBiblio::*> offered[] = {
        { m_ui.CheckAuteur, &ReferenceBiblio::auteurs },
        { m_ui.CheckNorme, &ReferenceBiblio::norme },
        { m_ui.CheckTitre, &ReferenceBiblio::titre },
        { m_ui.CheckRevue, &ReferenceBiblio::revue },
        { m_ui.CheckColl, &ReferenceBiblio::edition },
        { m_ui.CheckPays, &ReferenceBiblio::pays },
        { m_ui.CheckVolume, &ReferenceBiblio::volume },
        { m_ui.CheckMoisJour, &ReferenceBiblio::date },
        { m_ui.CheckPage, &ReferenceBiblio::pages },
        { m_ui.CheckAnnee, &ReferenceBiblio::annee },
        { m_ui.CheckISBN, &ReferenceBiblio::isbn },
        { m_ui.CheckDescription, &ReferenceBiblio::description },
    };
    SeparatedFields fields;
    for (const auto &[box, champ] : offered)
        if (box->isChecked())
            fields.push_back(champ);
    return fields;
}

bool ImporterBiblio::refuses(const QString &refusal, QWidget *field)
{
    if (refusal.isEmpty())
        return false;
    InfoMessage(refusal);
    field->setFocus();
    return true;
}

void ImporterBiblio::import()
{
    const SeparatedImport options{ fields(), m_ui.MaskedEditSeparateur->text(), m_ui.TextTheme->text() };
    if (refuses(separatorRefusal(options.separator), m_ui.MaskedEditSeparateur)
        || refuses(importThemeRefusal(options.theme), m_ui.TextTheme))
        return;
    const QString source = sGetDialogOpenFile("Fichier.txt", "Importer un fichier Bibliographie",
        "Fichiers TXT (*.txt)|*.txt|Tous les fichiers (*.*)|*.*", ".txt");
    if (source.isEmpty())
        return;

    auto imported = std::make_unique<BiblioDocument>();
    const Outcome outcome = whileWaiting("Importation d'un fichier texte Bibliographie en cours...", [&] {
        auto references = ImporteReferencesSeparees(source, options);
        if (!references)
            return Outcome::failed(references.reason());
        imported->replaceAll(std::move(*references));
        return Outcome::done();
    });
    if (!outcome)
        return ErrorReport(outcome.reason());
    if (imported->isEmpty())
        return InfoMessage("Le fichier <" + source + "> ne contient aucune référence.");
    if (m_session.adopt(Kind::Biblio, std::move(imported), importedBiblioPath(source)))
        accept();
}

void ImporterBiblio::exportTheme()
{
    const QString separator = m_ui.MaskedEditSeparateur->text();
    if (refuses(separatorRefusal(separator), m_ui.MaskedEditSeparateur))
        return;
    const BiblioDocument &biblio = *m_session.biblio();
    const QString theme = m_ui.ListeTheme->currentText();
    exportFile(exportContext(m_session, Kind::Biblio),
        { .title = "Exportation d'un thème de la Bibliographie.",
            .proposed = QString(theme).replace('/', '_') + ".txt",
            .content =
                [references = chosenReferences(biblio, biblio.referencesOfTheme(theme)), fields = fields(),
                    separator](const QString &path) {
                    return ExportFiles{ { path, ExporteReferencesSeparees(references, fields, separator) } };
                } },
        this);
}

} // namespace

void showBiblioImport(Session &session)
{
    ImporterBiblio(session, ImporterBiblio::Mode::Import).exec();
}

void showSeparatedExport(Session &session)
{
    ImporterBiblio(session, ImporterBiblio::Mode::Export).exec();
}

} // namespace velmo
