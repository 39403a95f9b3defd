#include "tarnel/shared/themedtab.h"

#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/leftfield.h"
#include "tarnel/core/documentsession.h"
#include "tarnel/core/labels.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/core/unavailable.h"
#include "tarnel/database/base.h"
#include "ui_themedtab.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QScopedValueRollback>
#include <QSignalBlocker>
#include <algorithm>

namespace tarnel
{

namespace
{

constexpr int longList = 2000; // shorter ones are read before anybody could notice

struct TabTexts {
    const char *themeBox, *elementList, *frame; // object names
    const char *listCaption, *frameCaption;
    const char *kind; // in the frame's help line
    const char *element, *theElement, *elements, *noElement; // in messages
};

const TabTexts &textsOf(Domain domain)
{
    static constexpr TabTexts texts[] = {
        { "ListeThemeBiblio", "ListeBibliographie", "ZoneSaisie_4",
            "Liste des références :", " Saisie et Modification d'une Référence ", "Bibliographique",
            "Bibliographique", "la Référence", "Références", "aucune Bibliographie" },
        { "ListeThemeGlossaire", "ListeGlossaire", "ZoneSaisie_5",
            "Liste des Termes :", " Saisie et Modification d'un Terme ", "Glossaire", "Terme", "le Terme",
            "Termes", "aucun Terme" },
        { "ListesThemes_3", "ListesDesElements_3", "ZoneSaisie_0", "Liste des Images :",
            " Saisie et Modification d'une Image ", "Image", "Image", "l'Image", "Images", "aucune Image" },
        { "ListesThemes_4", "ListesDesElements_4", "ZoneSaisie_1", "Liste des Sons :",
            " Saisie et Modification d'un Son ", "Son", "Son", "le Son", "Sons", "aucun Son" },
        { "ListesThemes_5", "ListesDesElements_5", "ZoneSaisie_2", "Liste des Films :",
            " Saisie et Modification d'un Film ", "Film", "Film", "le Film", "Films", "aucun Film" },
        { "ListesThemes_6", "ListesDesElements_6", "ZoneSaisie_3",
            "Liste des Fichiers :", " Saisie et Modification d'un Fichier ", "Fichier", "Fichier",
            "le Fichier", "Fichiers", "aucun Fichier" },
    };
    return texts[int(domain) - int(Domain::Bibliographie)];
}

// Keys and terms are sorted; media stand in the order in which they were added.
bool standsBefore(Domain domain, const Label &one, const Label &other)
{
    return isMedia(domain) ? one.id < other.id : labelLess(one, other);
}

struct Listing {
    std::vector<RecordId> order;
    QHash<RecordId, QString> texts;
};

Result<Listing> readListing(Base &base, Domain domain, RecordId theme)
{
    Result<Labels> labels = base.elements(domain).list(theme);
    if (!labels)
        return Result<Listing>::failed(labels.reason());
    std::ranges::sort(
        *labels, [domain](const Label &one, const Label &other) { return standsBefore(domain, one, other); });
    Listing listing;
    listing.texts.reserve(qsizetype(labels->size()));
    for (const Label &label : *labels) {
        listing.order.push_back(label.id);
        listing.texts.insert(label.id, label.text);
    }
    return listing;
}

Listing listingOf(Base &base, Domain domain, RecordId theme)
{
    if (theme == 0)
        return {};
    const auto read = [&] { return readListing(base, domain, theme); };
    const Result<int> count = base.elements(domain).countInTheme(theme);
    Result<Listing> listing = count && *count > longList ? whileWaiting("Lecture du Thème...", read) : read();
    const QString failure = "Erreur lors de l'initialisation d'affichage de la liste des ";
    return succeeded(listing, failure + textsOf(domain).elements) ? std::move(*listing) : Listing();
}

QString deletionQuestion(const QString &theme, int elements)
{
    const QString question = "Confirmez-vous la supression du Thème :\n" + theme;
    if (elements == 0)
        return question;
    if (elements == 1)
        return question + "\nIl contient 1 élément, qui sera supprimé avec lui.";
    return question + QString("\nIl contient %1 éléments, qui seront supprimés avec lui.").arg(elements);
}

} // namespace

ThemedTab::ThemedTab(DocumentSession &document, Domain domain)
    : m_document(document)
    , m_domain(domain)
    , m_ui(std::make_unique<Ui::ThemedTab>())
    , m_leftField(new LeftField(this))
{
    m_ui->setupUi(this);
    nameControls();
    elementList()->setOrder([this](RecordId id) { return elementText(id); },
        [this, domain](RecordId one, RecordId other) {
            return standsBefore(domain, { one, elementText(one) }, { other, elementText(other) });
        });
    themeBox()->setEditText(defaultTheme);
    connectControls();
}

ThemedTab::~ThemedTab() = default;

void ThemedTab::nameControls()
{
    const TabTexts &texts = textsOf(domain());
    const int firstCount = 2 * (int(domain()) - int(Domain::Bibliographie));
    themeBox()->setObjectName(texts.themeBox);
    elementList()->setObjectName(texts.elementList);
    m_ui->ThemeCount->setObjectName(QString("LabelNbre_%1").arg(firstCount));
    m_ui->ElementCount->setObjectName(QString("LabelNbre_%1").arg(firstCount + 1));
    m_ui->LabelElements->setText(texts.listCaption);
    entryFrame()->setObjectName(texts.frame);
    entryFrame()->setTitle(texts.frameCaption);
    entryFrame()->setStatusTip(QString("Zone de saisie et de consultation d'une référence ") + texts.kind);
}

void ThemedTab::connectControls()
{
    RecordView *list = elementList();
    connect(themeBox(), &QComboBox::currentIndexChanged, this, &ThemedTab::chooseTheme);
    // After typing, the entry that the user picks may be the one that Qt still calls current.
    connect(themeBox(), &QComboBox::activated, this, &ThemedTab::chooseTheme);
    connect(list, &RecordView::chosen, this, &ThemedTab::showChosen);
    connect(list, &RecordView::chosenAgain, this, &ThemedTab::showSelectedAgain);
    connect(list, &RecordView::characterTyped, list, [list](QChar letter) { list->keyboardSearch(letter); });
    connect(list, &QWidget::customContextMenuRequested, this, [this, list](const QPoint &place) {
        // After "Non" typing goes on in its field: its letters must not choose commands.
        const QModelIndex clicked = list->indexAt(place);
        if (!clicked.isValid() || list->selectionModel()->isSelected(clicked))
            emit contextMenuRequested(list->viewport()->mapToGlobal(place));
    });
    connect(&m_document, &DocumentSession::elementsChanged, this, [this](Domain changed) {
        if (changed == domain() && !m_announcing)
            reload();
    });
}

Base &ThemedTab::base() const
{
    return m_document.base();
}

RecordId ThemedTab::documentId() const
{
    return m_document.id();
}

QGroupBox *ThemedTab::entryFrame() const
{
    return m_ui->ZoneSaisie;
}

ChoiceBox *ThemedTab::themeBox() const
{
    return m_ui->Themes;
}

RecordView *ThemedTab::elementList() const
{
    return m_ui->Elements;
}

void ThemedTab::takeFocus()
{
    (m_left ? m_left.data() : elementList())->setFocus();
}

void ThemedTab::focusList()
{
    elementList()->setFocus();
}

void ThemedTab::hideEvent(QHideEvent *)
{
    m_left = focusWidget();
}

QString ThemedTab::typedTheme() const
{
    return trimBlanks(oneLine(themeBox()->currentText()));
}

std::optional<RecordId> ThemedTab::selectedElement() const
{
    return elementList()->selected();
}

bool ThemedTab::hasSelection() const
{
    return selectedElement().has_value();
}

bool ThemedTab::canSearch() const
{
    if (m_themes.empty())
        InfoMessage(QString("Recherche impossible %1 dans la base").arg(textsOf(domain()).noElement));
    return !m_themes.empty();
}

bool ThemedTab::mayReplaceTyping(const QString &text) const
{
    return mayLoseTyping(QString("afficher %1 : %2").arg(textsOf(domain()).theElement, text));
}

// Names what the user is about to do.
bool ThemedTab::mayLoseTyping(const QString &action) const
{
    if (!hasTypedChanges()
        || confirmed("Votre saisie n'est pas enregistrée et sera perdue.\nSouhaitez-vous tout de même "
                + action + " ?",
            Answer::No))
        return true;
    m_leftField->resume();
    return false;
}

QString ThemedTab::accessFailure() const
{
    return QString("Erreur lors de l'accès à un enregistrement ") + textsOf(domain()).element;
}

void ThemedTab::followReferencesIn(QPlainTextEdit *field)
{
    whenOnlyDoubleClicked(field, [this, field](int position) { fieldDoubleClicked(field, position); });
}

void ThemedTab::fieldDoubleClicked(QPlainTextEdit *field, int position)
{
    emit descriptionDoubleClicked(field, position);
}

void ThemedTab::readThemes()
{
    Result<Labels> themes = base().themes().list(documentId(), domain());
    if (!succeeded(themes))
        return;
    m_themes = std::move(*themes);
    std::ranges::sort(m_themes, labelLess);
    themeBox()->setEntries(labelTexts(m_themes));
}

int ThemedTab::placeOfTheme(RecordId theme) const
{
    const auto found = std::ranges::find(m_themes, theme, &Label::id);
    return found == m_themes.end() ? -1 : int(found - m_themes.begin());
}

RecordId ThemedTab::firstTheme() const
{
    return m_themes.empty() ? 0 : m_themes.front().id;
}

void ThemedTab::chooseTheme(int place)
{
    if (place >= 0)
        showTheme(m_themes[size_t(place)].id);
}

void ThemedTab::showTheme(RecordId theme)
{
    if (theme != 0 && placeOfTheme(theme) < 0)
        readThemes();
    if (theme != m_theme)
        listTheme(theme);
    showListedTheme();
}

void ThemedTab::listTheme(RecordId theme)
{
    Listing listing = listingOf(base(), domain(), theme);
    m_theme = theme;
    m_texts = std::move(listing.texts);
    elementList()->setRecords(std::move(listing.order));
    elementList()->select(m_shownElement);
    refreshFields();
    emit commandsChanged();
}

// What is typed over the listed theme's name, for an entry that belongs elsewhere.
QString ThemedTab::themeTypedOver() const
{
    const QString listed = m_theme == 0 ? defaultTheme : themeBox()->itemText(placeOfTheme(m_theme));
    return typedTheme() == trimBlanks(listed) ? QString() : typedTheme();
}

void ThemedTab::showListedTheme(const QString &typedOver)
{
    const int place = placeOfTheme(m_theme);
    const QSignalBlocker blocker(themeBox());
    themeBox()->setCurrentIndex(place);
    themeBox()->setEditText(typedOver.isEmpty() ? themeBox()->itemText(place) : typedOver);
    showCounts();
}

void ThemedTab::showCounts()
{
    m_ui->ThemeCount->setNum(int(m_themes.size()));
    m_ui->ElementCount->setNum(elementList()->count());
}

void ThemedTab::reload()
{
    reloadAt(m_theme);
}

// At the first theme when there is no such one.
void ThemedTab::reloadAt(RecordId theme)
{
    const QString shown = themeBox()->currentText(), typedOver = themeTypedOver();
    readThemes();
    listTheme(placeOfTheme(theme) >= 0 ? theme : firstTheme());
    showListedTheme(m_theme == 0 ? shown : typedOver);
    emit commandsChanged();
}

void ThemedTab::selectElement(RecordId id)
{
    elementList()->select(id);
    elementList()->reveal(id);
    showSelected();
}

// An element that cannot be read is not left selected: Modify would give it the fields of the one before.
void ThemedTab::showSelected()
{
    if (const auto id = selectedElement()) {
        showListedTheme(); // another one may have been typed and given up
        if (showFields(*id))
            m_shownElement = *id;
        else
            elementList()->select({});
    }
    emit commandsChanged();
}

void ThemedTab::showChosen(std::optional<RecordId> before)
{
    if (const auto id = selectedElement(); id && !mayReplaceTyping(elementText(*id)))
        elementList()->select(before);
    else
        showSelected();
}

void ThemedTab::showSelectedAgain()
{
    if (const auto id = selectedElement(); id && mayReplaceTyping(elementText(*id)))
        showSelected();
}

void ThemedTab::refreshFields()
{
    if (const auto id = selectedElement(); id && !hasTypedChanges())
        showFields(*id);
}

// Else Modify would give it what the fields hold next.
void ThemedTab::leaveElement()
{
    m_shownElement = 0;
    elementList()->select({});
    emit commandsChanged();
}

void ThemedTab::clearFields()
{
    if (!mayLoseTyping("vider les champs de saisie"))
        return;
    leaveElement();
    emptyFields();
}

bool ThemedTab::showElement(RecordId id)
{
    const auto found = base().elements(domain()).listed(id);
    if (!succeeded(found, accessFailure()) || !*found)
        return false;
    const ListedElement &element = **found;
    if (placeOfTheme(element.theme) < 0)
        readThemes();
    if (placeOfTheme(element.theme) < 0)
        return false;
    if (element.theme != m_theme) {
        listTheme(element.theme);
    } else if (!m_texts.contains(id) || elementText(id) != element.text) {
        m_texts.insert(id, element.text);
        elementList()->follow(id, true);
    }
    showListedTheme();
    selectElement(id);
    return true;
}

void ThemedTab::showUnlessTyping(RecordId id)
{
    if (hasTypedChanges())
        return;
    if (id != m_shownElement) {
        m_left.clear();
        if (isAncestorOf(window()->focusWidget()))
            takeFocus(); // before the texts change: the field that has it keeps its caret
    }
    showElement(id);
}

void ThemedTab::goToElement(RecordId id, const QString &text)
{
    const bool isBeingEdited = selectedElement() == id && hasTypedChanges();
    if (isBeingEdited || !mayReplaceTyping(text))
        return;
    focusList();
    showElement(id);
}

void ThemedTab::elementStored(RecordId id)
{
    showElement(id);
    announceChange(id);
}

void ThemedTab::elementRemoved(RecordId id)
{
    elementList()->remove(id);
    m_texts.remove(id);
    showCounts();
    announceChange(id);
}

void ThemedTab::elementsImported()
{
    reloadAt(hasTypedChanges() ? m_theme : 0);
    announceChange();
}

void ThemedTab::announceChange(RecordId element)
{
    const QScopedValueRollback announcing(m_announcing, true);
    emit m_document.elementsChanged(domain(), element);
    emit commandsChanged();
}

bool ThemedTab::acceptThemeLabel(const QString &label) const
{
    const auto takenByAnother
        = [&](const Label &theme) { return theme.id != m_theme && theme.text == label; };
    if (label.isEmpty())
        InfoMessage("Vous devez saisir le libellé du Thème pour le renommer");
    else if (std::ranges::any_of(m_themes, takenByAnother))
        InfoMessage("Renommage impossible, le Thème <" + label + "> est déjà existant.");
    else
        return true;
    return false;
}

void ThemedTab::RenommeTheme()
{
    if (m_theme == 0)
        return;
    const auto answer = GetDialogSaisie(
        "Saisissez le nouveau libellé du Thème :", themeBox()->itemText(placeOfTheme(m_theme)));
    if (!answer || !acceptThemeLabel(trimBlanks(*answer)))
        return;
    if (!succeeded(base().themes().rename(m_theme, trimBlanks(*answer))))
        return;
    const QString typedOver = themeTypedOver();
    readThemes();
    showListedTheme(typedOver);
    announceChange();
}

void ThemedTab::SupprimeTheme()
{
    if (m_theme == 0)
        return;
    const QString label = themeBox()->itemText(placeOfTheme(m_theme));
    const Result<int> count = base().elements(domain()).countInTheme(m_theme);
    if (!succeeded(count))
        return;
    if (!confirmed(deletionQuestion(label, *count), Answer::No))
        return;
    const Outcome removed = whileWaiting("Suppression du Thème : " + label,
        [&base = base(), id = m_theme] { return base.themes().remove(id); });
    if (!succeeded(removed))
        return;
    const QString typedOver = themeTypedOver();
    readThemes();
    listTheme(firstTheme());
    showListedTheme(typedOver);
    announceChange();
}

void ThemedTab::pasteElement(RecordId id, bool intoListedTheme)
{
    QLineEdit *title = titleField();
    if (!title)
        return tellUnavailable();
    const auto copied = base().elements(domain()).listed(id);
    if (!succeeded(copied, accessFailure()))
        return;
    if (!*copied)
        return InfoMessage(
            QString("Accès impossible à la référence %1 copiée").arg(textsOf(domain()).element));
    if (!mayReplaceTyping((*copied)->text))
        return;
    if (intoListedTheme)
        showListedTheme();
    leaveElement();
    if (!showFields(id))
        return;
    const int ownTheme = placeOfTheme((*copied)->theme);
    if (ownTheme >= 0 && themeBox()->itemText(ownTheme) == typedTheme()) {
        const auto name
            = GetDialogSaisie("Saisissez un nouveau libellé pour la référence à copier : ", title->text());
        if (!name)
            return;
        title->setText(*name);
    }
    addElement();
}

void ThemedTab::duplicateElement()
{
    if (const auto id = selectedElement())
        pasteElement(*id, true);
}

} // namespace tarnel
