#include "velmo/windows/memo/textfeuillememo.h"

#include "common/core/dates.h"
#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/exchange/textboxfile.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/groupchoice.h"
#include "ui_textfeuillememo.h"
#include "velmo/windows/memo/linkedfiles.h"

#include <QKeyEvent>

namespace velmo
{

namespace
{

constexpr int mostSortedAtOnce = 5000;

} // namespace

TextFeuilleMemo::TextFeuilleMemo(const MemoItem &feuille, bool canValidate, Session &session, QWidget *parent)
    : QDialog(parent)
    , m_ui(std::make_unique<Ui::TextFeuilleMemo>())
    , m_feuille(feuille)
    , m_session(session)
{
    m_ui->setupUi(this);
    showHelpLines(this, m_ui->PanelAide);
    m_ui->PanelAide->setVisible(session.options().helpLines);
    setHelpTopic(this, "Zozi");

    const std::pair<QLineEdit *, QString> lines[] = { { m_ui->TextAuteur, feuille.auteur },
        { m_ui->T_Image, feuille.image }, { m_ui->T_Son, feuille.son }, { m_ui->T_Film, feuille.video } };
    for (const auto &[line, text] : lines) {
        line->setMaxLength(std::numeric_limits<int>::max());
        line->setText(text);
        line->setCursorPosition(0);
    }
    m_ui->TextReference->setPlainText(feuille.reference);
    m_ui->TextMemo->setPlainText(feuille.texte.text());
    m_ui->TextMemo->setFocus();

    fillReferences();
    connectLinks();
    connect(m_ui->LaDate, &QAbstractButton::clicked, this, [this] { insertInText(sDateDuJour()); });
    connect(m_ui->lHeure, &QAbstractButton::clicked, this, [this] { insertInText(sHeureMinuteDuMoment()); });
    connect(m_ui->Charger, &QAbstractButton::clicked, this, &TextFeuilleMemo::loadTextFile);
    m_ui->Modifier->setEnabled(canValidate);
    connect(m_ui->Modifier, &QAbstractButton::clicked, this, [this] { done(Modifier); });
    connect(m_ui->Fermer, &QAbstractButton::clicked, this, [this] { done(Fermer); });
    connect(m_ui->Annuler, &QAbstractButton::clicked, this, [this] { done(Annuler); });
}

TextFeuilleMemo::~TextFeuilleMemo() = default;

MemoItem TextFeuilleMemo::item() const
{
    MemoItem item = m_feuille;
    item.auteur = m_ui->TextAuteur->text();
    item.image = m_ui->T_Image->text();
    item.son = m_ui->T_Son->text();
    item.video = m_ui->T_Film->text();
    if (m_ui->TextReference->document()->isModified())
        item.reference = editorText(*m_ui->TextReference->document());
    if (m_ui->TextMemo->document()->isModified())
        item.texte = editorText(*m_ui->TextMemo->document());
    return item;
}

void TextFeuilleMemo::keyPressEvent(QKeyEvent *event)
{
    // Esc puts the window away, but not from under someone who is writing.
    const QWidget *writing[] = { m_ui->TextAuteur, m_ui->TextReference, m_ui->TextMemo };
    if (event->key() == Qt::Key_Escape
        && std::find(std::begin(writing), std::end(writing), focusWidget()) != std::end(writing))
        return;
    // The way out of the text, where the tabulation key types.
    if (event->key() == Qt::Key_Tab && event->modifiers() == Qt::ControlModifier)
        focusNextChild();
    else
        QDialog::keyPressEvent(event);
}

// --- The linked files

void TextFeuilleMemo::connectLinks()
{
    struct Link {
        QToolButton *see, *choose;
        QLineEdit *path;
        void (*show)(const QString &, Session &, QWidget *);
        QString help, title, filter, suffix;
    };
    const Link links[] = {
        { m_ui->VoirImage, m_ui->FichierImage, m_ui->T_Image, VoirImage,
            "Visualise l'image : ", "Sélectionnez une image",
            "Windows Bitmap (*.bmp)|*.bmp|Windows Meta File (*.wmf)|*.wmf|Icon File (*.ico)|*.ico", ".bmp" },
        { m_ui->EcouterSon, m_ui->FichierSon, m_ui->T_Son, EcouterSon, "Lance l'écoute du son : ",
            "Sélectionnez un son", "Sons (*.wav)|*.wav|Midi File (*.mid)|*.mid", ".wav" },
        { m_ui->JouerClip, m_ui->FichierFilm, m_ui->T_Film, JouerClip,
            "Affiche le clip : ", "Sélectionnez une séquence vidéo",
            "Séquences QuickTime (*.mov)|*.mov|Séquences AVI (*.avi)|*.avi|Séquences MPEG (*.mpg)|*.mpg",
            ".mov" },
    };
    for (const Link &link : links) {
        connect(link.see, &QAbstractButton::clicked, this,
            [this, link] { link.show(link.path->text(), m_session, this); });
        connect(link.choose, &QAbstractButton::clicked, this, [link] {
            const QString chosen = sGetDialogOpenFile(
                link.path->text(), link.title, link.filter + '|' + allFilesFilter, link.suffix);
            if (!chosen.isEmpty())
                link.path->setText(chosen);
        });
        const auto help = [link] { link.see->setStatusTip(link.help + link.path->text()); };
        connect(link.path, &QLineEdit::textChanged, this, help);
        help();
    }
}

// --- References of the open bibliography

void TextFeuilleMemo::fillReferences()
{
    const BiblioDocument *biblio = m_session.biblio();
    if (!biblio || biblio->themeCount() == 0)
        return;
    listReferences(*m_ui->ListeReference, *biblio);
    m_ui->ListeTheme->addItems(biblio->themes());
    m_ui->ListeTheme->setCurrentIndex(-1); // only the last theme is listed, below
    connect(m_ui->ListeTheme, &QComboBox::currentTextChanged, this, &TextFeuilleMemo::listTheme);
    m_ui->ListeTheme->setCurrentIndex(m_ui->ListeTheme->count() - 1);
    m_ui->ListeTheme->setEnabled(true);
    m_ui->ListeReference->setEnabled(true);

    // A click adds its reference again and again, an arrow key each one that it comes to.
    connect(m_ui->ListeReference, &QListView::clicked, this, &TextFeuilleMemo::appendChosenKey);
    connect(m_ui->ListeReference, &RecordView::chosen, this, [this] {
        if (QApplication::mouseButtons() == Qt::NoButton)
            appendChosenKey();
    });
}

// A large theme takes longer to sort than the user should wait before typing: a worker thread does it. No
// command can change the bibliography while this dialog is open.
void TextFeuilleMemo::listTheme(const QString &theme)
{
    const BiblioDocument *biblio = m_session.biblio();
    if (biblio->referenceCount(theme) <= mostSortedAtOnce)
        return m_ui->ListeReference->setRecords(biblio->referencesOfTheme(theme));
    m_ui->ListeReference->setRecords({});
    m_sorting = std::async(std::launch::async, [this, biblio, theme] {
        QMetaObject::invokeMethod(this, [this, theme, sorted = biblio->referencesOfTheme(theme)] {
            if (m_ui->ListeTheme->currentText() == theme)
                m_ui->ListeReference->setRecords(sorted);
        });
    });
}

void TextFeuilleMemo::appendChosenKey()
{
    if (const auto chosen = m_ui->ListeReference->selected()) {
        QTextCursor end(m_ui->TextReference->document());
        end.movePosition(QTextCursor::End);
        end.insertText(' ' + m_session.biblio()->reference(*chosen).reference);
    }
}

// --- The text

void TextFeuilleMemo::insertInText(const QString &text)
{
    QTextCursor cursor = m_ui->TextMemo->textCursor();
    cursor.setPosition(cursor.selectionStart()); // what is selected stays
    cursor.insertText(' ' + text + ' ');
    m_ui->TextMemo->setTextCursor(cursor);
}

void TextFeuilleMemo::loadTextFile()
{
    if (!m_ui->TextMemo->document()->isEmpty()
        && !confirmed(
            "Le contenu du fichier remplacera tout le texte de la Feuille. Souhaitez-vous continuer ?",
            Answer::No))
        return;
    const QString path = sGetDialogOpenFile("Fichier.txt", "Chargement d'un fichier",
        "Fichiers TXT (*.txt)|*.txt|Rich Text File (*.rtf)|*.rtf|" + allFilesFilter, ".txt");
    if (path.isEmpty())
        return;
    const BusyScope busy("Traitement et lecture du fichier <" + path + ">  en cours.");
    LoadTextBoxFromFile(path, *m_ui->TextMemo);
    m_ui->TextMemo->setFocus();
}

} // namespace velmo
