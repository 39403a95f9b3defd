#include "velmo/windows/glossary/glossaireform.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/lookup.h"
#include "common/gui/glossary/exporterglossaire.h"
#include "common/gui/glossary/printglossaire.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/groupchoice.h"
#include "common/gui/widgets/palelist.h"
#include "ui_glossaireform.h"
#include "velmo/exchange/exportcontext.h"
#include "velmo/searchprint/glossairesearchwindow.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTextCursor>
#include <QToolButton>
#include <limits>

namespace velmo
{

GlossaireForm::GlossaireForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Glossaire, parent)
    , m_ui(std::make_unique<Ui::GlossaireForm>())
{
    m_ui->setupUi(this);
    m_ui->Image3->setPixmap(windowIcon().pixmap(32));
    listTermes(*m_ui->ListeGlossaire, glossaire());
    makePale(*m_ui->ListeSujet);
    makePale(*m_ui->ListeGlossaire);
    addIndex();
    connectFields();
    connectButtons();
    connectDocument();
    serveMenus();
    showSujets();
    showSujet(glossaire().sujets().value(0));
    load({});
    m_ui->TextMot->setFocus();
}

GlossaireForm::~GlossaireForm() = default;

void GlossaireForm::addIndex()
{
    const QString rows[] = { "ABCDEFG", "HIJKLMN", "OPQRSTU", "VWXYZ", "12345", "67890" };
    const QString numbering = "ABCDEFGNMLKJIHUTSRQPOVWXYZ5098764321"; // of the buttons' names
    for (int row = 0; row < int(std::size(rows)); ++row) {
        for (int column = 0; column < rows[row].size(); ++column) {
            const QChar letter = rows[row][column];
            auto *button = new QToolButton(m_ui->ZoneIndex);
            button->setObjectName(QString("IndexGlossaire_%1").arg(numbering.indexOf(letter)));
            button->setText(letter);
            button->setFocusPolicy(Qt::NoFocus); // the keys themselves do the same in the list
            button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
            button->setStatusTip(
                "Permet d'accèder au premier terme de la liste courante commençant par : " + QString(letter));
            connect(button, &QToolButton::clicked, this, [=, this] { SelectionneTermeLettre(letter); });
            m_ui->Lettres->addWidget(button, row, column);
        }
    }
}

void GlossaireForm::connectFields()
{
    QLineEdit *sujet = m_ui->SujetEnCours->lineEdit();
    m_ui->TextMot->setMaxLength(std::numeric_limits<int>::max());
    connect(m_ui->TextMot, &QLineEdit::textEdited, this, &GlossaireForm::putInCapitals);
    connect(m_ui->TextMot, &QLineEdit::textChanged, this, &GlossaireForm::updateButtons);
    connect(m_ui->TextMot, &QLineEdit::returnPressed, this, &GlossaireForm::motEntered);
    connect(sujet, &QLineEdit::textChanged, this, &GlossaireForm::updateButtons);
    connect(sujet, &QLineEdit::returnPressed, this, &GlossaireForm::entryEntered);
    m_ui->TextDefinition->installEventFilter(this);
    whenDoubleClicked(m_ui->TextDefinition, [this](int) { lookUpDefinition(); });
}

void GlossaireForm::connectButtons()
{
    connect(m_ui->ListeSujet, &QComboBox::activated, this, &GlossaireForm::sujetChosen);
    connect(m_ui->ListeGlossaire, &RecordView::chosen, this, &GlossaireForm::termeChosen);
    // Also when it is selected already, but not in the fields.
    connect(m_ui->ListeGlossaire, &QListView::clicked, this, &GlossaireForm::termeChosen);
    connect(m_ui->ListeGlossaire, &RecordView::chosenAgain, this, [this] { // drops a wrong edit
        if (m_loaded && m_ui->ListeGlossaire->selected() == m_loaded && hasPendingEntry() && mayDropEntry())
            load(m_loaded);
    });
    connect(m_ui->ListeGlossaire, &RecordView::deletePressed, this, &GlossaireForm::removeSelected);
    connect(m_ui->ListeGlossaire, &RecordView::characterTyped, this, [this](QChar character) {
        if (character.isLetterOrNumber())
            SelectionneTermeLettre(character.toUpper());
        else
            QApplication::beep();
    });
    connect(m_ui->NouveauTerme, &QPushButton::clicked, this, [this] {
        if (mayDropEntry()) {
            const QString sujet = m_ui->SujetEnCours->currentText();
            load({});
            m_ui->SujetEnCours->setEditText(sujet); // the next term goes there, too
            m_ui->TextMot->setFocus();
        }
    });
    takeDoubleClickAsOne(m_ui->AjoutGlossaire);
    connect(m_ui->AjoutGlossaire, &QPushButton::clicked, this, &GlossaireForm::add);
    connect(m_ui->ModifGlossaire, &QPushButton::clicked, this, &GlossaireForm::askAndModify);
    connect(m_ui->EffaceGlossaire, &QPushButton::clicked, this, [this] {
        removeSelected();
        if (!m_ui->EffaceGlossaire->isEnabled()) // it would take the keyboard with it
            m_ui->TextMot->setFocus();
    });
}

void GlossaireForm::connectDocument()
{
    const GlossaireDocument *document = &glossaire();
    showPath(*m_ui->TitreGlossaire);

    connect(document, &GlossaireDocument::sujetsChanged, this, &GlossaireForm::showSujets);
    connect(document, &GlossaireDocument::termeAdded, this, &GlossaireForm::termeChanged);
    connect(document, &GlossaireDocument::termeChanged, this, &GlossaireForm::termeChanged);
    connect(document, &GlossaireDocument::termeRemoved, this, &GlossaireForm::termeChanged);
    connect(document, &GlossaireDocument::reset, this, [=, this] {
        const QStringList sujets = document->sujets();
        showSujets();
        showSujet(sujets.contains(m_sujet) ? m_sujet : sujets.value(0));
        followDocument();
    });
    connect(&session(), &Session::optionsChanged, this, &GlossaireForm::updateCounts);
}

void GlossaireForm::serveMenus()
{
    const auto hasSujet = [this] { return !m_sujet.isEmpty(); };
    serve(
        Command::MenuGlossRenommeSujet, [this] { renameSujet(); }, hasSujet);
    serve(
        Command::MenuGlossSupprimeSujet, [this] { removeSujet(); }, hasSujet);
    const auto search
        = [this] { showGlossaireSearch(glossaire(), *this, [this](RecordId id) { showTerme(id); }); };
    serve(Command::MenuGlossRechercheMot, search);
    serve(Command::PushSearch, search);
    serve(Command::MenuBaseImprimer, [this] {
        showGlossairePrint(
            GlossaireDocumentSource(glossaire()), m_sujet, exportContext(session(), Kind::Glossaire));
    });
    serve(Command::MenuBaseExporter, [this] {
        showGlossaireExport(GlossaireDocumentSource(glossaire()), exportContext(session(), Kind::Glossaire));
    });
}

// --- Subjects

void GlossaireForm::showSujets()
{
    const QStringList sujets = glossaire().sujets();
    m_ui->ListeSujet->clear();
    m_ui->ListeSujet->addItems(sujets);
    m_ui->ListeSujet->setCurrentIndex(int(sujets.indexOf(m_sujet)));
    m_ui->SujetEnCours->setEntries(sujets);
    updateCounts();
}

void GlossaireForm::showSujet(const QString &sujet)
{
    BusyScope busy;
    m_sujet = sujet;
    m_ui->ListeSujet->setCurrentIndex(m_ui->ListeSujet->findText(sujet));
    RecordView *list = m_ui->ListeGlossaire;
    list->setRecords(sujet.isEmpty() ? std::vector<RecordId>() : glossaire().termesOf(sujet));
    list->select(m_loaded);
    list->setStatusTip(
        "La liste des Termes du Glossaire sur le Sujet " + (sujet.isEmpty() ? "en cours." : sujet));
    updateCounts();
    updateButtons();
    emit commandsChanged();
}

void GlossaireForm::sujetChosen()
{
    const QString sujet = m_ui->ListeSujet->currentText();
    if (sujet == m_sujet)
        return;
    if (m_loaded && !mayDropEntry()) {
        m_ui->ListeSujet->setCurrentIndex(m_ui->ListeSujet->findText(m_sujet));
        return;
    }
    const QString before = m_sujet;
    showSujet(sujet);
    if (m_loaded || !hasPendingEntry()) {
        load({});
    } else {
        // A new term that is being typed goes to the subject just chosen, unless it has one of its own.
        m_shown.sujet = sujet;
        if (m_ui->SujetEnCours->currentText() == before)
            m_ui->SujetEnCours->setEditText(sujet);
    }
}

void GlossaireForm::updateCounts()
{
    m_ui->NombreSujet->setText(QString::number(glossaire().sujetCount()));
    m_ui->NombreMot->setText(QString::number(m_ui->ListeGlossaire->count()));
    m_ui->NombreMot->setVisible(session().options().showTermCount);
}

// --- The term in the fields

// Shows a term, or clears the fields for a new one.
void GlossaireForm::load(std::optional<RecordId> id)
{
    m_loaded = id;
    m_shown = id ? glossaire().terme(*id) : TermeGlossaire{ {}, {}, m_sujet };
    setFields(m_shown);
    m_ui->ListeGlossaire->select(id);
    updateButtons();
}

void GlossaireForm::setFields(const TermeGlossaire &terme)
{
    m_ui->TextMot->setText(terme.mot);
    m_ui->TextMot->setCursorPosition(0);
    m_ui->SujetEnCours->setEditText(terme.sujet);
    m_ui->SujetEnCours->lineEdit()->setCursorPosition(0);
    m_ui->TextDefinition->setPlainText(terme.definition.text());
    m_ui->TextDefinition->document()->setModified(terme.definition != m_shown.definition);
}

TermeGlossaire GlossaireForm::entered() const
{
    const QTextDocument *definition = m_ui->TextDefinition->document();
    return { oneLine(m_ui->TextMot->text()),
        definition->isModified() ? editorText(*definition) : m_shown.definition,
        oneLine(m_ui->SujetEnCours->currentText()) };
}

bool GlossaireForm::hasPendingEntry() const
{
    const TermeGlossaire terme = entered();
    // Where a new term would go is no entry by itself.
    return terme.mot != m_shown.mot || terme.definition != m_shown.definition
        || (m_loaded && terme.sujet != m_shown.sujet);
}

// Another word is another term; another subject or definition changes the one that the fields came from.
bool GlossaireForm::isSameTerme() const
{
    return m_loaded && trimBlanks(entered().mot) == m_shown.mot;
}

bool GlossaireForm::applyPendingEntry()
{
    return isSameTerme() ? modify() : add();
}

// Whether the glossary has the term that the fields name.
bool GlossaireForm::isKnown() const
{
    return glossaire().find(m_ui->TextMot->text(), m_ui->SujetEnCours->currentText()).has_value();
}

void GlossaireForm::updateButtons()
{
    m_ui->AjoutGlossaire->setEnabled(!isKnown());
    m_ui->ModifGlossaire->setEnabled(m_loaded.has_value());
    m_ui->EffaceGlossaire->setEnabled(m_loaded && m_ui->ListeGlossaire->selected());
}

void GlossaireForm::termeChosen()
{
    const auto id = m_ui->ListeGlossaire->selected();
    if (id && id != m_loaded) {
        if (mayDropEntry())
            load(id);
        else
            m_ui->ListeGlossaire->select(m_loaded);
    }
    updateButtons();
}

void GlossaireForm::showTerme(RecordId id)
{
    if (!glossaire().contains(id))
        return;
    const bool isTyping = hasPendingEntry();
    if (const QString &sujet = glossaire().terme(id).sujet; sujet != m_sujet)
        showSujet(sujet);
    if (isTyping || id == m_loaded) {
        m_ui->ListeGlossaire->select(id);
    } else {
        leaveFieldsFor(*m_ui->ListeGlossaire);
        load(id);
    }
    m_ui->ListeGlossaire->reveal(id);
    updateButtons();
}

void GlossaireForm::termeChanged(RecordId id)
{
    m_ui->ListeGlossaire->follow(id, glossaire().contains(id) && glossaire().terme(id).sujet == m_sujet);
    updateCounts();
    if (id == m_loaded)
        followDocument();
    updateButtons();
}

// What the fields show has changed or gone, perhaps by another window: they follow, but for what was typed
// into them.
void GlossaireForm::followDocument()
{
    const TermeGlossaire before = m_shown;
    TermeGlossaire typed = entered();
    const bool isTyped = hasPendingEntry() || typed.sujet != before.sujet;
    const bool wasLoaded = m_loaded.has_value();
    // An inserted glossary may have put a term of its own in the place of this one.
    load(wasLoaded && !glossaire().contains(*m_loaded) ? glossaire().find(before.mot, before.sujet)
                                                       : m_loaded);
    if (!isTyped)
        return;
    if (m_loaded || !wasLoaded) {
        if (typed.mot == before.mot)
            typed.mot = m_shown.mot;
        if (typed.definition == before.definition)
            typed.definition = m_shown.definition;
        if (typed.sujet == before.sujet)
            typed.sujet = m_shown.sujet;
    }
    setFields(typed);
}

// --- Keys and the mouse

bool GlossaireForm::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_ui->TextDefinition && event->type() == QEvent::KeyPress) {
        const auto *key = static_cast<QKeyEvent *>(event);
        const bool isEnter = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
        if (isEnter && key->modifiers() == Qt::ControlModifier) {
            m_ui->TextDefinition->insertPlainText("\n");
            return true;
        }
        if (isEnter && !(key->modifiers() & Qt::ShiftModifier)) {
            entryEntered();
            return true;
        }
    }
    return DocumentWindow::eventFilter(watched, event);
}

void GlossaireForm::putInCapitals()
{
    QLineEdit *mot = m_ui->TextMot;
    const QString capitals = mot->text().toUpper();
    if (!session().options().termsInCapitals || capitals == mot->text())
        return;
    const auto position = mot->text().first(mot->cursorPosition()).toUpper().size();
    mot->setText(capitals);
    mot->setCursorPosition(int(position));
}

// Enter behind the word: shows the term when the list has it, else begins a new one.
void GlossaireForm::motEntered()
{
    if (m_ui->TextMot->text().isEmpty())
        return;
    const bool isLoadedOne = m_loaded && m_ui->TextMot->text() == m_shown.mot && m_shown.sujet == m_sujet;
    const auto known = isLoadedOne ? m_loaded : glossaire().find(m_ui->TextMot->text(), m_sujet);
    if (known && known != m_loaded) {
        const TermeGlossaire terme = entered();
        const bool onlyMotTyped = terme.definition == m_shown.definition && terme.sujet == m_shown.sujet;
        if (onlyMotTyped || mayDropEntry()) {
            load(known);
            m_ui->ListeGlossaire->reveal(*known);
        }
    } else if (!known) {
        emptyDefinition();
    }
    m_ui->TextDefinition->setFocus();
}

void GlossaireForm::emptyDefinition()
{
    const StoredText definition = entered().definition;
    const bool wasTyped = definition != m_shown.definition;
    if (definition.isEmpty() || (wasTyped && !mayDropEntry()))
        return;
    QTextCursor all(m_ui->TextDefinition->document()); // Undo brings it back
    all.select(QTextCursor::Document);
    all.removeSelectedText();
}

// Enter behind the definition or the subject.
void GlossaireForm::entryEntered()
{
    if (entered().definition.text().trimmed().isEmpty())
        m_ui->TextDefinition->setFocus(); // still to be typed
    else if (isSameTerme())
        askAndModify();
    else
        add();
}

void GlossaireForm::SelectionneTermeLettre(QChar letter)
{
    MainMsg("Recherche en cours...");
    const std::vector<RecordId> &termes = m_ui->ListeGlossaire->records();
    const auto found = std::find_if(termes.begin(), termes.end(), [&](RecordId id) {
        const QChar first = glossaire().terme(id).mot.front();
        return first.toUpper() == letter || first.toLower() == letter;
    });
    if (found == termes.end()) {
        MainMsg("Aucun Terme, du Sujet courant, ne commence par la lettre <" + QString(letter) + "> ");
        return;
    }
    const RecordId id = *found;
    m_ui->ListeGlossaire->select(id);
    m_ui->ListeGlossaire->reveal(id);
    termeChosen();
    MainMsg("Terme trouvé.");
}

// Selects the term that a double-clicked word names, in the subject on show. The fields stay as they are.
void GlossaireForm::lookUpDefinition()
{
    const QTextCursor word = m_ui->TextDefinition->textCursor();
    if (trimBlanks(word.selectedText()).isEmpty())
        return;
    const QString clicked
        = wordAround(editorText(*word.document()), word.selectionStart(), word.selectionEnd());
    const auto id = lookUpInSujet(word.selectedText(), glossaire(), m_sujet, clicked);
    if (!id) {
        InfoMessage("Terme <" + word.selectedText().toUpper() + "> non référencé dans le sujet en cours.");
        return;
    }
    m_ui->ListeGlossaire->select(id);
    m_ui->ListeGlossaire->reveal(*id);
    updateButtons();
}

// --- Adding, modifying, deleting

// The fields as they can be stored. Nothing when they cannot, which tells the user.
std::optional<TermeGlossaire> GlossaireForm::checkedEntry(std::optional<RecordId> replaced)
{
    TermeGlossaire terme = entered();
    if (trimBlanks(terme.mot).isEmpty())
        return refuse("Vous devez saisir obligatoirement le nom du terme à ajouter.", m_ui->TextMot);
    if (terme.definition.text().trimmed().isEmpty())
        return refuse(
            "Vous devez saisir obligatoirement la définition du terme à ajouter.", m_ui->TextDefinition);
    // A glossary may hold a term twice; either can still get another definition.
    const bool keepsItsName = replaced && terme.mot == m_shown.mot && terme.sujet == m_shown.sujet;
    const auto holder = glossaire().find(terme.mot, terme.sujet);
    if (holder && holder != replaced && !keepsItsName)
        return refuse("Ajout impossible, le terme est déjà inscrit dans la liste.", m_ui->TextMot);
    return terme;
}

// Selects the term in the list, and clears the fields for the next one.
void GlossaireForm::entryStored(RecordId id)
{
    if (const QString &sujet = glossaire().terme(id).sujet; sujet != m_sujet)
        showSujet(sujet);
    load({});
    m_ui->ListeGlossaire->select(id);
    m_ui->ListeGlossaire->reveal(id);
    updateButtons();
    m_ui->TextMot->setFocus();
}

bool GlossaireForm::add()
{
    const auto terme = checkedEntry({});
    if (!terme)
        return false;
    BusyScope busy;
    const auto id = glossaire().add(*terme);
    if (id)
        entryStored(*id);
    return id.has_value();
}

bool GlossaireForm::modify()
{
    const auto terme = checkedEntry(m_loaded);
    if (!terme)
        return false;
    BusyScope busy;
    const RecordId id = *m_loaded;
    const bool done = glossaire().replace(id, *terme);
    if (done)
        entryStored(id);
    return done;
}

void GlossaireForm::askAndModify()
{
    if (checkedEntry(m_loaded)
        && confirmed("Confirmez-vous la modification du Terme <" + m_shown.mot + "> ?"))
        modify();
}

void GlossaireForm::removeSelected()
{
    const auto id = m_ui->ListeGlossaire->selected();
    if (!id || (id == m_loaded && !mayDropEntry())
        || !confirmed(
            "Confirmez-vous la suppression  du terme <" + glossaire().terme(*id).mot + "> ?", Answer::No))
        return;
    BusyScope busy;
    if (id == m_loaded)
        load({});
    glossaire().remove(*id);
}

// --- Menu entries

void GlossaireForm::renameSujet()
{
    const auto name = askNewName("label", "Sujet", m_sujet, glossaire().sujets());
    if (!name)
        return;
    BusyScope busy;
    const QString before = std::exchange(m_sujet, *name);
    glossaire().renameSujet(before, *name);
}

void GlossaireForm::removeSujet()
{
    const bool losesLoaded = m_loaded && glossaire().terme(*m_loaded).sujet == m_sujet;
    if ((losesLoaded && !mayDropEntry())
        || !confirmed(
            "Confirmez-vous la suppression  du Sujet <" + m_sujet + "> ainsi que tous les Termes associés ?",
            Answer::No))
        return;
    BusyScope busy;
    if (losesLoaded)
        load({});
    glossaire().removeSujet(m_sujet);
}

} // namespace velmo
