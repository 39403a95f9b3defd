#pragma once

#include <QString>
#include <optional>

class QWidget;
struct Table;

// Asks for the format and the file, and writes the table there.
void GridExportDialog(const Table &table);

// Shows a table, which the user can print and export. The row that was selected, nothing when the window
// was closed without selecting one.
std::optional<int> chooseInTable(const Table &table, const QString &title, QWidget *parent = nullptr);
