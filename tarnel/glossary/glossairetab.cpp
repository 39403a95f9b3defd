#include "tarnel/glossary/glossairetab.h"

#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/glossary/exporterglossaire.h"
#include "common/gui/glossary/printglossaire.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/recordview.h"
#include "tarnel/core/documentsession.h"
#include "tarnel/core/glossary/storedglossaire.h"
#include "tarnel/core/glossary/termeentry.h"
#include "tarnel/core/glossary/termeimport.h"
#include "tarnel/core/glossary/termesearch.h"
#include "tarnel/core/references/reference.h"
#include "tarnel/core/session.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/shared/exportcontext.h"
#include "tarnel/shared/fieldtext.h"
#include "ui_glossairetab.h"

#include <QGroupBox>
#include <QTextBlock>
#include <algorithm>
#include <limits>

namespace tarnel
{

namespace
{

const TermeChoiceNames choiceNames{ "ListeThemeGlossaire", "ListeGlossaire" };

} // namespace

GlossaireTab::GlossaireTab(DocumentSession &document)
    : ThemedTab(document, Domain::Glossaire)
    , m_ui(std::make_unique<Ui::GlossaireTab>())
{
    m_ui->setupUi(entryFrame());
    setHelpTopic(this, "Glossaire");
    m_ui->TextTermeGlossaire->setMaxLength(std::numeric_limits<int>::max());
    followReferencesIn(m_ui->TextDefinitionGlossaire);

    m_langues.emplace(
        *m_ui->ListeLangueGlossaire, base().choices(Choice::Langue), ChoiceList::Order::OldestFirst);
    m_shown = typedFields();
    connect(&document, &DocumentSession::elementsChanged, this, [this] { m_langues->update(); });
    connect(&document.session(), &Session::labelsRespelled, this, [this] {
        m_langues->readAgain();
        refreshFields();
    });
    reload();
}

GlossaireTab::~GlossaireTab() = default;

QLineEdit *GlossaireTab::titleField() const
{
    return m_ui->TextTermeGlossaire;
}

TermeRecord GlossaireTab::typedFields() const
{
    return { .terme = m_ui->TextTermeGlossaire->text(),
        .definition = editorText(*m_ui->TextDefinitionGlossaire->document()),
        .langue = m_ui->ListeLangueGlossaire->currentText(),
        .lematiser = m_ui->CheckLematiserGlossaire->isChecked(),
        .majuscule = m_ui->CheckMajusculeGlossaire->isChecked(),
        .majusculeLettre1 = m_ui->CheckLettreMajGlossaire->isChecked() };
}

// What is typed, as the term of this id and word; 0 for a new one.
TermeRecord GlossaireTab::entry(RecordId id, const QString &word) const
{
    TermeRecord terme = typedFields();
    terme.id = id;
    terme.document = documentId();
    terme.themeLabel = typedTheme();
    terme.terme = word;
    terme.langue = oneLine(terme.langue);
    return terme;
}

void GlossaireTab::setFields(const TermeRecord &terme)
{
    showText(*m_ui->TextTermeGlossaire, terme.terme);
    showText(*m_ui->TextDefinitionGlossaire, terme.definition);
    m_ui->ListeLangueGlossaire->setEditText(terme.langue);
    m_ui->CheckLematiserGlossaire->setChecked(terme.lematiser);
    m_ui->CheckMajusculeGlossaire->setChecked(terme.majuscule);
    m_ui->CheckLettreMajGlossaire->setChecked(terme.majusculeLettre1);
    m_shown = typedFields();
}

bool GlossaireTab::showFields(RecordId id)
{
    const auto terme = base().termes().get(id);
    if (terme)
        setFields(*terme);
    else
        ErrorReport("Erreur lors de l'affichage d'un enregistrement Terme", terme.reason());
    return bool(terme);
}

bool GlossaireTab::hasTypedChanges() const
{
    const TermeRecord typed = typedFields();
    return typed != m_shown && !(typed.terme.isEmpty() && typed.definition.isEmpty());
}

void GlossaireTab::emptyFields()
{
    setFields({});
    m_ui->TextTermeGlossaire->setFocus();
}

bool GlossaireTab::accepts(const TermeRecord &terme)
{
    const auto checked = termeRefusal(base(), terme);
    if (!succeeded(checked))
        return false;
    const std::optional<TermeRefusal> &refusal = *checked;
    if (!refusal)
        return true;
    InfoMessage(refusal->message);
    QWidget *const fields[] = { m_ui->TextTermeGlossaire, themeBox() };
    fields[refusal->field]->setFocus();
    return false;
}

void GlossaireTab::save(const TermeRecord &terme, const Respellings &respellings)
{
    const auto saved = saveTerme(base(), terme, respellings);
    if (!succeeded(saved))
        return;
    elementStored(*saved);
    if (!respellings.empty())
        emit documentSession().session().labelsRespelled();
}

void GlossaireTab::addElement()
{
    const TermeRecord terme = entry(0, trimBlanks(oneLine(m_ui->TextTermeGlossaire->text())));
    if (!accepts(terme))
        return;
    if (terme.definition.isEmpty()
        && !confirmed(
            "Le terme ne possède aucune définition.\nSouhaitez-vous tout de même effectuer l'ajout ?"))
        return;
    const BusyScope busy("Ajout du Terme : " + terme.terme);
    save(terme);
}

void GlossaireTab::modifyElement()
{
    const auto id = selectedElement();
    if (!id)
        return;
    const TermeRecord terme = entry(*id, elementText(*id));
    if (!accepts(terme) || !confirmed("Confirmez-vous la modification du Terme : " + terme.terme + " ?"))
        return;
    const BusyScope busy("Modification du Terme : " + terme.terme);
    const bool respelled = isRespelled(m_shown.langue, terme.langue);
    save(terme, respelled ? Respellings{ { Choice::Langue, terme.langue } } : Respellings());
}

void GlossaireTab::deleteElement()
{
    const auto id = selectedElement();
    if (!id || !confirmed("Confirmez-vous la suppression du Terme : " + elementText(*id) + " ?", Answer::No))
        return;
    const BusyScope busy("Suppression du Terme : " + elementText(*id));
    if (succeeded(base().termes().remove(*id)))
        elementRemoved(*id);
}

// Goes to the term that the word names in the listed subject.
void GlossaireTab::fieldDoubleClicked(QPlainTextEdit *field, int position)
{
    const QTextBlock block = field->document()->findBlock(position);
    const QString line = block.text();
    const QString word = wordAt(line, position - block.position()).in(line).toString();
    if (word.isEmpty())
        return;
    const Found found = findWordInSujet(base(), documentId(), listedTheme(), word);
    if (!succeeded(found))
        return;
    if (!*found)
        return InfoMessage("Terme <" + word.toUpper() + "> non référencé dans le sujet en cours.");
    if (*found != selectedElement())
        goToElement(**found, elementText(**found));
}

void GlossaireTab::search()
{
    if (canSearch())
        emit searchRequested();
}

void GlossaireTab::ImporteFichierGLO()
{
    const QString path = sGetDialogOpenFile("*.glo", "Importer une base Glossaire ",
        "Fichiers glossaire (*.glo)|*.glo|" + textOrAllFilesFilter, ".glo");
    if (path.isEmpty())
        return;
    const BusyScope busy("Importation de termes d'un Glossaire...");
    const Outcome imported
        = whileWaiting("Importation du Glossaire <" + path + "> , veuillez patienter s.v.p...",
            [&base = base(), document = documentId(), path] {
                return ImporteFichierGlossaire(base, document, path);
            });
    if (succeeded(imported))
        elementsImported();
}

void GlossaireTab::exportGlossaire()
{
    showGlossaireExport(StoredGlossaire(base(), themes()), exportContext(documentSession().session()),
        { .wrapping = DefinitionWrapping::Plain, .definitionsAsTyped = true }, choiceNames);
}

void GlossaireTab::printGlossaire()
{
    const auto listed = std::ranges::find(themes(), listedTheme(), &Label::id);
    showGlossairePrint(StoredGlossaire(base(), themes()), listed == themes().end() ? QString() : listed->text,
        exportContext(documentSession().session()), choiceNames);
}

} // namespace tarnel
