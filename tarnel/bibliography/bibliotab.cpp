#include "tarnel/bibliography/bibliotab.h"

#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/recordview.h"
#include "tarnel/core/bibliography/referenceentry.h"
#include "tarnel/core/bibliography/referenceimport.h"
#include "tarnel/core/documentsession.h"
#include "tarnel/core/session.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/shared/fieldtext.h"
#include "ui_bibliotab.h"

#include <QGroupBox>
#include <QRegularExpressionValidator>
#include <algorithm>
#include <limits>

namespace tarnel
{

BiblioTab::BiblioTab(DocumentSession &document)
    : ThemedTab(document, Domain::Bibliographie)
    , m_ui(std::make_unique<Ui::BiblioTab>())
{
    m_ui->setupUi(entryFrame());
    setHelpTopic(this, "Bibliographie");
    const std::pair<ChoiceBox *, Choice> choices[] = {
        { m_ui->TextAuteurBiblio, Choice::Auteur },
        { m_ui->TextRevueBiblio, Choice::Revue },
        { m_ui->TextEditionBiblio, Choice::Collection },
        { m_ui->TextGenreBiblio, Choice::Genre },
        { m_ui->TextLangueBiblio, Choice::Langue },
        { m_ui->TextISBNBiblio, Choice::ISBN },
    };
    for (const auto &[box, table] : choices)
        m_choices.emplace_back(*box, base().choices(table));
    readModeles();
    connectFields();
    reload();
}

BiblioTab::~BiblioTab() = default;

std::vector<BiblioTab::Field> BiblioTab::lineFields() const
{
    return {
        { m_ui->TextTitreBiblio, &ReferenceRecord::titre },
        { m_ui->TextAuteurBiblio->lineEdit(), &ReferenceRecord::auteur },
        { m_ui->TextRevueBiblio->lineEdit(), &ReferenceRecord::revue },
        { m_ui->TextEditionBiblio->lineEdit(), &ReferenceRecord::edition },
        { m_ui->TextVolumeBiblio, &ReferenceRecord::volume },
        { m_ui->TextPaysBiblio, &ReferenceRecord::pays },
        { m_ui->TextPageBiblio, &ReferenceRecord::pages },
        { m_ui->TextDateBiblio, &ReferenceRecord::date },
        { m_ui->MaskAnneeBiblio, &ReferenceRecord::annee },
        { m_ui->TextNbrePageBiblio, &ReferenceRecord::nombrePages },
        { m_ui->TextNbreTomeBiblio, &ReferenceRecord::nombreTomes },
        { m_ui->TextGenreBiblio->lineEdit(), &ReferenceRecord::genre },
        { m_ui->TextLangueBiblio->lineEdit(), &ReferenceRecord::langue },
        { m_ui->TextMotsClesBiblio, &ReferenceRecord::motsCles },
        { m_ui->TextISBNBiblio->lineEdit(), &ReferenceRecord::isbn },
    };
}

void BiblioTab::connectFields()
{
    for (const auto &[field, member] : lineFields())
        field->setMaxLength(std::numeric_limits<int>::max());
    // Unlike a mask, a validator lets a stored year such as "1999-2000" stand.
    m_ui->MaskAnneeBiblio->setValidator(
        new QRegularExpressionValidator(QRegularExpression("[0-9]{0,4}"), this));
    connect(m_ui->CheckNormeBiblio, &QCheckBox::toggled, this,
        [this](bool isNorme) { m_ui->LabelBiblio_0->setText(isNorme ? "Norme :" : "Auteur :"); });
    for (QLineEdit *field : { m_ui->TextAuteurBiblio->lineEdit(), m_ui->MaskAnneeBiblio })
        connect(field, &QLineEdit::textChanged, this, [this] { m_keyIsStale = true; });
    m_ui->TextAuteurBiblio->installEventFilter(this);
    m_ui->MaskAnneeBiblio->installEventFilter(this);
    followReferencesIn(m_ui->TextDescriptionBiblio);

    connect(&documentSession(), &DocumentSession::elementsChanged, this, &BiblioTab::InitListesChoixBiblio);
    const Session &session = documentSession().session();
    connect(&session, &Session::labelsRespelled, this, &BiblioTab::takeRespellings);
    connect(&session, &Session::modelesChanged, this, &BiblioTab::readModeles);
}

bool BiblioTab::eventFilter(QObject *watched, QEvent *event)
{
    // The focus also leaves for the wait window, while a worker thread has the base.
    if (event->type() == QEvent::FocusOut && m_keyIsStale && !isWorkRunning())
        showNewKey();
    return ThemedTab::eventFilter(watched, event);
}

void BiblioTab::InitListesChoixBiblio()
{
    for (ChoiceList &list : m_choices)
        list.update();
}

void BiblioTab::takeRespellings()
{
    for (ChoiceList &list : m_choices)
        list.readAgain();
    refreshFields();
}

// The chosen model stays under a new name; when it was deleted, none is chosen.
void BiblioTab::readModeles()
{
    Result<Labels> modeles = base().modeles().list();
    if (!succeeded(modeles))
        return;
    std::ranges::sort(*modeles, frenchLess, &Label::text);
    QComboBox *box = m_ui->ListeModeleBiblio;
    const QVariant chosen = box->currentData();
    const bool wasUntouched = box->currentText() == m_shown.modele;
    box->clear();
    for (const Label &modele : *modeles)
        box->addItem(modele.text, modele.id);
    box->setCurrentIndex(box->findData(chosen));
    if (wasUntouched)
        m_shown.modele = box->currentText();
}

ReferenceRecord BiblioTab::typedFields() const
{
    ReferenceRecord reference;
    for (const auto &[field, member] : lineFields())
        reference.*member = field->text();
    reference.norme = m_ui->CheckNormeBiblio->isChecked();
    reference.modele = m_ui->ListeModeleBiblio->currentText();
    reference.notes = editorText(*m_ui->TextDescriptionBiblio->document());
    return reference;
}

// What is typed, as the reference of this id; 0 for a new one.
ReferenceRecord BiblioTab::entry(RecordId id) const
{
    ReferenceRecord reference = typedFields();
    for (const auto &[field, member] : lineFields())
        if (reference.*member != m_shown.*member) // an imported text keeps its lines
            reference.*member = oneLine(reference.*member);
    reference.id = id;
    reference.document = documentId();
    reference.themeLabel = typedTheme();
    return reference;
}

void BiblioTab::setFields(const ReferenceRecord &reference)
{
    for (const auto &[field, member] : lineFields())
        showText(*field, reference.*member);
    m_ui->TextRefBiblio->setText(reference.reference);
    m_ui->CheckNormeBiblio->setChecked(reference.norme);
    m_ui->ListeModeleBiblio->setCurrentIndex(m_ui->ListeModeleBiblio->findText(reference.modele));
    showText(*m_ui->TextDescriptionBiblio, reference.notes);
    m_shown = typedFields();
    m_keyIsStale = false;
}

bool BiblioTab::showFields(RecordId id)
{
    const auto reference = base().references().get(id);
    if (succeeded(reference))
        setFields(*reference);
    return bool(reference);
}

bool BiblioTab::hasTypedChanges() const
{
    const ReferenceRecord typed = typedFields();
    return typed != m_shown && typed != ReferenceRecord();
}

void BiblioTab::emptyFields()
{
    setFields({});
    m_ui->TextTitreBiblio->setFocus();
}

// Only a preview: saving makes the key again, and reports a failure.
void BiblioTab::showNewKey()
{
    m_keyIsStale = false;
    const ReferenceRecord reference = entry(selectedElement().value_or(0));
    if (reference.auteur.isEmpty() && reference.annee.isEmpty())
        return;
    if (const auto key = keyOfEntry(base(), reference))
        m_ui->TextRefBiblio->setText(*key);
}

bool BiblioTab::bVerifieReference(const ReferenceRecord &reference)
{
    const auto refusal = referenceRefusal(reference);
    if (!refusal)
        return true;
    InfoMessage(refusal->message);
    QWidget *const fields[] = { m_ui->TextTitreBiblio, m_ui->TextAuteurBiblio, themeBox() };
    fields[refusal->field]->setFocus();
    return false;
}

void BiblioTab::save(const ReferenceRecord &reference, const Respellings &respellings)
{
    const auto saved = saveReference(base(), reference, respellings);
    if (!saved)
        return ErrorReport("Erreur lors de l'enregistrement d'une référence bibliographique", saved.reason());
    elementStored(*saved);
    if (!respellings.empty())
        emit documentSession().session().labelsRespelled();
}

void BiblioTab::addElement()
{
    const ReferenceRecord reference = entry(0);
    if (!bVerifieReference(reference))
        return;
    const BusyScope busy("Ajout de la Bibliographie...");
    save(reference);
}

void BiblioTab::modifyElement()
{
    const auto id = selectedElement();
    if (!id)
        return;
    const ReferenceRecord reference = entry(*id);
    const QString key = elementText(*id);
    if (!bVerifieReference(reference)
        || !confirmed("Confirmez-vous la modification de la Référence : " + key + " ?"))
        return;
    const BusyScope busy("Modification de la Référence : " + key);
    save(reference, respellingsIn(reference, m_shown));
}

void BiblioTab::deleteElement()
{
    const auto id = selectedElement();
    if (!id
        || !confirmed(
            "Confirmez-vous la suppression de la Référence : " + elementText(*id) + " ?", Answer::No))
        return;
    const BusyScope busy("Suppression de la Référence : " + elementText(*id));
    if (succeeded(base().references().remove(*id)))
        elementRemoved(*id);
}

void BiblioTab::search()
{
    if (canSearch())
        emit searchRequested();
}

void BiblioTab::ImporteFichierBIB()
{
    const QString path = sGetDialogOpenFile("*.bib", "Importer une base Bibliographie ",
        "Fichiers bibliographie (*.bib)|*.bib|" + textOrAllFilesFilter, ".bib");
    if (path.isEmpty())
        return;
    const BusyScope busy("Importation de références bibliographiques...");
    const auto report
        = whileWaiting("Ouverture et chargement d'une base Bibliographie,\nveuillez patienter s.v.p...",
            [&base = base(), document = documentId(), path] {
                return ImporteFichierBiblio(base, document, path);
            });
    if (!succeeded(report))
        return;
    MainMsg("Initialisation de la liste des themes...");
    elementsImported();
    if (!report->refusals.empty())
        InfoMessage(refusalSummary(*report));
}

} // namespace tarnel
