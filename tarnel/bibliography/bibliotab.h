#pragma once

#include "tarnel/core/respelling.h"
#include "tarnel/database/referencerepository.h"
#include "tarnel/shared/choicelist.h"
#include "tarnel/shared/themedtab.h"

#include <list>

namespace tarnel
{

namespace Ui
{
class BiblioTab;
}

// The tab of a Document's bibliography. Its fields hold a copy of one reference, or a new one that is being
// typed; the base changes only when the user adds, modifies or deletes.
class BiblioTab : public ThemedTab
{
    Q_OBJECT

public:
    explicit BiblioTab(DocumentSession &document);
    ~BiblioTab() override;

    void addElement() override;
    void modifyElement() override;
    void deleteElement() override;
    void search() override;
    bool hasTypedChanges() const override;

    // Asks for a .BIB file of the notebook and adds its references.
    void ImporteFichierBIB();

signals:
    void searchRequested();

protected:
    bool showFields(RecordId id) override;
    void emptyFields() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    using Field = std::pair<QLineEdit *, QString ReferenceRecord::*>;

    std::vector<Field> lineFields() const;
    void connectFields();
    void InitListesChoixBiblio();
    void takeRespellings();
    void readModeles();

    ReferenceRecord typedFields() const;
    ReferenceRecord entry(RecordId id) const;
    void setFields(const ReferenceRecord &reference);
    void showNewKey();
    bool bVerifieReference(const ReferenceRecord &reference);
    void save(const ReferenceRecord &reference, const Respellings &respellings = {});

    std::unique_ptr<Ui::BiblioTab> m_ui;
    std::list<ChoiceList> m_choices;
    ReferenceRecord m_shown; // what the fields held before the user typed
    bool m_keyIsStale = false; // author or year were changed since the key was shown
};

} // namespace tarnel
