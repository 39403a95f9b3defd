#include "tarnel/media/mediatab.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/choicebox.h"
#include "common/gui/widgets/recordview.h"
#include "tarnel/core/documentsession.h"
#include "tarnel/core/media/inspection.h"
#include "tarnel/core/media/mediastore.h"
#include "tarnel/core/session.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/media/kindfields.h"
#include "tarnel/media/mediatexts.h"
#include "tarnel/media/player/movieduration.h"
#include "tarnel/media/player/movieplayer.h"
#include "tarnel/media/sequenceform.h"
#include "tarnel/shared/fieldtext.h"
#include "ui_mediatab.h"

#include <QGroupBox>
#include <QScopedValueRollback>

namespace tarnel
{

namespace
{

const QString pathNeeded = "Le champ Fichier doit être renseigné";

int widestLabel(const QGridLayout &grid)
{
    int width = 0;
    for (int row = 0; row < grid.rowCount(); ++row)
        if (QLayoutItem *item = grid.itemAtPosition(row, 0); item && item != grid.itemAtPosition(row, 1))
            width = std::max(width, item->sizeHint().width());
    return width;
}

// All as wide as a whole date in the desktop's font.
void fitDatesAndTimes(const QWidget &frame)
{
    for (const char *name : { "MaskDate", "MaskDateCreationFilm", "MaskDureeFilm", "TextHeureFichier" })
        if (auto *box = frame.findChild<QLineEdit *>(name))
            box->setFixedWidth(box->fontMetrics().horizontalAdvance("00/00/0000 00"));
}

void greyReadOnlyFields(const QWidget &frame)
{
    QPalette grey;
    grey.setBrush(QPalette::Base, frame.palette().window());
    for (QLineEdit *box : frame.findChildren<QLineEdit *>())
        if (box->isReadOnly())
            box->setPalette(grey);
}

QWidget *lastField(const QWidget &tab)
{
    QWidget *field = tab.previousInFocusChain();
    while (!(field->focusPolicy() & Qt::TabFocus) || field->focusProxy() || !field->isVisibleTo(&tab))
        field = field->previousInFocusChain();
    return field;
}

} // namespace

MediaTab::MediaTab(DocumentSession &document, Domain domain)
    : ThemedTab(document, domain)
    , m_texts(mediaTexts(domain))
    , m_ui(std::make_unique<Ui::MediaTab>())
{
    m_ui->setupUi(entryFrame());
    setUpKindFields(domain, m_ui->KindFields, m_bindings);
    m_bindings.bind(m_ui->TextTitre, &MediaElement::libelle);
    m_bindings.bind(m_ui->TextFichier, &MediaElement::path);
    m_bindings.bindFileFact(m_ui->TextTaille, &ReferenceFichier::tailleKo);
    fitDatesAndTimes(*entryFrame());
    nameControls();
    alignLabels();
    greyReadOnlyFields(*entryFrame());
    setTabOrder(lastField(*this), m_ui->TextInformation); // the kind's fields were made after it
    setHelpTopic(this, "Médias");
    followReferencesIn(m_ui->TextInformation);

    connect(m_ui->CommandFichier, &QToolButton::clicked, this, [this] {
        if (const QString path = askForFile(); !path.isEmpty())
            bLitInfosFichier(path);
    });
    connect(m_ui->OpenFile, &QToolButton::clicked, this, &MediaTab::openFile);
    if (auto *details = findChild<QToolButton *>("InfoFilmSupp"))
        connect(details, &QToolButton::clicked, this, [this] {
            const MediaElement film = fields(), edited = editSequence(film, this);
            if (edited != film) // else a half-typed date goes on
                display(edited);
        });

    startFrom(newElement(domain));
    reload();
}

MediaTab::~MediaTab() = default;

void MediaTab::nameControls()
{
    const QString suffix = QString("_%1").arg(int(domain()) - int(Domain::Image));
    const QWidgetList family{ m_ui->TextTitre, m_ui->TextFichier, m_ui->CommandFichier, m_ui->MaskDate,
        m_ui->TextTaille, m_ui->TextInformation, m_ui->Line1, m_ui->Line2 };
    for (QWidget *control : family)
        control->setObjectName(control->objectName() + suffix);
    m_ui->CommandFichier->setStatusTip("Sélection d'un fichier comme référence " + m_texts.kind);
    m_ui->CommandFichier->setToolTip(m_ui->CommandFichier->statusTip());
    m_ui->OpenFile->setObjectName(m_texts.openButton);
    m_ui->OpenFile->setIcon(QIcon(m_texts.openIcon));
    m_ui->OpenFile->setStatusTip(m_texts.openHelp);
    m_ui->OpenFile->setToolTip(m_texts.openHelp);
    m_ui->OpenFile->setAccessibleName(m_texts.openHelp);
    if (domain() == Domain::Fichier)
        m_ui->LabelTaille->setText("Taille fichier :");
}

// The kind's own fields have a layout of their own.
void MediaTab::alignLabels()
{
    if (auto *own = qobject_cast<QGridLayout *>(m_ui->KindFields->layout())) {
        const int width = std::max(widestLabel(*m_ui->Grid), widestLabel(*own));
        m_ui->Grid->setColumnMinimumWidth(0, width);
        own->setColumnMinimumWidth(0, width);
    }
}

QLineEdit *MediaTab::titleField() const
{
    return m_ui->TextTitre;
}

MediaElement MediaTab::fields() const
{
    MediaElement element = m_displayed;
    m_bindings.read(element);
    element.info = editorText(*m_ui->TextInformation->document());
    return element;
}

void MediaTab::display(const MediaElement &element)
{
    m_displayed = element;
    m_displayed.image.remove('_'); // the prompt of a half-typed number is none of it
    m_bindings.display(element);
    m_ui->MaskDate->setText(shownFileDate(domain(), element.fichier.date));
    if (editorText(*m_ui->TextInformation->document()) != element.info) // else its undo steps can stay
        m_ui->TextInformation->setPlainText(element.info);
}

void MediaTab::startFrom(const MediaElement &element)
{
    display(element);
    m_ui->TextInformation->document()->clearUndoRedoStacks();
    m_untouched = fields();
}

bool MediaTab::hasTypedChanges() const
{
    return fields() != m_untouched;
}

bool MediaTab::showFields(RecordId id)
{
    const Result<MediaElement> element = base().media(domain()).get(id);
    if (!succeeded(element, accessFailure()))
        return false;
    const MediaElement before = fields();
    startFrom(*element);
    if (m_untouched != before) // else it is shown already, and what its file gave is known
        m_facts = storedFacts(domain(), m_untouched);
    return true;
}

void MediaTab::emptyFields()
{
    startFrom(clearedElement(domain(), fields()));
    // What is left of the last file's facts goes with the next one.
    m_facts = { m_facts.withdrawFrom(m_untouched), m_untouched };
    m_ui->TextTitre->setFocus();
}

bool MediaTab::refuse(const QString &message, QWidget *field)
{
    InfoMessage(message);
    field->setFocus();
    return false;
}

bool MediaTab::acceptTitle(const MediaElement &element)
{
    const QString missing = "Vous devez saisir le libellé %1 pour effectuer un ajout";
    if (element.libelle.isEmpty())
        return refuse(missing.arg(m_texts.ofKind), m_ui->TextTitre);
    if (typedTheme().isEmpty())
        return refuse(missing.arg("du Thème"), themeBox());
    const Result<bool> taken = isTitleTaken(base(), domain(), element, typedTheme());
    if (succeeded(taken) && *taken)
        refuse("Ajout impossible, le libellé " + m_texts.ofKind + " est déjà existant.", m_ui->TextTitre);
    return taken && !*taken;
}

// A stored element keeps its path while its file is away, on a disk that is not plugged in.
bool MediaTab::acceptPath(const MediaElement &element)
{
    if (element.id != 0 && hasPath(base(), domain(), element.id, element.path))
        return true;
    if (element.path.isEmpty())
        return refuse(pathNeeded, m_ui->TextFichier);
    return FileExists(element.path) || refuse("Fichier inexistant : " + element.path, m_ui->TextFichier);
}

// `modified` is 0 for a new element.
std::optional<MediaElement> MediaTab::acceptedFields(RecordId modified)
{
    MediaElement element = fields();
    element.id = modified;
    element.document = documentId();
    element.libelle = trimBlanks(oneLine(element.libelle)); // a reference stands on one line
    element.path = typedPath(element.path);
    const QString &proposed = m_facts.with.libelle;
    const bool isProposed = proposed != m_facts.without.libelle && proposed == element.libelle;
    if (modified != 0 && isProposed && !hasPath(base(), domain(), modified, element.path))
        element.libelle = elementText(modified); // which texts cite
    return acceptTitle(element) && acceptPath(element) ? std::optional(element) : std::nullopt;
}

bool MediaTab::confirmSelected(const QString &question, Answer byDefault) const
{
    return hasSelection() && confirmed(question + " : " + elementText(*selectedElement()) + " ?", byDefault);
}

void MediaTab::addElement()
{
    const auto element = acceptedFields(0);
    if (!element)
        return;
    const BusyScope busy("Ajout " + m_texts.ofKind + " : " + element->libelle);
    const Result<RecordId> added = storeElement(base(), domain(), *element, typedTheme());
    if (!succeeded(added))
        return;
    // The next file may be that of another new element.
    const QScopedValueRollback facts(m_facts);
    elementStored(*added);
}

void MediaTab::modifyElement()
{
    if (!confirmSelected(m_texts.askModify, Answer::Yes))
        return;
    const auto element = acceptedFields(*selectedElement());
    if (!element)
        return;
    const BusyScope busy(m_texts.modifying + " : " + elementText(element->id));
    const Result<RecordId> modified = storeElement(base(), domain(), *element, typedTheme());
    if (succeeded(modified, "Modification de la description " + m_texts.ofKind + " impossible"))
        elementStored(*modified);
}

void MediaTab::deleteElement()
{
    if (!confirmSelected(m_texts.askDelete, Answer::No))
        return;
    const RecordId id = *selectedElement();
    const BusyScope busy(m_texts.deleting + " : " + elementText(id));
    if (succeeded(base().elements(domain()).remove(id)))
        elementRemoved(id);
}

void MediaTab::search()
{
    if (!canSearch())
        return;
    const auto title
        = GetDialogSaisie("Saisissez le libellé " + m_texts.ofKind + " à retrouver dans le thème courant : ");
    if (!title)
        return;
    const QString wanted = withTypedSigns(trimBlanks(*title));
    const std::vector<RecordId> &listed = elementList()->records();
    const auto found = std::ranges::find_if(listed, [&](RecordId id) {
        return withTypedSigns(elementText(id)).compare(wanted, Qt::CaseInsensitive) == 0;
    });
    if (found == listed.end())
        return InfoMessage("Libellé non trouvé.");
    goToElement(*found, elementText(*found));
}

QString MediaTab::askForFile() const
{
    return sGetDialogOpenFile({}, "Sélection d'un fichier", m_texts.filter);
}

void MediaTab::bLitInfosFichier(const QString &path)
{
    if (!FileExists(path))
        return InfoMessage(
            "Accès impossible au fichier <" + path + ">\nRécupération des informations impossible.");
    MediaElement own = m_facts.withdrawFrom(fields());
    if (trimBlanks(own.libelle).isEmpty() || own.libelle == m_untouched.libelle)
        own.libelle = path == m_untouched.path ? m_untouched.libelle : QString();
    const Inspection inspection = whileWaiting("Lecture du fichier : " + path,
        [&, domain = domain()] { return inspectFile(domain, path, own, iGetMovieDuration); });
    const int caret = m_ui->TextInformation->textCursor().position(); // the user may be writing there
    display(inspection.filled());
    setCaret(*m_ui->TextInformation, std::min(caret, int(own.info.size()))); // the facts come behind it
    m_facts = { own, fields(), inspection.description.value_or(QString()) };
    if (typedTheme().isEmpty())
        themeBox()->setEditText(defaultTheme);
    if (!inspection.trouble.isEmpty())
        ErrorReport(inspection.trouble);
}

void MediaTab::openFile()
{
    const QString path = typedPath(m_ui->TextFichier->text());
    const auto openOnDesktop = [path] { bShellExecuteOpen(path); };
    if (path.isEmpty())
        refuse(pathNeeded, m_ui->TextFichier);
    else if (!FileExists(path))
        ErrorReport("Fichier physique inexistant : \n" + path);
    else if (domain() == Domain::Film && documentSession().session().options().internalPlayer)
        bShowMoviePlayer(path, openOnDesktop);
    else if (domain() == Domain::Fichier)
        runOrOpen(path);
    else
        openOnDesktop();
}

void MediaTab::openAnotherFile()
{
    if (const QString path = askForFile(); !path.isEmpty())
        bShellExecuteOpen(path);
}

void MediaTab::playInPlayer()
{
    const QString path = typedPath(m_ui->TextFichier->text());
    if (path.isEmpty())
        refuse("Pour lancer l'affichage d'un Film,\nvous devez sélectionner une référence dans la liste.",
            elementList());
    else
        bShowMoviePlayer(path);
}

} // namespace tarnel
