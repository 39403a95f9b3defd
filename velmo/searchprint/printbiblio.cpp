#include "velmo/searchprint/printbiblio.h"

#include "common/core/host.h"
#include "common/documents/bibliography/referenceexport.h"
#include "common/documents/bibliography/referenceprint.h"
#include "common/gui/application/guihost.h"
#include "common/gui/devices/printing.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/groupchoice.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "ui_printbiblio.h"
#include "velmo/exchange/exportcontext.h"

#include <QDialog>
#include <optional>

namespace velmo
{

namespace
{

class PrintBiblio : public QDialog
{
public:
    explicit PrintBiblio(Session &session);

private:
    void print();

    Session &m_session;
    const BiblioDocument &m_biblio;
    Ui::PrintBiblio m_ui;
    std::optional<GroupChoice> m_oneTheme;
};

PrintBiblio::PrintBiblio(Session &session)
    : QDialog(dialogParent())
    , m_session(session)
    , m_biblio(*session.biblio())
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image1, "print");
    makePale(*m_ui.ListeTheme);
    makePale(*m_ui.ListDesReferences);
    m_ui.VersImprimante->setFocus();
    setHelpTopic(this, "Impression");
    m_oneTheme.emplace(
        referenceChoice(*m_ui.ListeTheme, *m_ui.ListDesReferences, *m_ui.OptionTout, m_biblio));
    connect(m_ui.VersFichier, &QRadioButton::toggled, this,
        [this](bool isFile) { m_ui.Imprimer->setText(isFile ? "Enregistrer sous" : "Imprimer"); });
    connect(m_ui.UneRef, &QRadioButton::toggled, this, [this] { adjustSize(); });
    connect(m_ui.Imprimer, &QPushButton::clicked, this, [this] { print(); });
}

void PrintBiblio::print()
{
    const bool isOneTheme = m_ui.UneRef->isChecked();
    const std::vector<ThemeSelection> themes = isOneTheme
        ? std::vector<ThemeSelection>{ { m_oneTheme->group(),
            chosenReferences(m_biblio, m_oneTheme->chosen()) } }
        : allThemes(m_biblio);
    if (const QString refusal = biblioPrintRefusal(themes, isOneTheme); !refusal.isEmpty())
        return InfoMessage(refusal);

    const ReferenceLayout presentation{ .description = m_ui.OptionDescription->isChecked(),
        .modeles = m_ui.OptionModele->isChecked() };
    const ModelesReference modeles = m_session.modeles();
    if (m_ui.VersImprimante->isChecked()) {
        printPassages([&] { return biblioPassages(themes, isOneTheme, presentation, modeles); },
            exportName(m_biblio.path(), {}), this);
        return;
    }
    exportFile(exportContext(m_session, Kind::Biblio),
        { .title = "Sauvegarde de références bibliographiques.",
            .proposed = exportName(m_biblio.path(), ".txt"),
            .failureText = printFileFailure,
            .content = [&](const QString &path) {
                return ExportFiles{ { path, printedBiblio(themes, isOneTheme, presentation, modeles) } };
            } });
}

} // namespace

void showBiblioPrint(Session &session)
{
    PrintBiblio(session).exec();
}

} // namespace velmo
