#pragma once

#include "tarnel/core/exchange/comparison.h"

#include <QDialog>

class QComboBox;
class QTextEdit;

namespace tarnel
{

namespace Ui
{
class CompareForm;
}

class Workspace;

// Opens the comparison, once every changed unit is stored.
void AfficheComparaison(Workspace &workspace, QWidget *parent);

// The common tree of up to three Documents, and beside it each one's unit of the selected node.
class CompareForm : public QDialog
{
    Q_OBJECT

public:
    CompareForm(Workspace &workspace, const Labels &documents, QWidget *parent);
    ~CompareForm() override;

private:
    struct Column {
        QComboBox *list;
        QTextEdit *text;
    };

    void setUpColumn(int column, const Labels &documents);
    void chooseDocument(int column);
    void showTree();
    void showUnits();
    void showUnit(int column);
    void followReference(int column, int position);

    std::unique_ptr<Ui::CompareForm> m_ui;
    Workspace &m_workspace;
    Comparison m_comparison;
    std::array<Column, Comparison::columnCount> m_columns;
};

} // namespace tarnel
