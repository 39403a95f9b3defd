#include "tarnel/database/engine/statement.h"

#include <sqlcipher/sqlite3.h>

namespace tarnel
{

namespace
{

// A file or another program's clipboard can bring null characters, which belong to no text.
QByteArray withoutNulls(QByteArray text)
{
    text.removeIf([](char byte) { return byte == '\0'; });
    return text;
}

int bindValue(sqlite3_stmt *statement, int place, int value)
{
    return sqlite3_bind_int(statement, place, value);
}

int bindValue(sqlite3_stmt *statement, int place, double value)
{
    return sqlite3_bind_double(statement, place, value);
}

int bindValue(sqlite3_stmt *statement, int place, const QByteArray &value)
{
    const QByteArray text = withoutNulls(value);
    return sqlite3_bind_text64(
        statement, place, text.constData(), quint64(text.size()), SQLITE_TRANSIENT, SQLITE_UTF8);
}

int bindValue(sqlite3_stmt *statement, int place, const QString &value)
{
    return bindValue(statement, place, value.toUtf8());
}

} // namespace

Statement::Statement(Connection &connection, const QByteArray &sql)
    : m_connection(connection)
    , m_sql(sql)
    , m_statement(connection.borrow(sql))
{
}

Statement::~Statement()
{
    m_connection.giveBack(m_sql, m_statement);
}

void Statement::bind(const Value &value)
{
    ++m_parameter;
    m_connection.check(
        std::visit([this](const auto &held) { return bindValue(m_statement, m_parameter, held); }, value));
}

void Statement::write()
{
    std::optional<Connection::Transaction> transaction;
    if (m_connection.m_depth == 0)
        transaction.emplace(m_connection);
    m_connection.prepareWrite();
    next();
    if (transaction)
        transaction->commit();
}

int Statement::run()
{
    write();
    return sqlite3_changes(m_connection.m_engine);
}

RecordId Statement::insert()
{
    write();
    return RecordId(sqlite3_last_insert_rowid(m_connection.m_engine));
}

bool Statement::next()
{
    m_column = 0;
    const int code = sqlite3_step(m_statement);
    m_connection.check(code);
    return code == SQLITE_ROW;
}

std::vector<RecordId> Statement::ids()
{
    return all([](Statement &row) {
        RecordId id = 0;
        row.read(id);
        return id;
    });
}

Labels Statement::labels()
{
    return all([](Statement &row) {
        Label label;
        row.read(label.id, label.text);
        return label;
    });
}

void Statement::readColumn(int &value)
{
    value = sqlite3_column_int(m_statement, m_column++);
}

void Statement::readColumn(bool &value)
{
    value = sqlite3_column_int(m_statement, m_column++) != 0;
}

void Statement::readColumn(double &value)
{
    value = sqlite3_column_double(m_statement, m_column++);
}

void Statement::readColumn(QString &value)
{
    value = QString::fromUtf8(textColumn()).remove(QChar(0));
}

void Statement::readColumn(QByteArray &value)
{
    value = withoutNulls(textColumn().toByteArray());
}

QByteArrayView Statement::textColumn()
{
    const auto *bytes = static_cast<const char *>(sqlite3_column_blob(m_statement, m_column));
    const QByteArrayView text(bytes, sqlite3_column_bytes(m_statement, m_column++));
    // A page that the cipher refuses reads as zeros. The engine says so only when it reads the next one.
    if (text.endsWith('\0'))
        Statement(m_connection, "SELECT 1 FROM sqlite_master").next();
    return text;
}

RecordId insertRow(Connection &connection, const QByteArray &table, const Cells &cells)
{
    QByteArray sql = "INSERT INTO " + table + " (";
    for (const Cell &cell : cells)
        sql.append('[').append(cell.column).append("],");
    sql.back() = ')';
    sql += " VALUES (" + QByteArray("?,").repeated(qsizetype(cells.size()));
    sql.back() = ')';

    Statement statement(connection, sql);
    for (const Cell &cell : cells)
        statement.bind(cell.value);
    return statement.insert();
}

void updateRow(
    Connection &connection, const QByteArray &table, const QByteArray &key, RecordId id, const Cells &cells)
{
    QByteArray sql = "UPDATE " + table + " SET ";
    for (const Cell &cell : cells)
        sql.append('[').append(cell.column).append("] = ?,");
    sql.back() = ' ';

    Statement statement(connection, sql + "WHERE " + key + " = ?");
    for (const Cell &cell : cells)
        statement.bind(cell.value);
    statement.bind(id);
    if (statement.run() == 0)
        throwMissingRow(table, key);
}

} // namespace tarnel
