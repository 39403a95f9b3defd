#pragma once

#include "tarnel/database/records.h"

#include <QFile>
#include <QHash>
#include <type_traits>

struct sqlite3;
struct sqlite3_stmt;

// The thin layer over the engine, for the repositories alone. A failure travels as a DatabaseError up to the
// repository's function, which makes an Outcome or a Result of it: so nothing runs after the first one.

namespace tarnel
{

// The sentence of a transaction that has none of its own.
inline const QString storeFailure = QStringLiteral("Enregistrement dans la base impossible.");

struct DatabaseError {
    QString reason;
    bool isWholeMessage = false; // it has its sentence already
};

// The value of what another repository has answered; its failure goes on with its own message.
template <class Answer> auto need(Answer answer)
{
    if (!answer)
        throw DatabaseError{ answer.reason(), true };
    if constexpr (!std::is_same_v<Answer, Outcome>)
        return std::move(*answer);
}

[[noreturn]] void throwMissingRow(const QByteArray &table, const QByteArray &column);

// Where the engine keeps what it needs to undo the running transaction, also after a crash.
QString journalOf(const QString &path);
// For a file that has just taken another's place: the engine would apply the journal that a crash left beside
// the former one.
void discardJournalOf(const QString &path);

class Connection
{
public:
    Connection() = default;
    ~Connection();
    Q_DISABLE_COPY_MOVE(Connection)

    // Of a file that exists; locks it. An empty one becomes a base without tables.
    void open(const QString &path, const QString &password);
    void close();
    bool isOpen() const { return m_engine; }
    // Our own handle of the file. It stays open as long as the engine's: closing it would drop the lock.
    QFile &file() { return m_file; }
    // The one that opened the file, whatever the settings say by now.
    const QString &password() const { return m_password; }

    // Whether anything was stored since the file was opened.
    bool hasStored() const { return m_start != m_openedStart; }
    bool isDamaged() const { return m_damaged; }
    [[noreturn]] void throwDamaged();

    // The number of what the base holds now. It grows with every change.
    int state();

    // Whether the path leads to another file by now, or to none. What is stored then would be lost.
    bool hasMoved() const;
    // Throws when another program has written into the file.
    void checkUnaltered();
    // Throws in both cases.
    void checkInPlace();

    // Statements without parameters, which are not kept.
    void runScript(const QByteArray &sql);
    void compact();

    // Runs `work` and answers with its value, or with `sentence` and the reason of its failure.
    template <class Work> auto attempt(const QString &sentence, Work work)
    {
        using Yield = decltype(work());
        using Answer = std::conditional_t<std::is_void_v<Yield>, Outcome, Result<Yield>>;
        try {
            if constexpr (std::is_void_v<Yield>) {
                work();
                return Answer::done();
            } else {
                return Answer(work());
            }
        } catch (const DatabaseError &error) {
            return Answer::failed(error.isWholeMessage ? error.reason : sentence + "\n\n" + error.reason);
        }
    }

    // The same for work that changes several rows: all of them or none.
    template <class Work> auto transaction(const QString &sentence, Work work)
    {
        return attempt(sentence, [&] {
            Transaction scope(*this);
            if constexpr (std::is_void_v<decltype(work())>) {
                work();
                scope.commit();
            } else {
                auto value = work();
                scope.commit();
                return value;
            }
        });
    }

private:
    friend class Statement;

    // Rolls back unless it was committed. An inner one is a savepoint.
    class Transaction
    {
    public:
        explicit Transaction(Connection &connection);
        ~Transaction();
        Q_DISABLE_COPY_MOVE(Transaction)
        void commit();

    private:
        Connection &m_connection;
        bool m_committed = false;
    };

    void checkUsable() const;
    void check(int code);
    void prepareWrite(); // before each write, inside a transaction
    void settle(); // after writing, whatever came of it
    void runKept(const QByteArray &sql);
    sqlite3_stmt *borrow(const QByteArray &sql);
    void giveBack(const QByteArray &sql, sqlite3_stmt *statement);

    sqlite3 *m_engine = nullptr;
    QFile m_file;
    QString m_password;
    // How the file starts. The cipher makes these bytes new whenever the first page is written, which every
    // transaction does that changes anything.
    QByteArray m_start, m_openedStart;
    QMultiHash<QByteArray, sqlite3_stmt *> m_prepared; // those that nobody uses at the moment
    int m_depth = 0;
    bool m_writing = false; // in the running transaction
    // Why the running transaction is lost. On a full disk the engine ends it by itself, and later
    // statements would be committed one by one.
    QString m_failure;
    bool m_damaged = false;
};

} // namespace tarnel
