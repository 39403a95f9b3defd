#include "tarnel/exchange/compareform.h"

#include "common/core/host.h"
#include "common/core/markup/rtfdocument.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/doubleclick.h"
#include "tarnel/core/references/referencestyle.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/core/text/unitformat.h"
#include "tarnel/docwindow/references/followreference.h"
#include "tarnel/docwindow/workspace.h"
#include "ui_compareform.h"

#include <QShortcut>

namespace tarnel
{

namespace
{

constexpr int firstTreesWidth = 240;

} // namespace

void AfficheComparaison(Workspace &workspace, QWidget *parent)
{
    if (!workspace.session().IsBaseOpen() || !workspace.saveTextUnits())
        return;
    const auto documents = [&] {
        const BusyScope busy("Chargement de la liste des Documents...");
        return workspace.session().base().documents().all();
    }();
    if (!documents)
        return ErrorReport("Erreur lors de la récupération de la liste des Documents", documents.reason());
    if (documents->size() < 2)
        return InfoMessage(
            "Le nombre de Document dans la base n'est pas suffisant pour effectuer une comparaison.");
    Labels entries;
    for (const DocumentRecord &document : *documents)
        entries.push_back({ document.id, QString::number(document.id) + " : " + document.titre });
    CompareForm(workspace, entries, parent).exec();
}

CompareForm::CompareForm(Workspace &workspace, const Labels &documents, QWidget *parent)
    : QDialog(parent, Qt::WindowMaximizeButtonHint | Qt::WindowCloseButtonHint)
    , m_ui(std::make_unique<Ui::CompareForm>())
    , m_workspace(workspace)
    , m_comparison(workspace.session())
{
    m_ui->setupUi(this);
    setWindowModality(Qt::WindowModal); // a player or a viewer that is open already still answers
    m_ui->ZoneSeparateur->setStretchFactor(1, 1);
    m_ui->ZoneSeparateur->setSizes({ firstTreesWidth, width() - firstTreesWidth });
    m_columns = { { { m_ui->ListeDocument_0, m_ui->theRichTextBox_0 },
        { m_ui->ListeDocument_1, m_ui->theRichTextBox_1 },
        { m_ui->ListeDocument_2, m_ui->theRichTextBox_2 } } };
    for (int column = 0; column < Comparison::columnCount; ++column)
        setUpColumn(column, documents);
    connect(new QShortcut(Qt::Key_F2, m_ui->StructureView), &QShortcut::activated, this,
        [] { InfoMessage("L'édition du libellé est interdit."); });
    showHelpLines(this, m_ui->PanelAide);
    setHelpTopic(this, "Comparaison");
}

CompareForm::~CompareForm() = default;

void CompareForm::setUpColumn(int column, const Labels &documents)
{
    const auto &[list, text] = m_columns[column];
    for (const Label &document : documents)
        list->addItem(document.text, document.id);
    list->setCurrentIndex(-1);
    setUpUnitDocument(*text->document());
    auto *references = new ReferenceHighlighter(*text->document());
    references->AppliqueStyleReferences(referenceStyleOf(m_workspace.session().options()));
    connect(list, &QComboBox::currentIndexChanged, this, [this, column] { chooseDocument(column); });
    whenDoubleClicked(text, [this, column](int position) { followReference(column, position); });
}

void CompareForm::chooseDocument(int column)
{
    const QComboBox *list = m_columns[column].list;
    if (list->currentIndex() < 0)
        return;
    const Result<QString> refusal = m_comparison.choose(column, list->currentData().toInt());
    for (int each = 0; each < Comparison::columnCount; ++each) {
        if (!m_comparison.document(each))
            m_columns[each].list->setCurrentIndex(-1);
    }
    if (m_ui->StructureView->model() != m_comparison.tree())
        showTree();
    else
        showUnit(column);
    if (succeeded(refusal) && !refusal->isEmpty())
        InfoMessage(*refusal);
}

void CompareForm::showTree()
{
    QTreeView *view = m_ui->StructureView;
    view->setModel(m_comparison.tree());
    connect(view->selectionModel(), &QItemSelectionModel::currentChanged, this, &CompareForm::showUnits);
    view->setCurrentIndex(view->model()->index(0, 0));
}

void CompareForm::showUnits()
{
    const BusyScope busy("Initialisations des Unités Textuelles...");
    for (int column = 0; column < Comparison::columnCount; ++column)
        showUnit(column);
}

void CompareForm::showUnit(int column)
{
    const QModelIndex index = m_ui->StructureView->currentIndex();
    QTextEdit *text = m_columns[column].text;
    const Result<QByteArray> unit
        = index.isValid() ? m_comparison.unit(column, m_comparison.tree()->nodeAt(index)) : QByteArray();
    const Outcome loaded = loadRtf(unit ? *unit : QByteArray(), *text->document());
    text->moveCursor(QTextCursor::Start);
    if (succeeded(unit) && !loaded)
        ErrorReport(
            "Chargement de l'unité textuelle impossible <" + index.data().toString() + '>', loaded.reason());
}

void CompareForm::followReference(int column, int position)
{
    if (const auto document = m_comparison.document(column))
        SuitReference(m_workspace, *document, selectCitation(m_columns[column].text, position), nullptr);
}

} // namespace tarnel
