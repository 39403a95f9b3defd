#include "tarnel/search/spellingform.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/core/text/spelling.h"
#include "tarnel/core/unavailable.h"
#include "ui_spellingform.h"

#include <QDialog>
#include <QTextBlock>
#include <QTextEdit>

namespace tarnel
{

namespace
{

const QString checking = "Vérification de l'orthographe...";

bool hasTextToCheck(const QTextEdit &editor)
{
    const bool blank = isBlankText(editor.document()->toRawText());
    if (blank)
        InfoMessage("L'unité textuelle ne contient aucune information.\nAction impossible.");
    return !blank;
}

// The selected word between its neighbours, as HTML.
QString contextOf(const QTextCursor &word)
{
    constexpr int reach = 45;
    const QString paragraph = word.block().text().replace(QChar::ObjectReplacementCharacter, u' ');
    QString before = paragraph.left(word.selectionStart() - word.block().position());
    QString after = paragraph.mid(word.selectionEnd() - word.block().position());
    if (before.size() > reach)
        before = "… " + before.right(reach).section(' ', 1);
    if (after.size() > reach)
        after = after.left(reach).section(' ', 0, -2) + " …";
    return before.toHtmlEscaped() + "<b><u>" + word.selectedText().toHtmlEscaped() + "</u></b>"
        + after.toHtmlEscaped();
}

class SpellingForm : public QDialog
{
public:
    SpellingForm(QTextEdit &editor, Speller &speller);

    // False when no unknown word is left.
    bool showNextWord();

private:
    void replace();
    void ignore();
    void goOn();

    Ui::SpellingForm m_ui;
    QTextEdit &m_editor;
    Speller &m_speller;
    QTextCursor m_word; // the check goes on behind it
    QTextCursor m_end; // follows the corrections
};

SpellingForm::SpellingForm(QTextEdit &editor, Speller &speller)
    : QDialog(dialogParent())
    , m_editor(editor)
    , m_speller(speller)
    , m_word(editor.document())
    , m_end(editor.document())
{
    m_ui.setupUi(this);
    setHelpTopic(this, "Orthographe");
    if (const QTextCursor selection = editor.textCursor(); !isBlankText(selection.selectedText())) {
        m_word.setPosition(selection.selectionStart());
        m_end.setPosition(selection.selectionEnd());
    } else {
        m_end.movePosition(QTextCursor::End);
    }

    connect(m_ui.Suggestions, &QListWidget::currentTextChanged, m_ui.Replacement, &QLineEdit::setText);
    connect(m_ui.Suggestions, &QListWidget::itemDoubleClicked, this,
        [this] { runAfterEvent(this, [this] { replace(); }); });
    connect(m_ui.Replacement, &QLineEdit::textChanged, this,
        [this](const QString &text) { m_ui.cmdRemplacer->setEnabled(!text.isEmpty()); });
    connect(m_ui.cmdRemplacer, &QPushButton::clicked, this, &SpellingForm::replace);
    connect(m_ui.cmdIgnorer, &QPushButton::clicked, this, &SpellingForm::ignore);
}

bool SpellingForm::showNextWord()
{
    const QString text = m_editor.document()->toRawText();
    const int from = m_word.selectionEnd(), to = m_end.position();
    QStringList suggestions;
    const std::optional<UnknownWord> unknown = whileWaiting(checking, [&] {
        const std::optional<UnknownWord> word = m_speller.nextUnknown(text, from, to);
        if (word)
            suggestions = m_speller.suggestions(word->text);
        return word;
    });
    if (!unknown)
        return false;

    m_word.setPosition(unknown->position);
    m_word.setPosition(unknown->position + int(unknown->text.size()), QTextCursor::KeepAnchor);
    m_editor.setTextCursor(m_word);
    m_ui.UnknownWord->setText(unknown->text);
    m_ui.Context->setText(contextOf(m_word));
    m_ui.Suggestions->clear();
    m_ui.Suggestions->addItems(suggestions);
    m_ui.Suggestions->setCurrentRow(0);
    m_ui.Replacement->setText(suggestions.value(0, unknown->text));
    m_ui.Replacement->setFocus();
    return true;
}

void SpellingForm::replace()
{
    correctWord(m_word, m_ui.Replacement->text());
    goOn();
}

void SpellingForm::ignore()
{
    m_speller.ignore(m_word.selectedText());
    goOn();
}

void SpellingForm::goOn()
{
    if (!showNextWord())
        accept();
}

} // namespace

void checkSpelling(QTextEdit &editor)
{
    if (!hasTextToCheck(editor))
        return;
    const std::unique_ptr<Speller> speller = whileWaiting(checking, Speller::load);
    if (!speller)
        return tellUnavailable();
    SpellingForm window(editor, *speller);
    if (!window.showNextWord() || window.exec() == QDialog::Accepted)
        InfoMessage("La vérification de l'orthographe est terminée.");
}

void checkGrammar(QTextEdit &editor)
{
    if (hasTextToCheck(editor))
        tellUnavailable();
}

} // namespace tarnel
