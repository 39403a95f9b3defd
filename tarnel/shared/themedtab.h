#pragma once

#include "tarnel/database/domain.h"
#include "tarnel/database/records.h"

#include <QHash>
#include <QPointer>
#include <QWidget>
#include <memory>

class ChoiceBox;
class LeftField;
class QGroupBox;
class QLineEdit;
class QPlainTextEdit;
class RecordView;

namespace tarnel
{

namespace Ui
{
class ThemedTab;
}

class Base;
class DocumentSession;

// A page of the Document window that keeps elements by theme: every tab but the first. It has the theme box,
// the list of that theme's elements, the two counts, and an empty frame for the fields. The list stays on its
// theme whatever is typed in the box. A subclass puts its fields into entryFrame() and ends its constructor
// with reload().
class ThemedTab : public QWidget
{
    Q_OBJECT

public:
    ~ThemedTab() override;

    Domain domain() const { return m_domain; }

    // The commands of the toolbar and the Edition menu. Each asks its own questions and reports its own
    // failures.
    virtual void addElement() = 0;
    virtual void modifyElement() = 0;
    virtual void deleteElement() = 0;
    virtual void search() = 0;
    void clearFields(); // for a new element; asks when that would lose what is typed
    void RenommeTheme();
    void SupprimeTheme();

    // The tab has come to the front: the control that the user left in it gets the focus, or the list.
    void takeFocus();
    void focusList();
    // The fields hold something that the base does not: closing the window would lose it.
    virtual bool hasTypedChanges() const = 0;

    bool hasSelection() const;
    std::optional<RecordId> selectedElement() const;
    const Labels &themes() const { return m_themes; } // sorted
    RecordId listedTheme() const { return m_theme; } // 0 while there is none

    // Lists the element's theme, selects the element and shows it. False when this Document has no such
    // element.
    bool showElement(RecordId id);
    // The same for an element that is shown elsewhere anyway: nothing happens while the fields hold typed
    // changes.
    void showUnlessTyping(RecordId id);
    // The same for a user who has followed a reference to it. What is typed in the fields goes only when the
    // user agrees, and stays when it is this element's own.
    void goToElement(RecordId id, const QString &text);
    // Reads themes and list again. Theme, selection and what is typed stay as far as they can. Runs by
    // itself when somebody else emits the Document's elementsChanged.
    void reload();
    // Adds a copy of an element of this domain, from any Document, to the theme named in the box.
    void pasteElement(RecordId id, bool intoListedTheme = false);
    // The same with the selected element, in its own theme.
    void duplicateElement();

signals:
    // Which commands apply may have changed.
    void commandsChanged();
    // The user asks for the menu of the element list, at this place of the screen.
    void contextMenuRequested(const QPoint &place);
    // A double-click in a description, at this position of its text.
    void descriptionDoubleClicked(QPlainTextEdit *field, int position);

protected:
    ThemedTab(DocumentSession &document, Domain domain);

    // Fills every field from the base, and reports a failure. For a paste the element may belong to another
    // Document.
    virtual bool showFields(RecordId id) = 0;
    virtual void emptyFields() = 0; // and gives the first one the focus
    // Where a pasted element gets its new name. A tab without one takes no paste.
    virtual QLineEdit *titleField() const { return nullptr; }

    // To be called once the base has an added or modified element: box, list and counts show its theme, it
    // is selected and shown, and the Document's elementsChanged is emitted. Within a theme no list is filled
    // anew.
    void elementStored(RecordId id);
    // The same for a deleted one. The fields stay.
    void elementRemoved(RecordId id);
    // The same after an import. The first theme is listed, unless an entry is being typed for another.
    void elementsImported();

    // The theme box, trimmed: where Add and Modify put the element.
    QString typedTheme() const;
    QString elementText(RecordId id) const { return m_texts.value(id); } // of a listed one
    // As a click does. The element is one of the list.
    void selectElement(RecordId id);
    void refreshFields(); // unless the user has typed into them
    // False without any theme, which the user is told.
    bool canSearch() const;
    // Before the element of this name is shown. Asks when that would lose what is typed.
    bool mayReplaceTyping(const QString &text) const;
    QString accessFailure() const; // the sentence for an element that cannot be read
    // Double-clicks in this field go to fieldDoubleClicked, which by default emits descriptionDoubleClicked.
    void followReferencesIn(QPlainTextEdit *field);
    virtual void fieldDoubleClicked(QPlainTextEdit *field, int position);

    void hideEvent(QHideEvent *event) override;

    DocumentSession &documentSession() const { return m_document; }
    Base &base() const;
    RecordId documentId() const;
    QGroupBox *entryFrame() const;
    ChoiceBox *themeBox() const;
    RecordView *elementList() const;

private:
    void nameControls();
    void connectControls();
    void readThemes();
    void reloadAt(RecordId theme);
    int placeOfTheme(RecordId theme) const; // -1 when it is not in the box
    RecordId firstTheme() const;
    void chooseTheme(int place);
    void showTheme(RecordId theme);
    void listTheme(RecordId theme);
    QString themeTypedOver() const;
    void showListedTheme(const QString &typedOver = {});
    void showCounts();
    void showSelected();
    void showChosen(std::optional<RecordId> before);
    void showSelectedAgain();
    void leaveElement();
    void announceChange(RecordId element = 0);
    bool mayLoseTyping(const QString &action) const;
    bool acceptThemeLabel(const QString &label) const;

    DocumentSession &m_document;
    Domain m_domain;
    std::unique_ptr<Ui::ThemedTab> m_ui;
    LeftField *m_leftField;
    Labels m_themes;
    RecordId m_theme = 0;
    // Whose fields are shown, also while another theme is listed. 0 for a new element.
    RecordId m_shownElement = 0;
    // The control that the user left in the tab. None before the first visit, when Qt would choose the theme
    // box, and when the fields show another element since.
    QPointer<QWidget> m_left;
    QHash<RecordId, QString> m_texts; // of the listed elements
    bool m_announcing = false;
};

} // namespace tarnel
