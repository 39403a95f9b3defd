#include "tarnel/search/textcheckform.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/textcontrol.h"
#include "tarnel/core/text/spelling.h"
#include "tarnel/core/unavailable.h"
#include "ui_textcheckform.h"

#include <QDialog>
#include <QKeyEvent>
#include <QTextBlock>
#include <QTextEdit>
#include <QTimer>

namespace tarnel
{

namespace
{

using namespace std::chrono_literals;

const QString spelling = "l'orthographe", grammar = "la grammaire";
constexpr auto glance = 300ms; // that a new fault takes
constexpr auto longestPause = 700ms; // between two letters of a word

QString checking(const QString &subject)
{
    return "Vérification de " + subject + "...";
}

bool hasTextToCheck(const QTextEdit &editor)
{
    const bool blank = isBlankText(editor.document()->toRawText());
    if (blank)
        InfoMessage("L'unité textuelle ne contient aucune information.\nAction impossible.");
    return !blank;
}

// The selected passage between its neighbours, as HTML.
QString contextOf(const QTextCursor &fault)
{
    constexpr int reach = 45;
    const QString paragraph = fault.block().text().replace(QChar::ObjectReplacementCharacter, u' ');
    QString before = paragraph.left(fault.selectionStart() - fault.block().position());
    QString after = paragraph.mid(fault.selectionEnd() - fault.block().position());
    if (before.size() > reach)
        before = "… " + before.right(reach).section(' ', 1);
    if (after.size() > reach)
        after = after.left(reach).section(' ', 0, -2) + " …";
    return before.toHtmlEscaped() + "<b><u>" + fault.selectedText().toHtmlEscaped() + "</u></b>"
        + after.toHtmlEscaped();
}

class TextCheckForm : public QDialog
{
public:
    // `subject` is what is checked: "la grammaire".
    TextCheckForm(QTextEdit &editor, TextCheck &check, const QString &subject);

    // Until no fault is left or the user has enough. Returns why the check could not go on, if it could not.
    QString run();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void refuseWord();
    void findNext();
    void takeNext(const Result<std::optional<Fault>> &fault);
    void showFault(const Fault &fault);
    void propose();
    void proposeAgain();
    void showWaiting();
    void refreshCommands();
    void replace();
    void ignore();

    Ui::TextCheckForm m_ui;
    QTextEdit &m_editor;
    TextCheck &m_check;
    const QString m_subject;
    QTextCursor m_fault; // the check goes on behind it
    QTextCursor m_end; // follows the corrections
    std::optional<BusyScope> m_busy; // while the next fault is looked for
    // At a new fault: what is typed or clicked meanwhile was meant for the one before. A word that is refused
    // prolongs it.
    QTimer m_glance;
    QString m_failure;
    bool m_hasEnded = false; // by itself
};

TextCheckForm::TextCheckForm(QTextEdit &editor, TextCheck &check, const QString &subject)
    : QDialog(dialogParent())
    , m_editor(editor)
    , m_check(check)
    , m_subject(subject)
    , m_fault(editor.document())
    , m_end(editor.document())
{
    m_ui.setupUi(this);
    m_ui.WordLabel->hide();
    m_ui.UnknownWord->hide();
    setWindowTitle("Vérification de " + subject);
    setHelpTopic(this, "Orthographe");
    if (const QTextCursor selection = editor.textCursor(); !isBlankText(selection.selectedText())) {
        m_fault.setPosition(selection.selectionStart());
        m_end.setPosition(selection.selectionEnd());
    } else {
        m_end.movePosition(QTextCursor::End);
    }

    m_glance.setSingleShot(true);
    connect(&m_glance, &QTimer::timeout, this, &TextCheckForm::refreshCommands);
    connect(m_ui.Suggestions, &QListWidget::currentTextChanged, m_ui.Replacement, &QLineEdit::setText);
    connect(m_ui.Suggestions, &QListWidget::itemPressed, this, // the current one, too
        [this](const QListWidgetItem *item) { m_ui.Replacement->setText(item->text()); });
    connect(m_ui.Suggestions, &QListWidget::itemDoubleClicked, this,
        [this] { runAfterEvent(this, [this] { m_ui.cmdRemplacer->click(); }); });
    connect(m_ui.Replacement, &QLineEdit::textChanged, this, &TextCheckForm::refreshCommands);
    m_ui.Replacement->installEventFilter(this);
    connect(m_ui.cmdRemplacer, &QPushButton::clicked, this, &TextCheckForm::replace);
    connect(m_ui.cmdIgnorer, &QPushButton::clicked, this, &TextCheckForm::ignore);
}

QString TextCheckForm::run()
{
    const QTextCursor before = m_editor.textCursor();
    findNext();
    showWaiting();
    if (!m_hasEnded)
        exec();
    // The last fault stays unselected, or the next check would look at nothing else.
    QTextCursor atFault = m_editor.textCursor();
    atFault.clearSelection();
    m_editor.setTextCursor(m_hasEnded ? before : atFault);
    if (m_hasEnded && m_failure.isEmpty())
        InfoMessage("La vérification de " + m_subject + " est terminée.");
    return m_failure;
}

void TextCheckForm::keyPressEvent(QKeyEvent *event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && event->isAutoRepeat()) {
        // Held down, it would correct one fault after the other. Now and then a repeat comes as a new stroke.
        if (!m_busy) // the next fault starts it by itself
            m_glance.start(glance);
        return refreshCommands();
    }
    if (isEnter && m_ui.Replacement->text().isEmpty()) { // ends a refused word: the next one counts
        m_glance.stop();
        refreshCommands();
        if (!m_busy)
            proposeAgain();
        return;
    }
    QDialog::keyPressEvent(event);
}

// A word that was begun too early is refused whole. Else the field would take the rest of it, or Enter a
// suggestion that nobody has looked at.
bool TextCheckForm::eventFilter(QObject *, QEvent *event)
{
    const auto changesText = [](const QKeyEvent &key) {
        return (isTyped(key) && key.text() != "\t") || key.key() == Qt::Key_Backspace
            || key.matches(QKeySequence::Paste);
    };
    const bool isRefused = m_ui.Replacement->isReadOnly()
        && (event->type() == QEvent::InputMethod // an accent, which Qt lets into a field that is read-only
            || (event->type() == QEvent::KeyPress && changesText(*static_cast<QKeyEvent *>(event))));
    if (isRefused)
        refuseWord();
    return isRefused;
}

void TextCheckForm::refuseWord()
{
    m_glance.start(longestPause);
    m_ui.Suggestions->setCurrentRow(-1);
    m_ui.Replacement->clear();
}

void TextCheckForm::findNext()
{
    m_busy.emplace(checking(m_subject));
    m_ui.Replacement->setFocus(); // or it would go to the next button that is left, "Annuler"
    refreshCommands();
    m_check.findNext(m_editor.document()->toRawText(), m_fault.selectionEnd(), m_end.position(),
        [this](const Result<std::optional<Fault>> &fault) { takeNext(fault); });
    if (!m_busy)
        return;
    constexpr int patienceMs = 200; // most answers come sooner, and the window need not flicker
    QTimer::singleShot(patienceMs, this, &TextCheckForm::showWaiting);
}

void TextCheckForm::takeNext(const Result<std::optional<Fault>> &fault)
{
    m_busy.reset();
    if (fault && *fault)
        return showFault(**fault);
    m_hasEnded = true;
    m_failure = fault.reason();
    accept();
}

void TextCheckForm::showFault(const Fault &fault)
{
    m_fault.setPosition(fault.position);
    m_fault.setPosition(fault.position + int(fault.text.size()), QTextCursor::KeepAnchor);
    m_editor.setTextCursor(m_fault);
    m_ui.WordLabel->setVisible(fault.reason.isEmpty());
    m_ui.UnknownWord->setVisible(fault.reason.isEmpty());
    m_ui.UnknownWord->setText(fault.text);
    m_ui.Context->setText(contextOf(m_fault));
    m_ui.Reason->setText(fault.reason);
    m_ui.Suggestions->clear();
    m_ui.Suggestions->addItems(fault.suggestions);
    propose();
    if (m_glance.isActive()) // for a word that was begun during the search
        refuseWord();
    else
        m_glance.start(glance);
    refreshCommands();
}

// The first suggestion, else the word itself.
void TextCheckForm::propose()
{
    const QListWidgetItem *first = m_ui.Suggestions->item(0);
    m_ui.Suggestions->setCurrentRow(0);
    m_ui.Replacement->setText(first ? first->text() : m_fault.selectedText());
    m_ui.Replacement->setFocus();
    m_ui.Replacement->selectAll(); // so that the user's own correction takes its place
}

// The user may type over it at once. Only a second Enter waits until he has seen it.
void TextCheckForm::proposeAgain()
{
    propose();
    m_ui.cmdRemplacer->setEnabled(false);
    QTimer::singleShot(glance, this, &TextCheckForm::refreshCommands);
}

void TextCheckForm::showWaiting()
{
    if (!m_busy)
        return;
    m_ui.Context->setText(checking(m_subject));
    m_ui.Reason->clear();
    m_ui.Suggestions->clear();
    m_ui.Replacement->clear();
}

void TextCheckForm::refreshCommands()
{
    const bool mayAnswer = !m_busy && !m_glance.isActive();
    m_ui.Replacement->setReadOnly(!mayAnswer);
    m_ui.cmdRemplacer->setEnabled(mayAnswer && !m_ui.Replacement->text().isEmpty());
    m_ui.cmdIgnorer->setEnabled(mayAnswer);
}

void TextCheckForm::replace()
{
    if (m_ui.Replacement->text() == m_fault.selectedText())
        return ignore(); // or the check would find it again
    correctWord(m_fault, m_ui.Replacement->text());
    findNext();
}

void TextCheckForm::ignore()
{
    m_check.ignore(m_fault);
    findNext();
}

} // namespace

void checkSpelling(QTextEdit &editor)
{
    if (!hasTextToCheck(editor))
        return;
    const std::unique_ptr<Speller> speller = whileWaiting(checking(spelling), Speller::load);
    if (!speller)
        return tellUnavailable();
    TextCheckForm(editor, *speller, spelling).run();
}

void checkGrammar(QTextEdit &editor, const GrammarCheck::Checker &checker)
{
    if (!hasTextToCheck(editor))
        return;
    GrammarCheck check(checker);
    const QString failure = TextCheckForm(editor, check, grammar).run();
    if (check.isMissing())
        tellMissingPackage("python3-grammalecte");
    else if (!failure.isEmpty())
        ErrorReport("La vérification de la grammaire s'est interrompue.", failure);
}

} // namespace tarnel
