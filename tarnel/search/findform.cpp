#include "tarnel/search/findform.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/docwindow/workspace.h"
#include "ui_findform.h"

#include <QDialog>
#include <QRegularExpression>

namespace tarnel
{

namespace
{

// The field holds one line, and no picture.
QString selectedLine(const EditionForm &window)
{
    static const QRegularExpression breakOrPicture(R"([\x{2028}\x{2029}\x{fffc}])");
    return window.editor().textCursor().selectedText().section(breakOrPicture, 0, 0);
}

class FindForm : public QDialog
{
public:
    FindForm(Workspace &workspace, const SearchOrder &order);

    SearchOrder order() const;
    void execFind(bool hasUnit);
    void execReplace();

private:
    QRadioButton *optionOf(SearchScope scope) const;
    void enableButtons();
    void warnAboutBase() const;
    void conclude(Search search);
    void confirmReplaceAll();

    Ui::FindForm m_ui;
    Workspace &m_workspace;
};

FindForm::FindForm(Workspace &workspace, const SearchOrder &order)
    : QDialog(dialogParent())
    , m_workspace(workspace)
{
    m_ui.setupUi(this);
    setHelpTopic(this, "Rechercher");
    m_ui.txtFind->setText(order.query.text);
    m_ui.txtFind->selectAll();
    m_ui.txtReplace->setText(order.replacement);
    m_ui.CheckEntier->setChecked(order.query.wholeWord);
    m_ui.CheckCasse->setChecked(order.query.matchCase);
    optionOf(order.scope)->setChecked(true);
    enableButtons();

    connect(m_ui.txtFind, &QLineEdit::textChanged, this, &FindForm::enableButtons);
    connect(m_ui.txtReplace, &QLineEdit::textChanged, this, &FindForm::enableButtons);
    connect(m_ui.OptionBase, &QRadioButton::toggled, this, &FindForm::warnAboutBase);
    connect(m_ui.cmdFindNext, &QPushButton::clicked, this,
        [this] { conclude(bFindString(m_workspace, this->order())); });
    connect(m_ui.cmdReplace, &QPushButton::clicked, this,
        [this] { conclude(replaceNext(m_workspace, this->order())); });
    connect(m_ui.cmdReplaceAll, &QPushButton::clicked, this, &FindForm::confirmReplaceAll);
}

SearchOrder FindForm::order() const
{
    SearchOrder order{ { m_ui.txtFind->text(), m_ui.CheckEntier->isChecked(),
        m_ui.CheckCasse->isChecked() } };
    for (const SearchScope scope : { SearchScope::Document, SearchScope::Base })
        if (optionOf(scope)->isChecked())
            order.scope = scope;
    order.replacement = m_ui.txtReplace->text();
    return order;
}

void FindForm::execFind(bool hasUnit)
{
    setWindowTitle("Rechercher une chaîne de caractères");
    for (QWidget *control :
        QList<QWidget *>{ m_ui.lblReplace, m_ui.txtReplace, m_ui.cmdReplace, m_ui.cmdReplaceAll })
        control->hide();
    m_ui.OptionUT->setEnabled(hasUnit);
    if (!hasUnit)
        m_ui.OptionDoc->setChecked(true);
    warnAboutBase();
    exec();
}

void FindForm::execReplace()
{
    setWindowTitle("Remplacer une chaîne de caractères");
    exec();
}

QRadioButton *FindForm::optionOf(SearchScope scope) const
{
    QRadioButton *const options[] = { m_ui.OptionUT, m_ui.OptionDoc, m_ui.OptionBase };
    return options[int(scope)];
}

void FindForm::enableButtons()
{
    m_ui.cmdFindNext->setEnabled(!m_ui.txtFind->text().isEmpty());
    m_ui.cmdReplace->setEnabled(!m_ui.txtReplace->text().isEmpty());
    m_ui.cmdReplaceAll->setEnabled(!m_ui.txtReplace->text().isEmpty());
}

void FindForm::warnAboutBase() const
{
    if (m_ui.OptionBase->isChecked())
        InfoMessage(
            "Attention, en sélectionnant cette option le temps de recherche peut être très long si tous "
            "les Documents ne sont pas déjà ouvert");
}

void FindForm::conclude(Search search)
{
    if (search != Search::NotFound || m_ui.OptionDoc->isChecked())
        accept();
    if (search == Search::NotFound)
        InfoMessage("Chaîne de caractères non trouvée");
}

void FindForm::confirmReplaceAll()
{
    if (!confirmed(
            "Confirmez-vous le remplacement de toutes les chaînes de caractères trouvées ?", Answer::No))
        return;
    QTextEdit &editor = m_workspace.activeWindow()->editor();
    const bool isHitSelected = order().query.isSelectedBy(editor.textCursor());
    replaceEverywhere(m_workspace, order());
    if (isHitSelected) { // the new word is now, and the next letter would replace it
        QTextCursor caret = editor.textCursor();
        caret.clearSelection();
        editor.setTextCursor(caret);
    }
    accept();
}

} // namespace

void TextFinder::findFromMenu(EditionForm &window)
{
    constexpr int longestProposal = 15;
    RechercheChaine(
        selectedLine(window).left(longestProposal), !isBlankText(window.document().text().toRawText()));
}

void TextFinder::findFromToolbar(EditionForm &window)
{
    RechercheChaine(selectedLine(window), true);
}

void TextFinder::RechercheChaine(const QString &text, bool hasUnit)
{
    if (!text.isEmpty())
        m_lastText = text;
    FindForm form(m_workspace, { { m_lastText }, m_lastScope });
    form.execFind(hasUnit);

    const SearchOrder order = form.order();
    if (!order.query.text.isEmpty())
        m_lastText = order.query.text;
    m_lastScope = order.scope;
    m_lastReplacing = {};
}

void TextFinder::RemplaceChaine(EditionForm &window)
{
    m_lastReplacing.query.text = selectedLine(window);
    FindForm form(m_workspace, m_lastReplacing);
    form.execReplace();
    m_lastReplacing = form.order();
}

} // namespace tarnel
