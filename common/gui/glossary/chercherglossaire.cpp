#include "common/gui/glossary/chercherglossaire.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/choices.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "ui_chercherglossaire.h"

#include <QApplication>

ChercherGlossaire::ChercherGlossaire(QWidget *parent, const Variant &variant)
    : QDialog(parent)
    , m_ui(std::make_unique<Ui::ChercherGlossaire>())
    , m_startsEmpty(variant.startsEmpty)
{
    setAttribute(Qt::WA_DeleteOnClose);
    m_ui->setupUi(this);
    setPicture(m_ui->Picture, "search");
    makePale(*m_ui->LesSujets);
    makePale(*m_ui->LesLangues);
    makePale(*m_ui->ListeMot);
    m_ui->CheckLangue->setVisible(variant.hasLangue);
    m_ui->LesLangues->setVisible(variant.hasLangue);
    m_ui->CheckSujet->setStatusTip(variant.sujetHelp);
    if (!variant.definitionHelp.isEmpty())
        m_ui->CheckDefinition->setStatusTip(variant.definitionHelp);
    showHelpLines(this, m_ui->PanelAide);
    setHelpTopic(this, "RechercheGlossaire");

    m_ui->ListeMot->setOrder([this](RecordId id) { return labelOf(id); },
        [this](RecordId one, RecordId other) { return frenchLess(labelOf(one), labelOf(other)); });
    connect(m_ui->ListeMot, &RecordView::chosen, this, &ChercherGlossaire::resultChosen);
    connect(m_ui->ListeMot, &RecordView::chosenAgain, this, &ChercherGlossaire::resultChosen);
    connect(m_ui->Rechercher, &QPushButton::clicked, this, &ChercherGlossaire::search);
    connect(m_ui->Imprimer, &QPushButton::clicked, this, &ChercherGlossaire::print);
    connectCriteria();
    showResult({});
}

ChercherGlossaire::~ChercherGlossaire() = default;

void ChercherGlossaire::connectCriteria()
{
    const std::pair<QCheckBox *, QWidget *> criteria[] = {
        { m_ui->CheckSujet, m_ui->LesSujets },
        { m_ui->CheckMot, m_ui->TextMot },
        { m_ui->CheckDefinition, m_ui->TextDef },
        { m_ui->CheckLangue, m_ui->LesLangues },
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

void ChercherGlossaire::setSujets(const QStringList &sujets)
{
    refillSearchedGroups(*m_ui->LesSujets, sujets);
}

void ChercherGlossaire::setLangues(const QStringList &langues)
{
    refillChoices(*m_ui->LesLangues, langues);
}

void ChercherGlossaire::setHelpLine(const QString &text)
{
    m_ui->PanelAide->setText(text);
}

GlossaireCriteria ChercherGlossaire::criteria() const
{
    return {
        .bySujet = m_ui->CheckSujet->isChecked(),
        .sujet = searchedGroup(*m_ui->LesSujets),
        .mot = m_ui->CheckMot->isChecked() ? m_ui->TextMot->text() : QString(),
        .definition = m_ui->CheckDefinition->isChecked() ? m_ui->TextDef->text() : QString(),
        .langue
        = m_ui->CheckLangue->isChecked() ? std::optional(m_ui->LesLangues->currentText()) : std::nullopt,
    };
}

void ChercherGlossaire::search()
{
    if (m_startsEmpty)
        setResults({});
    for (const auto &[check, field] :
        { std::pair(m_ui->CheckMot, m_ui->TextMot), std::pair(m_ui->CheckDefinition, m_ui->TextDef) })
        if (trimBlanks(field->text()).isEmpty())
            check->setChecked(false);

    const GlossaireCriteria criteria = this->criteria();
    if (criteria.isListing()
        && !confirmed("Votre requête revient à lister l'ensemble des Termes, souhaitez-vous continuer ?"))
        return;
    {
        const BusyScope busy;
        auto found = findResults(criteria);
        if (!found)
            return;
        m_shown.reset();
        setResults(std::move(*found));
        m_ui->Imprimer->setEnabled(false); // until a result is chosen
    }
    if (results().empty())
        InfoMessage("Aucun terme, de la base en cours, ne correspond aux critères de recherche donnés.");
}

const std::vector<RecordId> &ChercherGlossaire::results() const
{
    return m_ui->ListeMot->records();
}

void ChercherGlossaire::setResults(std::vector<RecordId> sorted)
{
    m_ui->ListeMot->setRecords(std::move(sorted));
    m_ui->ListeMot->select(m_shown);
    showResult(m_ui->ListeMot->selected());
}

void ChercherGlossaire::termeChanged(RecordId id, bool exists)
{
    if (exists)
        m_ui->ListeMot->refresh(id);
    else
        m_ui->ListeMot->remove(id);
    if (id == m_shown)
        showResult(exists ? m_shown : std::nullopt);
}

void ChercherGlossaire::resultChosen()
{
    const auto id = m_ui->ListeMot->selected();
    showResult(id);
    if (!id)
        return;
    reveal(*id);

    const QString sought = m_ui->CheckDefinition->isChecked() ? m_ui->TextDef->text() : QString();
    const auto found = soughtPosition(editorText(*m_ui->TextDefinition->document()), sought);
    if (found < 0)
        return;
    QTextCursor selection(m_ui->TextDefinition->document());
    selection.setPosition(int(found));
    selection.setPosition(int(found + sought.size()), QTextCursor::KeepAnchor);
    m_ui->TextDefinition->setTextCursor(selection);
    // A user who goes through the results with the arrow keys keeps the focus in the list.
    if (QApplication::mouseButtons() != Qt::NoButton)
        m_ui->TextDefinition->setFocus();
}

void ChercherGlossaire::showResult(std::optional<RecordId> id)
{
    m_shown = id;
    m_ui->TextDefinition->setPlainText(id ? textOf(*id) : QString());
    m_ui->Imprimer->setEnabled(id || !m_startsEmpty);
}

void ChercherGlossaire::print()
{
    if (trimBlanks(editorText(*m_ui->TextDefinition->document())).isEmpty())
        return InfoMessage("Impression impossible car le champ de consultation est vide. "
                           "Sélectionnez un terme pour afficher sa définition.");
    const Answer answer = AskQuestion("Souhaitez-vous imprimer tous les résultats de la recherche ?");
    if (answer == Answer::Yes)
        printResults(results(), true);
    else if (answer == Answer::No)
        printResults({ *m_shown }, false);
}
