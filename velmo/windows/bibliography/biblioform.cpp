#include "velmo/windows/bibliography/biblioform.h"

#include "common/core/settings.h"
#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"
#include "common/documents/bibliography/referencerenderer.h"
#include "common/documents/lookup.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/groupchoice.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/windows/voirdata.h"
#include "ui_biblioform.h"
#include "velmo/exchange/biblioexchange.h"
#include "velmo/searchprint/bibliosearch.h"
#include "velmo/searchprint/printbiblio.h"

#include <QClipboard>
#include <QRegularExpressionValidator>
#include <QTextCursor>
#include <limits>

namespace velmo
{

namespace
{

// What the user may type; a longer description that a file brings stays whole.
constexpr int maxDescriptionLength = 255;

const QString selectionQuestion
    = "Attention vous sélectionnez d'une nouvelle référence sans avoir enregistrer les modifications "
      "précédentes : bouton \"Modifier\". Souhaitez-vous tout de même continuer ?";

const QRegularExpression yearNumber("^[0-9]{0,4}$");

// "Non défini" stands among the models.
QStringList modeleChoices(const ModelesReference &modeles)
{
    QStringList names = modeles.names();
    names.insert(std::upper_bound(names.begin(), names.end(), modeleNonDefini, frenchLess), modeleNonDefini);
    return names;
}

// Without the title, which nameForKey() would fall back on: the author may not be typed yet.
const QString &nameOf(const ReferenceBiblio &reference)
{
    return trimBlanks(reference.norme).isEmpty() ? reference.auteurs : reference.norme;
}

QString keySource(const ReferenceBiblio &reference)
{
    return keyWithoutLetter(nameOf(reference), reference.annee);
}

} // namespace

BiblioForm::BiblioForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Biblio, parent)
    , m_ui(std::make_unique<Ui::BiblioForm>())
    , m_year(new QRegularExpressionValidator(yearNumber, this))
{
    m_ui->setupUi(this);
    m_fields = {
        { m_ui->TextRef, &ReferenceBiblio::reference },
        { m_ui->TextAuteur->lineEdit(), &ReferenceBiblio::auteurs },
        { m_ui->TextNorme, &ReferenceBiblio::norme },
        { m_ui->TextTitre, &ReferenceBiblio::titre },
        { m_ui->TextRevue->lineEdit(), &ReferenceBiblio::revue },
        { m_ui->TextEdition->lineEdit(), &ReferenceBiblio::edition },
        { m_ui->TextPays, &ReferenceBiblio::pays },
        { m_ui->TextVolume, &ReferenceBiblio::volume },
        { m_ui->TextDate, &ReferenceBiblio::date },
        { m_ui->TextPage, &ReferenceBiblio::pages },
        { m_ui->MaskedAnnee, &ReferenceBiblio::annee },
        { m_ui->TextISBN, &ReferenceBiblio::isbn },
        { m_ui->TextMotsCles, &ReferenceBiblio::motsCles },
    };
    listReferences(*m_ui->ListBibliographique, biblio());
    makePale(*m_ui->ListBibliographique);

    connectFields();
    connectButtons();
    connectDocument();
    serveMenus();
    chooseLastTheme();
    load({});
    m_ui->TextAuteur->setFocus();
}

BiblioForm::~BiblioForm()
{
    keepTheme(); // the document outlives its window
}

void BiblioForm::connectFields()
{
    for (const Field &field : m_fields)
        field.edit->setMaxLength(std::numeric_limits<int>::max());

    // Enter goes on to the next field.
    const std::pair<QLineEdit *, QWidget *> steps[] = {
        { m_ui->TextAuteur->lineEdit(), m_ui->TextTitre },
        { m_ui->TextNorme, m_ui->TextTitre },
        { m_ui->TextTitre, m_ui->TextRevue },
        { m_ui->TextRevue->lineEdit(), m_ui->TextEdition },
        { m_ui->TextEdition->lineEdit(), m_ui->TextPays },
        { m_ui->TextPays, m_ui->TextVolume },
        { m_ui->TextVolume, m_ui->TextDate },
        { m_ui->TextDate, m_ui->TextPage },
        { m_ui->TextPage, m_ui->MaskedAnnee },
        { m_ui->MaskedAnnee, m_ui->TextRef },
        { m_ui->TextISBN, m_ui->TextDescription },
    };
    for (const auto &[from, to] : steps)
        connect(from, &QLineEdit::returnPressed, to, qOverload<>(&QWidget::setFocus));

    for (QLineEdit *edit : { m_ui->TextAuteur->lineEdit(), m_ui->TextNorme, m_ui->MaskedAnnee })
        connect(edit, &QLineEdit::editingFinished, this, &BiblioForm::suggestKey);
    const std::pair<ChoiceBox *, QString ReferenceBiblio::*> choices[] = {
        { m_ui->TextAuteur, &ReferenceBiblio::auteurs },
        { m_ui->TextRevue, &ReferenceBiblio::revue },
        { m_ui->TextEdition, &ReferenceBiblio::edition },
    };
    for (const auto &[box, value] : choices)
        box->aboutToChoose = [this, box = box, value = value] { fillChoices(box, value); };

    QPlainTextEdit *description = m_ui->TextDescription;
    whenDoubleClicked(description, [this](int) { lookUpDescription(); });
    connect(description->document(), &QTextDocument::contentsChange, this, [this](int at, int, int added) {
        m_insertedFrom = at;
        m_insertedTo = at + added;
    });
    connect(description, &QPlainTextEdit::textChanged, this, &BiblioForm::limitDescription);
}

void BiblioForm::connectButtons()
{
    connect(m_ui->TextMotsCles, &QLineEdit::textChanged, this, [this](const QString &words) {
        m_ui->SaisieMotsCles->setToolTip(words.isEmpty() ? "" : "<qt>" + words.toHtmlEscaped() + "</qt>");
    });
    connect(m_ui->SaisieMotsCles, &QToolButton::clicked, this, &BiblioForm::enterMotsCles);
    connect(m_ui->ListeTheme, &QComboBox::activated, this, &BiblioForm::themeChosen);
    connect(m_ui->ListeTheme->lineEdit(), &QLineEdit::returnPressed, this, &BiblioForm::add);
    connect(m_ui->ListBibliographique, &RecordView::chosen, this, &BiblioForm::referenceChosen);
    connect(m_ui->ListBibliographique, &RecordView::chosenAgain, this, [this] { // drops a wrong edit
        if (hasPendingEntry() && mayDropEntry(selectionQuestion))
            load(m_loaded);
    });
    connect(m_ui->ListBibliographique, &RecordView::deletePressed, this, &BiblioForm::removeSelected);
    takeDoubleClickAsOne(m_ui->AjoutBiblio);
    connect(m_ui->AjoutBiblio, &QPushButton::clicked, this, &BiblioForm::add);
    connect(m_ui->ModifBiblio, &QPushButton::clicked, this, &BiblioForm::modify);
    connect(m_ui->SupprimeBiblio, &QPushButton::clicked, this, [this] {
        removeSelected();
        if (!m_ui->SupprimeBiblio->isEnabled()) // it would take the keyboard with it
            m_ui->TextAuteur->setFocus();
    });
}

void BiblioForm::connectDocument()
{
    const BiblioDocument *document = &biblio();
    showPath(*m_ui->TitreBiblio);

    connect(document, &BiblioDocument::themesChanged, this, &BiblioForm::showThemes);
    connect(document, &BiblioDocument::referenceAdded, this, &BiblioForm::referenceChanged);
    connect(document, &BiblioDocument::referenceChanged, this, &BiblioForm::referenceChanged);
    connect(document, &BiblioDocument::referenceRemoved, this, &BiblioForm::referenceChanged);
    connect(document, &BiblioDocument::reset, this, [=, this] {
        showThemes();
        const QString theme = m_ui->ListeTheme->currentText();
        const bool isTyped = theme != m_shown.theme;
        showTheme(document->hasTheme(m_theme) ? m_theme : document->themes().value(0));
        if (isTyped)
            m_ui->ListeTheme->setEditText(theme);
        if (m_loaded)
            followDocument();
    });

    connect(document, &BiblioDocument::modeleRenamed, this, [this](const QString &from, const QString &to) {
        if (m_ui->ListeModele->currentText() == from) // chosen, and not yet stored
            setModele(to);
    });
    connect(&session(), &Session::modelesChanged, this, [this] {
        const QStringList choices = modeleChoices(session().modeles());
        const QString chosen = m_ui->ListeModele->currentText();
        // A reference keeps the name of a model that has gone; a new one does not begin with it.
        setModele(m_loaded || choices.contains(chosen) ? chosen : choices.first());
    });
    connect(&session(), &Session::optionsChanged, this, &BiblioForm::updateCounts);
    connect(&session(), &Session::savingSettings, this, &BiblioForm::keepTheme);
}

void BiblioForm::serveMenus()
{
    const auto hasTheme = [this] { return !m_theme.isEmpty(); };
    const auto isShown = [this] { return m_loaded.has_value(); };
    serve(Command::MenuBiblioNouvelleRef, [this] { newReference(); });
    serve(
        Command::MenuBiblioRenommeTheme, [this] { renameTheme(); }, hasTheme);
    serve(
        Command::MenuBiblioSupprimeTheme, [this] { removeTheme(); }, hasTheme);
    serve(
        Command::MenuBiblioCopierRefAvec, [this] { copyWithModele(); }, isShown);
    serve(
        Command::MenuBiblioCopierRefSans, [this] { copyWithoutModele(); }, isShown);
    const auto search
        = [this] { showBiblioSearch(session(), *this, [this](RecordId id) { showReference(id); }); };
    serve(Command::MenuBiblioRechercheRef, search);
    serve(Command::PushSearch, search);
    serve(Command::MenuBaseImprimer, [this] { showBiblioPrint(session()); });
    serve(Command::MenuBaseExporter, [this] { showBiblioExport(session()); });
}

// --- Themes

void BiblioForm::chooseLastTheme()
{
    showThemes();
    const QStringList themes = biblio().themes();
    const int last = session().settings().iGetIniInt("BiblioOption", "theme_bib", 0);
    showTheme(themes.value(last, themes.value(0)));
}

// The settings know a theme by its place in the list, and a theme without references will not be there
// when the file is read again.
void BiblioForm::keepTheme() const
{
    QStringList themes = biblio().themes();
    themes.removeIf([this](const QString &theme) { return biblio().referenceCount(theme) == 0; });
    session().settings().PutIniInt("BiblioOption", "theme_bib", std::max(0, int(themes.indexOf(m_theme))));
}

void BiblioForm::showThemes()
{
    m_ui->ListeTheme->setEntries(biblio().themes());
    updateCounts();
}

void BiblioForm::showTheme(const QString &theme)
{
    BusyScope busy;
    m_theme = theme;
    if (!m_loaded)
        m_shown.theme = theme; // where a new reference goes
    m_ui->ListeTheme->setCurrentIndex(m_ui->ListeTheme->findText(theme, Qt::MatchExactly));
    m_ui->ListeTheme->setEditText(theme);
    RecordView *list = m_ui->ListBibliographique;
    list->setRecords(theme.isEmpty() ? std::vector<RecordId>() : biblio().referencesOfTheme(theme));
    list->select(m_loaded);
    updateCounts();
    emit commandsChanged();
}

void BiblioForm::themeChosen()
{
    const QString theme = m_ui->ListeTheme->currentText();
    if (theme == m_theme)
        return;
    if (m_loaded) {
        const QString before = std::exchange(m_shown.theme, theme); // choosing is not typing
        if (!mayDropEntry()) {
            m_shown.theme = before;
            m_ui->ListeTheme->setCurrentIndex(m_ui->ListeTheme->findText(m_theme, Qt::MatchExactly));
            return;
        }
        // The fields stay, also what has been given up there: the same work may go to this theme, too.
        m_shown = entered();
        setLoaded({});
    }
    showTheme(theme);
    // A new reference that is being typed goes to the theme just chosen, with a key that is free there.
    if (!m_madeKey.isEmpty() && m_ui->TextRef->text() == m_madeKey) {
        m_keySource = {};
        suggestKey();
    }
}

void BiblioForm::updateCounts()
{
    m_ui->NombreTheme->setText(QString::number(biblio().themeCount()));
    m_ui->NombreRef->setText(QString::number(m_ui->ListBibliographique->count()));
    m_ui->NombreRef->setVisible(session().options().showReferenceCount);
}

// --- The reference in the fields

void BiblioForm::setLoaded(std::optional<RecordId> id)
{
    m_loaded = id;
    m_ui->ListBibliographique->select(id);
    m_ui->ModifBiblio->setEnabled(id.has_value());
    m_ui->SupprimeBiblio->setEnabled(id.has_value());
    emit commandsChanged();
}

// Shows a reference, or clears the fields for a new one.
void BiblioForm::load(std::optional<RecordId> id)
{
    if (id) {
        m_shown = biblio().reference(*id);
    } else {
        m_shown = {};
        m_shown.theme = m_theme;
        m_shown.modele = modeleChoices(session().modeles()).first();
    }
    setFields(m_shown);
    m_keySource = keySource(entered());
    m_madeKey.clear();
    setLoaded(id);
}

void BiblioForm::setFields(const ReferenceBiblio &reference)
{
    for (const Field &field : m_fields) {
        field.edit->setText(reference.*field.value);
        field.edit->setCursorPosition(0);
    }
    // Only digits are typed; but a year that a file brings may be anything, and can be edited as such.
    m_ui->MaskedAnnee->setValidator(yearNumber.match(reference.annee).hasMatch() ? m_year : nullptr);
    m_ui->TextDescription->setPlainText(reference.description);
    m_ui->TextDescription->document()->setModified(reference.description != m_shown.description);
    setModele(reference.modele);
    m_ui->ListeTheme->setEditText(reference.theme);
}

// A reference may name a model that is unknown here: it keeps that name until the user chooses another.
void BiblioForm::setModele(const QString &name)
{
    QStringList names = modeleChoices(session().modeles());
    if (!names.contains(name))
        names << name;
    m_ui->ListeModele->clear();
    m_ui->ListeModele->addItems(names);
    m_ui->ListeModele->setCurrentIndex(int(names.indexOf(name)));
}

ReferenceBiblio BiblioForm::entered() const
{
    ReferenceBiblio reference = m_shown;
    for (const Field &field : m_fields)
        reference.*field.value = oneLine(field.edit->text());
    if (m_ui->TextDescription->document()->isModified())
        reference.description = editorText(*m_ui->TextDescription->document());
    reference.modele = m_ui->ListeModele->currentText();
    const QString theme = trimBlanks(oneLine(m_ui->ListeTheme->currentText()));
    reference.theme = theme.isEmpty() ? m_theme : theme;
    return reference;
}

bool BiblioForm::hasPendingEntry() const
{
    ReferenceBiblio reference = entered();
    if (!m_loaded) {
        // Where and how a new reference would go is no entry by itself, nor is the key proposed for it.
        reference.theme = m_shown.theme;
        reference.modele = m_shown.modele;
        if (reference.reference == m_madeKey)
            reference.reference = m_shown.reference;
    }
    return reference != m_shown;
}

bool BiblioForm::applyPendingEntry()
{
    const ReferenceBiblio typed = entered();
    const bool isSameWork = m_loaded && trimBlanks(typed.auteurs) == m_shown.auteurs
        && trimBlanks(typed.titre) == m_shown.titre;
    return isSameWork ? modify() : add();
}

void BiblioForm::referenceChosen()
{
    const auto id = m_ui->ListBibliographique->selected();
    if (id == m_loaded)
        return;
    if (mayDropEntry(selectionQuestion))
        load(id);
    else
        m_ui->ListBibliographique->select(m_loaded);
}

bool BiblioForm::showReference(RecordId id)
{
    if (!biblio().contains(id))
        return false;
    if (id != m_loaded) {
        if (!mayDropEntry())
            return false;
        leaveFieldsFor(*m_ui->ListBibliographique);
        load({});
        if (const QString &theme = biblio().reference(id).theme; theme != m_theme)
            showTheme(theme);
        load(id);
    }
    m_ui->ListBibliographique->reveal(id);
    return true;
}

void BiblioForm::referenceChanged(RecordId id)
{
    m_ui->ListBibliographique->follow(id, biblio().contains(id) && biblio().reference(id).theme == m_theme);
    updateCounts();
    if (id == m_loaded)
        followDocument();
}

// The reference on show has changed or gone, perhaps by another window: the fields follow, but for what was
// typed into them.
void BiblioForm::followDocument()
{
    const ReferenceBiblio before = m_shown;
    ReferenceBiblio typed = entered();
    const bool isTyped = hasPendingEntry();
    const bool exists = biblio().contains(*m_loaded);
    load(exists ? m_loaded : std::nullopt);
    if (!isTyped)
        return;
    if (exists) {
        const auto follow = [&](QString ReferenceBiblio::*value) {
            if (typed.*value == before.*value)
                typed.*value = m_shown.*value;
        };
        for (const Field &field : m_fields)
            follow(field.value);
        for (const auto value :
            { &ReferenceBiblio::description, &ReferenceBiblio::modele, &ReferenceBiblio::theme })
            follow(value);
    }
    setFields(typed);
}

// A key stays as it is as long as what it is made from does. One that was not made here, which texts may cite
// already, does not follow the letter case of the author.
void BiblioForm::suggestKey()
{
    const ReferenceBiblio reference = entered();
    const QString source = keySource(reference);
    const bool isMadeHere = m_ui->TextRef->text() == m_madeKey;
    if (source.compare(m_keySource, isMadeHere ? Qt::CaseSensitive : Qt::CaseInsensitive) == 0)
        return;
    m_keySource = source;
    m_madeKey = biblio().newKey(nameOf(reference), reference.annee, reference.theme, m_loaded.value_or(-1));
    m_ui->TextRef->setText(m_madeKey);
}

// Proposes the values of all references, or only of those that the user has entered.
void BiblioForm::fillChoices(ChoiceBox *box, QString ReferenceBiblio::*value)
{
    if (session().options().fillChoiceLists) {
        BusyScope busy("Initialisation des listes : auteurs, revues et éditions...");
        box->setEntries(biblio().valuesOf(value));
        return;
    }
    QSet<QString> values;
    for (const RecordId id : m_entered)
        if (biblio().contains(id))
            values.insert(biblio().reference(id).*value);
    values.remove(QString());
    box->setEntries(inFrenchOrder(values.values()));
}

// Takes back as much of the last insertion as is too long; what stood there before stays.
void BiblioForm::limitDescription()
{
    QTextDocument *document = m_ui->TextDescription->document();
    if (document->isRedoAvailable()) // Undo steps through what was refused
        return;
    const QString text = editorText(*document);
    const auto limit = std::max(qsizetype(maxDescriptionLength), m_shown.description.size());
    if (trimBlanks(text).size() <= limit)
        return;
    const auto to = std::min(qsizetype(m_insertedTo), text.size());
    auto from = std::max(qsizetype(m_insertedFrom), to - (text.size() - limit));
    if (from >= to)
        return;
    if (from > 0 && text[from].isLowSurrogate())
        --from;
    QTextCursor excess(document);
    excess.joinPreviousEditBlock();
    excess.setPosition(int(from));
    excess.setPosition(int(to), QTextCursor::KeepAnchor);
    excess.removeSelectedText();
    excess.endEditBlock();
    InfoMessage("Nombre de caractères maximum atteint, insertion d'un nouveau caractère impossible.");
}

void BiblioForm::enterMotsCles()
{
    const auto words
        = GetDialogSaisie("Saisissez les mots clés associés à la référence :", m_ui->TextMotsCles->text());
    if (words)
        m_ui->TextMotsCles->setText(*words);
}

void BiblioForm::lookUpDescription()
{
    const QTextCursor word = m_ui->TextDescription->textCursor();
    const QString text = editorText(*word.document());
    const int start = word.selectionStart(), end = word.selectionEnd();
    const LookupResult result = RechercheDefinitionSelection(
        text, start, end, session().glossaire(), &biblio(), true, wordAround(text, start, end));
    if (result.found())
        showTextWindow(result.text);
    else if (!result.message.isEmpty())
        InfoMessage(result.message);
}

// --- Adding, modifying, deleting

// The fields as they can be stored, with a key that is free but for the reference they replace. Nothing
// when they cannot, which tells the user.
std::optional<ReferenceBiblio> BiblioForm::checkedEntry(std::optional<RecordId> replaced)
{
    suggestKey();
    ReferenceBiblio reference = entered();
    const QString &name = nameOf(reference);
    if (trimBlanks(name).isEmpty())
        return refuse("Vous devez saisir le nom de l'auteur ou le nom de la norme.", m_ui->TextAuteur);
    if (trimBlanks(reference.titre).isEmpty())
        return refuse("Vous devez saisir obligatoirement le titre de la référence.", m_ui->TextTitre);
    const auto isTaken = [&] {
        const auto holder = biblio().find(reference.reference, reference.theme);
        return holder && holder != replaced;
    };
    if (isTaken())
        reference.reference = biblio().newKey(name, reference.annee, reference.theme, replaced.value_or(-1));
    if (isTaken())
        return refuse("La référence existe déjà vous devez la modifier pour l'insérer", m_ui->TextRef);
    return reference;
}

bool BiblioForm::add()
{
    const auto reference = checkedEntry({});
    if (!reference)
        return false;
    BusyScope busy;
    const auto id = biblio().add(*reference);
    if (!id)
        return false;
    m_entered.insert(*id);
    load({});
    if (const QString &theme = biblio().reference(*id).theme; theme != m_theme)
        showTheme(theme);
    m_ui->ListBibliographique->reveal(*id);
    m_ui->TextAuteur->setFocus();
    return true;
}

bool BiblioForm::modify()
{
    if (!m_loaded)
        return false;
    const RecordId id = *m_loaded;
    const auto reference = checkedEntry(id);
    if (!reference)
        return false;
    BusyScope busy;
    if (!biblio().replace(id, *reference))
        return false;
    m_entered.insert(id);
    load(id);
    if (m_shown.theme != m_theme)
        showTheme(m_shown.theme);
    m_ui->ListBibliographique->reveal(id);
    return true;
}

void BiblioForm::removeSelected()
{
    const auto id = m_ui->ListBibliographique->selected();
    if (!id || !mayDropEntry())
        return;
    const ReferenceBiblio &reference = biblio().reference(*id);
    if (!confirmed("Confirmez-vous la suppression  de la référence <" + reference.reference + "> du thème <"
                + reference.theme + "> ?",
            Answer::No))
        return;
    const BusyScope busy;
    load({});
    biblio().remove(*id);
}

// --- Menu entries

void BiblioForm::newReference()
{
    if (!mayDropEntry("Attention vous initialisez les champs de saisie, sans enregistrer les modifications "
                      "précédentes : bouton \"Modifier\". Souhaitez-vous tout de même continuer ?"))
        return;
    const QString theme = entered().theme;
    load({});
    m_ui->ListeTheme->setEditText(theme); // the next reference goes there, too
    m_ui->TextAuteur->setFocus();
}

void BiblioForm::renameTheme()
{
    const auto name = askNewName("nom", "Thème", m_theme, biblio().themes());
    if (!name)
        return;
    BusyScope busy;
    const QString before = std::exchange(m_theme, *name);
    biblio().renameTheme(before, *name);
}

void BiblioForm::removeTheme()
{
    if (m_loaded && !mayDropEntry())
        return;
    if (!confirmed("Confirmez-vous la suppression  du Thème <" + m_theme
                + "> avec toutes ces références associées ?",
            Answer::No))
        return;
    BusyScope busy;
    if (m_loaded)
        load({});
    biblio().removeTheme(m_theme);
}

void BiblioForm::copyWithModele()
{
    BusyScope busy;
    const QString text = renderReference(
        biblio().reference(*m_loaded), session().modeles(), {}, RenderTarget::Text, { .description = true });
    QGuiApplication::clipboard()->setText(text);
    showTextWindow(text);
}

// The fields as they stand, a line each.
void BiblioForm::copyWithoutModele()
{
    const ReferenceBiblio reference = entered();
    QStringList lines;
    for (const Field &field : m_fields)
        lines << reference.*field.value;
    lines << reference.description;
    lines.removeIf([](const QString &line) { return trimBlanks(line).isEmpty(); });
    const QString text = lines.join('\n');
    QGuiApplication::clipboard()->setText(text);
    showTextWindow(text);
}

} // namespace velmo
