#include "velmo/windows/memo/consultfeuillememo.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/memo/memoprint.h"
#include "common/gui/devices/printing.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windowparts/modeless.h"
#include "ui_consultfeuillememo.h"
#include "velmo/windows/memo/linkedfiles.h"

namespace velmo
{

ConsultFeuilleMemo::ConsultFeuilleMemo(Session &session)
    : m_ui(std::make_unique<Ui::ConsultFeuilleMemo>())
    , m_session(session)
{
    m_ui->setupUi(this);
    setAttribute(Qt::WA_DeleteOnClose);
    setPicture(m_ui->Image1, "read-sheet");
    m_ui->Separation->setSizes({ 440, 300 });
    m_ui->Separation->setStretchFactor(0, 1);
    showHelpLines(this, m_ui->PanelAide);
    setHelpTopic(this, "Zozi");
    connectFields();
    // This button and its check box take no focus by a click: a line that loses it loses its selection.
    connect(m_ui->chercher, &QAbstractButton::clicked, this, [this] { lookUp(Trigger::Button); });
    connect(m_ui->Imprimer, &QAbstractButton::clicked, this, &ConsultFeuilleMemo::print);
    connect(m_ui->Fermer, &QAbstractButton::clicked, this, &QWidget::close);
    connect(m_ui->CommAide, &QAbstractButton::clicked, this, [] { AfficheAide("Zozi"); });
}

ConsultFeuilleMemo::~ConsultFeuilleMemo() = default;

void ConsultFeuilleMemo::showFeuille(const MemoItem &feuille, const QString &sought)
{
    m_ui->TextAuteur->setText(feuille.auteur);
    m_ui->TextReference->setText(oneLine(feuille.reference));
    const std::tuple<QLineEdit *, QToolButton *, QString, QString> links[] = {
        { m_ui->T_Image, m_ui->VoirImage, feuille.image, "Visualise l'image : " },
        { m_ui->T_Son, m_ui->EcouterSon, feuille.son, "Lance l'écoute du son : " },
        { m_ui->T_Film, m_ui->JouerClip, feuille.video, "Affiche le clip : " },
    };
    for (const auto &[field, button, path, help] : links) {
        field->setText(path);
        button->setStatusTip(help + path);
    }
    {
        const QSignalBlocker nobodyTypes(m_ui->TextMemo);
        m_ui->TextMemo->setPlainText(feuille.texte.text());
    }
    m_ui->TextMemo->setEnabled(!feuille.texte.isEmpty());
    m_ui->Imprimer->setEnabled(
        !(feuille.texte.isEmpty() && feuille.auteur.isEmpty() && feuille.reference.isEmpty()));
    m_ui->PanelAide->setVisible(m_session.options().helpLines);
    showModeless(this);
    selectFound(sought);
}

void ConsultFeuilleMemo::selectFound(const QString &sought)
{
    if (sought.isEmpty())
        return;
    const auto sensitivity = m_session.options().ignoreCase ? Qt::CaseInsensitive : Qt::CaseSensitive;
    const QString text = withTypedSigns(editorText(*m_ui->TextMemo->document()));
    const auto start = text.indexOf(withTypedSigns(sought), 0, sensitivity);
    if (start < 0)
        return;
    QTextCursor cursor = m_ui->TextMemo->textCursor();
    cursor.setPosition(int(start));
    cursor.setPosition(int(start + sought.size()), QTextCursor::KeepAnchor);
    m_ui->TextMemo->setTextCursor(cursor);
    m_ui->TextMemo->setFocus();
}

void ConsultFeuilleMemo::connectFields()
{
    for (QLineEdit *field : { m_ui->TextAuteur, m_ui->TextReference }) {
        field->setMaxLength(std::numeric_limits<int>::max());
        connect(field, &QLineEdit::textEdited, this, &ConsultFeuilleMemo::warnOfTyping);
    }
    connect(m_ui->TextMemo, &QPlainTextEdit::textChanged, this, &ConsultFeuilleMemo::warnOfTyping);

    // Only one field holds a selection: the one that would be looked up.
    const auto clearMemo = [this] {
        QTextCursor cursor = m_ui->TextMemo->textCursor();
        cursor.clearSelection();
        m_ui->TextMemo->setTextCursor(cursor);
    };
    connect(m_ui->TextAuteur, &QLineEdit::selectionChanged, this, [=, this] {
        if (m_ui->TextAuteur->hasSelectedText()) {
            m_ui->TextReference->deselect();
            clearMemo();
        }
    });
    connect(m_ui->TextReference, &QLineEdit::selectionChanged, this, [=, this] {
        if (m_ui->TextReference->hasSelectedText()) {
            m_ui->TextAuteur->deselect();
            clearMemo();
        }
    });
    connect(m_ui->TextMemo, &QPlainTextEdit::selectionChanged, this, [this] {
        if (m_ui->TextMemo->textCursor().hasSelection()) {
            m_ui->TextAuteur->deselect();
            m_ui->TextReference->deselect();
        }
    });

    // A double-click has selected the word.
    const auto lookUpWord = [this] { lookUp(Trigger::DoubleClick); };
    for (QLineEdit *field : { m_ui->TextAuteur, m_ui->TextReference })
        whenDoubleClicked(field, lookUpWord);
    whenDoubleClicked(m_ui->TextMemo, [lookUpWord](int) { lookUpWord(); });

    connect(m_ui->VoirImage, &QAbstractButton::clicked, this,
        [this] { VoirImage(m_ui->T_Image->text(), m_session, this); });
    connect(m_ui->EcouterSon, &QAbstractButton::clicked, this,
        [this] { EcouterSon(m_ui->T_Son->text(), m_session, this); });
    connect(m_ui->JouerClip, &QAbstractButton::clicked, this,
        [this] { JouerClip(m_ui->T_Film->text(), m_session, this); });
}

void ConsultFeuilleMemo::warnOfTyping()
{
    QApplication::beep();
    m_ui->PanelAide->setText("Les modifications du texte ne seront pas sauvegardées dans la Feuille !!");
    m_ui->PanelAide->show(); // also without help lines
}

// --- Looking up

void ConsultFeuilleMemo::lookUp(Trigger trigger)
{
    const BusyScope busy("Recherche du terme en cours...");
    const bool inAuteur = m_ui->TextAuteur->hasSelectedText();
    const QLineEdit *line = inAuteur ? m_ui->TextAuteur : m_ui->TextReference;
    const bool inLine = line->hasSelectedText();
    const QTextCursor cursor = m_ui->TextMemo->textCursor();
    const QString text = inLine ? line->text() : editorText(*m_ui->TextMemo->document());
    const int start = inLine ? line->selectionStart() : cursor.selectionStart();
    const int end = inLine ? line->selectionEnd() : cursor.selectionEnd();
    const QString clicked = trigger == Trigger::DoubleClick ? wordAround(text, start, end) : QString();
    const bool exact = m_ui->CheckPrecis->isChecked();

    const LookupResult result = inAuteur
        ? lookUpAuteur(line->selectedText(), m_session.biblio(), exact, clicked)
        : RechercheDefinitionSelection(
            text, start, end, m_session.glossaire(), m_session.biblio(), exact, clicked);
    if (!inAuteur && !result.references.empty())
        emit referenceFound(result.references.front());
    if (result.text.isEmpty() && result.message.isEmpty()) // nothing but blanks was selected
        return;
    m_ui->TextChercher->setText(result.sought);
    m_ui->DefinitionMot->setPlainText(result.text);
    if (!result.found())
        InfoMessage(result.message);
}

void ConsultFeuilleMemo::print()
{
    MemoItem shown;
    shown.auteur = m_ui->TextAuteur->text();
    shown.reference = m_ui->TextReference->text();
    shown.texte = editorText(*m_ui->TextMemo->document());
    printPassages(printedSheetView(shown), windowTitle(), this);
}

} // namespace velmo
