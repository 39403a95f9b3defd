#pragma once

#include "velmo/core/session.h"

#include <QHash>
#include <QWidget>
#include <functional>

class LeftField;
class PathLabel;

namespace velmo
{

// The commands that the main window passes on to a document window, named after their menu entry or button.
enum class Command {
    MenuBaseImprimer,
    MenuBaseExporter,
    MenuMemoChercher,
    MenuBiblioRenommeTheme,
    MenuBiblioSupprimeTheme,
    MenuBiblioNouvelleRef,
    MenuBiblioRechercheRef,
    MenuBiblioCopierRefAvec,
    MenuBiblioCopierRefSans,
    MenuGlossRenommeSujet,
    MenuGlossSupprimeSujet,
    MenuGlossRechercheMot,
    MenueditionCouper,
    MenuEditionCopier,
    MenuEditionColler,
    PushSearch,
};

// What the three document windows have in common. A window registers the commands that it serves; the
// main window offers them while this window's kind is the active one, and only as long as they apply.
class DocumentWindow : public QWidget, public PendingEntry
{
    Q_OBJECT

public:
    DocumentWindow(Session &session, Kind kind, QWidget *parent = nullptr);
    ~DocumentWindow() override;

    Kind kind() const { return m_kind; }

    bool canRun(Command command) const;
    void run(Command command);

signals:
    // What applies may have changed: another selection, another count.
    void commandsChanged();
    void closeRequested();
    // The user wants the menu with Couper, Copier and Coller, at this place of the screen.
    void editMenuRequested(const QPoint &place);
    // A key that was looked up led to this reference of the open bibliography.
    void referenceFound(RecordId id);

protected:
    using Test = std::function<bool()>;
    void serve(
        Command command, std::function<void()> run, Test applies = [] { return true; });

    // Asks before something else takes the place of what was typed; false when the user wants to keep it.
    bool mayDropEntry(const QString &question = pendingEntryQuestion) const;

    // Tells why an entry is not stored, and gives the keyboard to the field that must change.
    static std::nullopt_t refuse(const QString &text, QWidget *field);

    // To be called before a look-up brings another record into the fields: what is typed next was not meant
    // for it. The list takes the keyboard of this window; the window in front keeps its own.
    void leaveFieldsFor(QWidget &list);

    // Keeps the label on the path of the document.
    void showPath(PathLabel &label);
    // Asks for another name of a theme or subject: "nom" "Thème", "label" "Sujet". Nothing when the user
    // cancels; a name of `all` means that the two become one, which is asked.
    std::optional<QString> askNewName(const QString &nameWord, const QString &groupWord,
        const QString &current, const QStringList &all) const;

    Session &session() const { return m_session; }
    void closeEvent(QCloseEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    struct Served {
        std::function<void()> run;
        Test applies;
    };

    Session &m_session;
    Kind m_kind;
    QHash<Command, Served> m_commands;
    LeftField *m_leftField;
};

} // namespace velmo
