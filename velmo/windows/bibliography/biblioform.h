#pragma once

#include "velmo/windows/documentwindow.h"

#include <QSet>
#include <memory>

class ChoiceBox;
class QLineEdit;
class QValidator;

namespace Ui
{
class BiblioForm;
}

namespace velmo
{

// The window of the open bibliography. Its fields hold a copy of one reference, or a new one that is being
// typed; the document changes only when the user adds, modifies or deletes.
class BiblioForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit BiblioForm(Session &session, QWidget *parent = nullptr);
    ~BiblioForm() override;

    // Chooses the reference's theme and shows it; false when the user prefers to go on typing.
    bool showReference(RecordId id);

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;

private:
    struct Field {
        QLineEdit *edit;
        QString ReferenceBiblio::*value;
    };

    BiblioDocument &biblio() const { return *session().biblio(); }
    void connectFields();
    void connectButtons();
    void connectDocument();
    void serveMenus();

    void chooseLastTheme();
    void keepTheme() const;
    void showThemes();
    void showTheme(const QString &theme);
    void themeChosen();
    void updateCounts();

    void setLoaded(std::optional<RecordId> id);
    void load(std::optional<RecordId> id);
    void setFields(const ReferenceBiblio &reference);
    void setModele(const QString &name);
    ReferenceBiblio entered() const;
    void referenceChosen();
    void referenceChanged(RecordId id);
    void followDocument();

    void suggestKey();
    void fillChoices(ChoiceBox *box, QString ReferenceBiblio::*value);
    void limitDescription();
    void enterMotsCles();
    void lookUpDescription();

    std::optional<ReferenceBiblio> checkedEntry(std::optional<RecordId> replaced);
    bool add();
    bool modify();
    void removeSelected();

    void newReference();
    void renameTheme();
    void removeTheme();
    void copyWithModele();
    void copyWithoutModele();

    std::unique_ptr<Ui::BiblioForm> m_ui;
    std::vector<Field> m_fields;
    QValidator *m_year;
    QString m_theme; // the one whose references are listed
    std::optional<RecordId> m_loaded; // the reference that the fields were loaded from
    ReferenceBiblio m_shown; // what the fields held before the user typed
    QString m_keySource; // what the key on show goes with
    QString m_madeKey;
    QSet<RecordId> m_entered; // added or modified in this window
    int m_insertedFrom = 0, m_insertedTo = 0; // the last insertion into the description
};

} // namespace velmo
