#include "common/gui/glossary/printglossaire.h"

#include "common/core/host.h"
#include "common/documents/glossary/glossaireprint.h"
#include "common/gui/application/guihost.h"
#include "common/gui/devices/printing.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "ui_printglossaire.h"

#include <QDialog>

namespace
{

class PrintGlossaire : public QDialog
{
public:
    PrintGlossaire(const GlossaireSource &glossaire, const QString &sujet, const ExportContext &context,
        const TermeChoiceNames &names);

private:
    void print();

    const ExportContext &m_context;
    Ui::PrintGlossaire m_ui;
    std::optional<TermeChoice> m_termes;
};

PrintGlossaire::PrintGlossaire(const GlossaireSource &glossaire, const QString &sujet,
    const ExportContext &context, const TermeChoiceNames &names)
    : QDialog(dialogParent())
    , m_context(context)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Picture, "print");
    m_ui.VersImprimante->setFocus();
    setHelpTopic(this, "Impression");
    const BusyScope busy("Chargement du Glossaire dans la fenêtre d'impression, patientez s.v.p.");
    m_termes.emplace(*m_ui.ListeSujet, *m_ui.ListeDesMots, *m_ui.OptionTout, glossaire, names);
    m_ui.ListeSujet->setCurrentIndex(
        m_ui.ListeSujet->findText(sujet, Qt::MatchExactly | Qt::MatchCaseSensitive));
    connect(m_ui.ListeSujet, &QComboBox::currentIndexChanged, m_ui.OptionTout,
        [this] { m_ui.OptionTout->setChecked(false); });
    connect(m_ui.VersFichier, &QRadioButton::toggled, this,
        [this](bool isFile) { m_ui.Imprimer->setText(isFile ? "Enregistrer sous" : "Imprimer"); });
    connect(m_ui.UnMot, &QRadioButton::toggled, this, [this] { adjustSize(); });
    connect(m_ui.Imprimer, &QPushButton::clicked, this, [this] { print(); });
}

void PrintGlossaire::print()
{
    const bool oneSujet = m_ui.UnMot->isChecked();
    const auto sujets = m_termes->read(oneSujet);
    if (!sujets)
        return ErrorReport("Erreur de récupération des données, impression impossible", sujets.reason());
    if (const QString refusal = glossairePrintRefusal(*sujets, oneSujet); !refusal.isEmpty())
        return InfoMessage(refusal);

    if (m_ui.VersImprimante->isChecked()) {
        printPassages([&] { return glossaireImpression(*sujets); }, m_context.name, this);
        return;
    }
    exportFile(m_context,
        { .title = "Sauvegarde des termes du Glossaire.",
            .proposed = "Fichier.txt",
            .failureText = printFileFailure,
            .content = [&](const QString &path) {
                return ExportFiles{ { path, glossaireText(*sujets) } };
            } });
}

} // namespace

void showGlossairePrint(const GlossaireSource &glossaire, const QString &sujet, const ExportContext &context,
    const TermeChoiceNames &names)
{
    if (glossaire.sujets().isEmpty())
        return InfoMessage("Impression impossible, il n'existe aucun Sujet de Glossaire.");
    PrintGlossaire(glossaire, sujet, context, names).exec();
}
