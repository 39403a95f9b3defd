#include "velmo/searchprint/printglossaire.h"

#include "common/core/host.h"
#include "common/documents/glossaire/glossaireprint.h"
#include "common/gui/guihost.h"
#include "common/gui/helpwindow.h"
#include "common/gui/printing.h"
#include "common/gui/widgets/groupchoice.h"
#include "ui_printglossaire.h"
#include "velmo/exchange/exportfile.h"

#include <QDialog>

namespace velmo
{

namespace
{

class PrintGlossaire : public QDialog
{
public:
    PrintGlossaire(Session &session, const QString &sujet);

private:
    void print();

    Session &m_session;
    const GlossaireDocument &m_glossaire;
    Ui::PrintGlossaire m_ui;
    std::optional<GroupChoice> m_unSujet;
};

PrintGlossaire::PrintGlossaire(Session &session, const QString &sujet)
    : QDialog(dialogParent())
    , m_session(session)
    , m_glossaire(*session.glossaire())
{
    m_ui.setupUi(this);
    setHelpTopic(this, "Impression");
    m_unSujet.emplace(termeChoice(*m_ui.ListeSujet, *m_ui.ListeDesMots, *m_ui.OptionTout, m_glossaire));
    m_ui.ListeSujet->setCurrentIndex(m_ui.ListeSujet->findText(sujet));
    connect(m_ui.ListeSujet, &QComboBox::currentIndexChanged, m_ui.OptionTout,
        [this] { m_ui.OptionTout->setChecked(false); });
    connect(m_ui.VersFichier, &QRadioButton::toggled, this,
        [this](bool isFile) { m_ui.Imprimer->setText(isFile ? "Enregistrer sous" : "Imprimer"); });
    connect(m_ui.UnMot, &QRadioButton::toggled, this, [this] { adjustSize(); });
    connect(m_ui.Imprimer, &QPushButton::clicked, this, [this] { print(); });
}

void PrintGlossaire::print()
{
    const bool isUnSujet = m_ui.UnMot->isChecked();
    const std::vector<ChosenSujet> sujets = isUnSujet
        ? std::vector<ChosenSujet>{ { m_unSujet->group(), chosenTermes(m_glossaire, m_unSujet->chosen()) } }
        : allSujets(m_glossaire);
    if (const QString refusal = glossairePrintRefusal(sujets, isUnSujet); !refusal.isEmpty())
        return InfoMessage(refusal);

    if (m_ui.VersImprimante->isChecked()) {
        printPassages([&] { return glossaireImpression(sujets); }, exportName(m_glossaire.path(), {}), this);
        return;
    }
    exportFile(m_session, Kind::Glossaire,
        { .title = "Sauvegarde des termes du Glossaire.",
            .proposed = "Fichier.txt",
            .content = [&](const QString &path) {
                return ExportFiles{ { path, glossaireText(sujets) } };
            } });
}

} // namespace

void showGlossairePrint(Session &session, const QString &sujet)
{
    if (session.glossaire()->sujetCount() == 0)
        return InfoMessage("Impression impossible, il n'existe aucun Sujet de Glossaire.");
    PrintGlossaire(session, sujet).exec();
}

} // namespace velmo
