#include "velmo/searchprint/chercherglossaire.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/glossaire/glossaireexport.h"
#include "common/documents/glossaire/glossaireprint.h"
#include "common/documents/glossaire/glossairesearch.h"
#include "common/documents/lookup.h"
#include "common/gui/helpline.h"
#include "common/gui/helpwindow.h"
#include "common/gui/modeless.h"
#include "common/gui/printing.h"
#include "common/gui/widgets/choices.h"
#include "common/gui/widgets/palelist.h"
#include "ui_chercherglossaire.h"

#include <QApplication>
#include <QDialog>

namespace velmo
{

namespace
{

class ChercherGlossaire : public QDialog
{
public:
    ChercherGlossaire(
        const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal);

private:
    void connectCriteria();
    void connectDocument();
    void refillSujets();

    GlossaireCriteria criteria() const;
    void search();
    void resultChosen();
    void showTerme(std::optional<RecordId> id);
    void termeChanged(RecordId id);
    void print();

    const GlossaireDocument &m_glossaire;
    std::function<void(RecordId)> m_reveal;
    Ui::ChercherGlossaire m_ui;
    int m_tous = 0; // where "Tous..." stands among the subjects
    std::optional<RecordId> m_shown;
};

ChercherGlossaire::ChercherGlossaire(
    const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal)
    : QDialog(owner.window())
    , m_glossaire(glossaire)
    , m_reveal(std::move(reveal))
{
    setAttribute(Qt::WA_DeleteOnClose);
    connect(&owner, &QObject::destroyed, this, [this] { delete this; });
    m_ui.setupUi(this);
    m_ui.Picture->setPixmap(QIcon(":/icons/search.svg").pixmap(32));
    makePale(*m_ui.LesSujets);
    makePale(*m_ui.ListeMot);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "RechercheGlossaire");

    const auto label = [this](RecordId id) { return termeLabel(m_glossaire.terme(id)); };
    m_ui.ListeMot->setOrder(
        label, [label](RecordId one, RecordId other) { return frenchLess(label(one), label(other)); });
    connect(m_ui.ListeMot, &RecordView::chosen, this, &ChercherGlossaire::resultChosen);
    connect(m_ui.Rechercher, &QPushButton::clicked, this, &ChercherGlossaire::search);
    connect(m_ui.Imprimer, &QPushButton::clicked, this, &ChercherGlossaire::print);
    connectCriteria();
    connectDocument();
    refillSujets();
}

void ChercherGlossaire::connectCriteria()
{
    const std::pair<QCheckBox *, QWidget *> criteria[] = {
        { m_ui.CheckSujet, m_ui.LesSujets },
        { m_ui.CheckMot, m_ui.TextMot },
        { m_ui.CheckDefinition, m_ui.TextDef },
    };
    for (const auto &[check, field] : criteria) {
        field->setEnabled(check->isChecked());
        connect(check, &QCheckBox::toggled, field, &QWidget::setEnabled);
        if (auto *text = qobject_cast<QLineEdit *>(field)) {
            connect(text, &QLineEdit::returnPressed, this, &ChercherGlossaire::search);
            connect(check, &QCheckBox::clicked, text, [text](bool checked) {
                if (checked)
                    text->setFocus();
            });
        }
    }
}

void ChercherGlossaire::connectDocument()
{
    connect(&m_glossaire, &GlossaireDocument::sujetsChanged, this, &ChercherGlossaire::refillSujets);
    connect(&m_glossaire, &GlossaireDocument::termeChanged, this, &ChercherGlossaire::termeChanged);
    connect(&m_glossaire, &GlossaireDocument::termeRemoved, this, &ChercherGlossaire::termeChanged);
    connect(&m_glossaire, &GlossaireDocument::reset, this, [this] {
        refillSujets();
        m_ui.ListeMot->setRecords(sortedTermes(m_glossaire, m_ui.ListeMot->records()));
        showTerme(m_shown && m_glossaire.contains(*m_shown) ? m_shown : std::nullopt);
        m_ui.ListeMot->select(m_shown);
    });
}

void ChercherGlossaire::refillSujets()
{
    const QString tous = "Tous...";
    QStringList sujets = m_glossaire.sujets();
    const auto place = std::upper_bound(sujets.begin(), sujets.end(), tous, frenchLess);
    m_tous = int(place - sujets.begin());
    sujets.insert(place, tous);
    refillChoices(*m_ui.LesSujets, sujets);
}

GlossaireCriteria ChercherGlossaire::criteria() const
{
    const bool isTous = m_ui.LesSujets->currentIndex() == m_tous;
    return {
        .bySujet = m_ui.CheckSujet->isChecked(),
        .sujet = isTous ? std::nullopt : std::optional(m_ui.LesSujets->currentText()),
        .mot = m_ui.CheckMot->isChecked() ? m_ui.TextMot->text() : QString(),
        .definition = m_ui.CheckDefinition->isChecked() ? m_ui.TextDef->text() : QString(),
    };
}

void ChercherGlossaire::search()
{
    for (const auto &[check, field] :
        { std::pair(m_ui.CheckMot, m_ui.TextMot), std::pair(m_ui.CheckDefinition, m_ui.TextDef) })
        if (trimBlanks(field->text()).isEmpty())
            check->setChecked(false);

    const GlossaireCriteria criteria = this->criteria();
    if (criteria.isListing()
        && !confirmed("Votre requête revient à lister l'ensemble des Termes, souhaitez-vous continuer ?"))
        return;
    {
        const BusyScope busy;
        m_ui.ListeMot->setRecords(findTermes(m_glossaire, criteria));
        showTerme({});
    }
    if (m_ui.ListeMot->count() == 0)
        InfoMessage("Aucun terme, de la base en cours, ne correspond aux critères de recherche donnés.");
}

void ChercherGlossaire::resultChosen()
{
    const auto id = m_ui.ListeMot->selected();
    showTerme(id);
    if (!id)
        return;
    m_reveal(*id);

    const QString sought = m_ui.CheckDefinition->isChecked() ? m_ui.TextDef->text() : QString();
    const auto found = soughtPosition(editorText(*m_ui.TextDefinition->document()), sought);
    if (found < 0)
        return;
    QTextCursor selection(m_ui.TextDefinition->document());
    selection.setPosition(int(found));
    selection.setPosition(int(found + sought.size()), QTextCursor::KeepAnchor);
    m_ui.TextDefinition->setTextCursor(selection);
    // Who goes through the results by the arrow keys stays among them.
    if (QApplication::mouseButtons() != Qt::NoButton)
        m_ui.TextDefinition->setFocus();
}

void ChercherGlossaire::showTerme(std::optional<RecordId> id)
{
    m_shown = id;
    m_ui.TextDefinition->setPlainText(id ? AfficheTermeDansTexte(m_glossaire.terme(*id)) : QString());
}

void ChercherGlossaire::termeChanged(RecordId id)
{
    const bool exists = m_glossaire.contains(id);
    if (exists)
        m_ui.ListeMot->refresh(id);
    else
        m_ui.ListeMot->remove(id);
    if (id == m_shown)
        showTerme(exists ? m_shown : std::nullopt);
}

void ChercherGlossaire::print()
{
    if (!m_shown)
        return InfoMessage("Impression impossible car le champ de consultation est vide. "
                           "Sélectionnez un terme pour afficher sa définition.");
    const Answer answer = AskQuestion("Souhaitez-vous imprimer tous les résultats de la recherche ?");
    if (answer == Answer::Cancel)
        return;
    const auto results = answer == Answer::Yes ? m_ui.ListeMot->records() : std::vector<RecordId>{ *m_shown };
    printPassages(
        [termes = chosenTermes(m_glossaire, results)] { return Impression{ { foundTermesText(termes) } }; },
        windowTitle(), this);
}

} // namespace

void showGlossaireSearch(
    const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal)
{
    if (glossaire.isEmpty())
        return InfoMessage("Recherche impossible aucun Terme dans la base");
    const BusyScope busy;
    auto *window = owner.window()->findChild<QDialog *>("ChercherGlossaire");
    showModeless(window ? window : new ChercherGlossaire(glossaire, owner, std::move(reveal)));
}

} // namespace velmo
