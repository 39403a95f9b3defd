#pragma once

#include "tarnel/database/choicerepository.h"
#include "tarnel/database/documentrepository.h"
#include "tarnel/database/elementrepository.h"
#include "tarnel/database/mediarepository.h"
#include "tarnel/database/niveaurepository.h"
#include "tarnel/database/referencerepository.h"
#include "tarnel/database/statistics.h"
#include "tarnel/database/stylerepository.h"
#include "tarnel/database/termerepository.h"
#include "tarnel/database/themerepository.h"

#include <functional>
#include <memory>

namespace tarnel
{

// The encrypted file that holds the user's Documents, locked against other programs while it is open.
// One thread uses it at a time: while work in whileWaiting has it, nothing that paints may read it.
// Every repository call fails while no file is open.
class Base
{
public:
    Base();
    ~Base(); // lets go of the file without a backup

    // Never creates or changes a file. After a failure no base is open.
    Outcome open(const QString &path, const QString &password);
    // What the user is told of each list that the open base lacks.
    QStringList missingLists();
    // Makes the ".old" backup, then lets go of the file. The base is closed whatever the outcome: a failure
    // tells that the older backup was kept.
    Outcome close();
    // For tests and measurements, which look at the file or change it between two openings.
    void closeWithoutBackup();
    // Replaces the ".old" backup by a copy of the open file, once that copy has been checked whole. A whole
    // backup stays while nothing was stored. Takes longer than a plain copy, so run it in whileWaiting.
    Outcome backUp();

    bool isOpen() const;
    QString path() const; // empty while closed

    // A copy of the open file, whole or not at all. The base stays open and locked.
    Outcome copyTo(const QString &target);
    // Fails when something in such a copy is damaged, and for any reason that kept it from being checked.
    Outcome checkCopy(const QString &copy);
    // Whether damage was found since the base was opened. It then keeps its older backup.
    bool isDamaged() const;
    // Goes on with such a copy under the same password, and lets go of the file without a backup. After a
    // failure the file is still open.
    Outcome moveTo(const QString &copy);

    // Whether the path leads to another file by now, or to none. Then nothing can be stored, but copyTo still
    // gets all that was.
    bool hasMoved() const;
    // Whether no path at all leads to the file any more, so that closing destroys it.
    bool isOrphaned() const;
    // Gives the space of deleted rows back to the disk.
    Outcome compact();

    // Runs `work`, which returns an Outcome or a Result, and keeps its changes only when it succeeds and
    // the disk has them. Transactions nest. Once the engine has failed, the rest of the work fails too.
    template <class Work> auto transaction(Work work)
    {
        using Answer = decltype(work());
        std::optional<Answer> answer;
        const Outcome outcome = runTransaction([&] {
            answer.emplace(work());
            return *answer ? Outcome::done() : Outcome::failed(answer->reason());
        });
        return outcome ? std::move(*answer) : Answer::failed(outcome.reason());
    }

    DocumentRepository documents() { return DocumentRepository(*m_connection); }
    NiveauRepository niveaux() { return NiveauRepository(*m_connection); }
    StyleRepository styles() { return StyleRepository(*m_connection); }
    AppearanceRepository appearances() { return AppearanceRepository(*m_connection); }
    ThemeRepository themes() { return ThemeRepository(*m_connection); }
    ChoiceRepository choices(Choice table) { return { *m_connection, table }; }
    ModeleRepository modeles() { return ModeleRepository(*m_connection); }
    ReferenceRepository references() { return ReferenceRepository(*m_connection); }
    TermeRepository termes() { return TermeRepository(*m_connection); }
    MediaRepository media(Domain domain) { return { *m_connection, domain }; }
    // Lists, counts and look-ups of any domain but Zozi.
    ElementRepository elements(Domain domain) { return { *m_connection, domain }; }

    Result<Statistics> statistics() { return countRows(*m_connection); }

private:
    Outcome runTransaction(const std::function<Outcome()> &work);

    std::unique_ptr<Connection> m_connection;
};

// A database that another running program has open must not be replaced: that program would go on storing
// into a file that no folder holds any more.
Outcome checkNotInUse(const QString &database);

// Whether the ".old" backup of a closed base holds the same as it.
bool hasExactBackup(const QString &database);

} // namespace tarnel
