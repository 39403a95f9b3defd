#pragma once

#include "common/documents/glossary/glossairesearch.h"

#include <QDialog>
#include <memory>

namespace Ui
{
class ChercherGlossaire;
}

// The window that searches a glossary, and stays open beside the others. Each program derives from it to say
// where the terms are, and tells it of their changes.
class ChercherGlossaire : public QDialog
{
public:
    ~ChercherGlossaire() override;

protected:
    struct Variant {
        bool hasLangue = false;
        // A search first empties the results, and printing is not offered until one is chosen.
        bool startsEmpty = false;
        QString sujetHelp, definitionHelp; // help lines of the two check boxes; empty for the usual ones
    };

    ChercherGlossaire(QWidget *parent, const Variant &variant);

    // In the French order of their labels. Nothing after a failure, which it has reported.
    virtual std::optional<std::vector<RecordId>> findResults(const GlossaireCriteria &criteria) = 0;
    virtual QString labelOf(RecordId id) const = 0; // asked while the list paints
    virtual QString textOf(RecordId id) const = 0;
    // The user has chosen this result.
    virtual void reveal(RecordId id) = 0;
    virtual void printResults(const std::vector<RecordId> &ids, bool areAll) = 0;

    // Both in French order. A choice stays while it is offered.
    void setSujets(const QStringList &sujets);
    void setLangues(const QStringList &langues);

    void setHelpLine(const QString &text);

    const std::vector<RecordId> &results() const;
    // After changes of many terms: the result on show stays if it is among them.
    void setResults(std::vector<RecordId> sorted);
    // After the change of one term, which may be no result.
    void termeChanged(RecordId id, bool exists);

private:
    void connectCriteria();
    GlossaireCriteria criteria() const;
    void search();
    void resultChosen();
    void showResult(std::optional<RecordId> id);
    void print();

    std::unique_ptr<Ui::ChercherGlossaire> m_ui;
    bool m_startsEmpty;
    std::optional<RecordId> m_shown;
};
