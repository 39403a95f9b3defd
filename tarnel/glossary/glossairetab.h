#pragma once

#include "tarnel/core/respelling.h"
#include "tarnel/database/termerepository.h"
#include "tarnel/shared/choicelist.h"
#include "tarnel/shared/themedtab.h"

namespace tarnel
{

namespace Ui
{
class GlossaireTab;
}

// The tab of a Document's glossary. Its fields hold a copy of one term, or a new one that is being typed; the
// base changes only when the user adds, modifies or deletes. A stored term never changes its word.
class GlossaireTab : public ThemedTab
{
    Q_OBJECT

public:
    explicit GlossaireTab(DocumentSession &document);
    ~GlossaireTab() override;

    void addElement() override;
    void modifyElement() override;
    void deleteElement() override;
    void search() override;
    bool hasTypedChanges() const override;

    // Asks for a .GLO file of the notebook and adds its terms.
    void ImporteFichierGLO();
    void exportGlossaire();
    void printGlossaire();

signals:
    void searchRequested();

protected:
    bool showFields(RecordId id) override;
    void emptyFields() override;
    QLineEdit *titleField() const override;
    void fieldDoubleClicked(QPlainTextEdit *field, int position) override;

private:
    TermeRecord typedFields() const;
    TermeRecord entry(RecordId id, const QString &word) const;
    void setFields(const TermeRecord &terme);
    bool accepts(const TermeRecord &terme);
    void save(const TermeRecord &terme, const Respellings &respellings = {});

    std::unique_ptr<Ui::GlossaireTab> m_ui;
    std::optional<ChoiceList> m_langues;
    TermeRecord m_shown; // what the fields held before the user typed
};

} // namespace tarnel
