#pragma once

#include "velmo/windows/documentwindow.h"

#include <memory>

namespace Ui
{
class GlossaireForm;
}

namespace velmo
{

// The window of the open glossary. Its fields hold a copy of one term, or a new one that is being typed; the
// document changes only when the user adds, modifies or deletes. The list may have another term selected than
// the one in the fields: looking a word up keeps what is being typed.
class GlossaireForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit GlossaireForm(Session &session, QWidget *parent = nullptr);
    ~GlossaireForm() override;

    // Chooses the term's subject and the term, and leaves alone what is being typed.
    void showTerme(RecordId id);

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    GlossaireDocument &glossaire() const { return *session().glossaire(); }
    void addIndex();
    void connectFields();
    void connectButtons();
    void connectDocument();
    void serveMenus();

    void showSujets();
    void showSujet(const QString &sujet);
    void sujetChosen();
    void updateCounts();

    void load(std::optional<RecordId> id);
    void setFields(const TermeGlossaire &terme);
    TermeGlossaire entered() const;
    bool isKnown() const;
    bool isSameTerme() const;
    void updateButtons();
    void termeChosen();
    void termeChanged(RecordId id);
    void followDocument();

    void putInCapitals();
    void motEntered();
    void emptyDefinition();
    void entryEntered();
    void SelectionneTermeLettre(QChar letter);
    void lookUpDefinition();

    std::optional<TermeGlossaire> checkedEntry(std::optional<RecordId> replaced);
    void entryStored(RecordId id);
    bool add();
    bool modify();
    void askAndModify();
    void removeSelected();

    void renameSujet();
    void removeSujet();

    std::unique_ptr<Ui::GlossaireForm> m_ui;
    QString m_sujet; // the one whose terms are listed
    std::optional<RecordId> m_loaded; // the term that the fields were loaded from
    TermeGlossaire m_shown; // what the fields held before the user typed
};

} // namespace velmo
