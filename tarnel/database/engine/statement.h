#pragma once

#include "tarnel/database/engine/connection.h"

#include <variant>

namespace tarnel
{

// What a column without a row to name holds.
constexpr RecordId noRow = -1;

using Value = std::variant<int, double, QString, QByteArray>; // bytes are stored as a text too

struct Cell {
    const char *column;
    Value value;
};
using Cells = std::vector<Cell>;

// One use of a prepared statement, which the connection keeps for the next. Values are bound to its "?" in
// order, and the columns of a row are read in order.
class Statement
{
public:
    template <class... Values>
    Statement(Connection &connection, const QByteArray &sql, const Values &...values)
        : Statement(connection, sql)
    {
        (bind(values), ...);
    }
    Statement(Connection &connection, const QByteArray &sql);
    ~Statement();
    Q_DISABLE_COPY_MOVE(Statement)

    void bind(const Value &value);

    // Gives the number of rows that it changed.
    int run();
    // Gives the id of the row that it added.
    RecordId insert();
    // Moves to the next row; false after the last.
    bool next();
    template <class... Targets> void read(Targets &...targets) { (readColumn(targets), ...); }

    // The first column of the first row.
    template <class T> std::optional<T> first()
    {
        if (!next())
            return {};
        T value{};
        read(value);
        return value;
    }
    int count() { return first<int>().value_or(0); }

    // What `readRow` makes of each row.
    template <class ReadRow> auto all(ReadRow readRow)
    {
        std::vector<decltype(readRow(*this))> rows;
        while (next())
            rows.push_back(readRow(*this));
        return rows;
    }
    std::vector<RecordId> ids();
    Labels labels();

private:
    void write();
    void readColumn(int &value);
    void readColumn(bool &value);
    void readColumn(double &value);
    void readColumn(QString &value);
    void readColumn(QByteArray &value);
    QByteArrayView textColumn();

    Connection &m_connection;
    QByteArray m_sql;
    sqlite3_stmt *m_statement;
    int m_parameter = 0;
    int m_column = 0;
};

RecordId insertRow(Connection &connection, const QByteArray &table, const Cells &cells);
// A missing row is a failure.
void updateRow(
    Connection &connection, const QByteArray &table, const QByteArray &key, RecordId id, const Cells &cells);

// A column that holds a text of a record. A list of them says once what is selected, read and written.
template <class Record> struct TextColumn {
    const char *name;
    QString Record::*field;
};
template <class Record> using TextColumns = std::vector<TextColumn<Record>>;

// ", e.[One], e.[Other]", for a table that the statement calls e.
template <class Record> QByteArray selectionOf(const TextColumns<Record> &columns)
{
    QByteArray selection;
    for (const auto &column : columns)
        selection.append(", e.[").append(column.name).append(']');
    return selection;
}

template <class Record> void readTexts(Statement &row, const TextColumns<Record> &columns, Record &record)
{
    for (const auto &column : columns)
        row.read(record.*column.field);
}

template <class Record> Cells cellsOf(const TextColumns<Record> &columns, const Record &record)
{
    Cells cells;
    for (const auto &column : columns)
        cells.push_back({ column.name, record.*column.field });
    return cells;
}

} // namespace tarnel
