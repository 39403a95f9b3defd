#pragma once

#include "common/core/outcome.h"

#include <QStringList>

// A list with columns, as a window shows it, prints it and writes it to a file.
struct Table {
    QStringList header; // none when empty
    QList<QStringList> rows;
};

// What a table can be written as, with the texts of the dialog that asks for the file.
struct TableFormat {
    QString name; // "CSV"
    QString extension; // ".csv"
    QString separator;
    bool quoted;
    QString dialogTitle;
    QString filter; // "Fichiers CSV (*.csv)|*.csv"
};

// CSV, PRN and TXT, in the order in which they are offered.
const QList<TableFormat> &tableFormats();

// One line a row, the header first. Every cell stands in quotes, except in PRN, whose cells are bare and
// have one line.
Outcome exportTable(const Table &table, const TableFormat &format, const QString &path);

// The one rule for separated values: a text stands in quotes, those inside it doubled, when it holds the
// separator, a quote or a line break.
QString quotedField(const QString &text, const QString &separator);
