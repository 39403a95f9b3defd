#pragma once

#include "common/core/table.h"

#include <optional>

// What the validating button says: "Ouvrir", "Supprimer", "Ajouter", "Mettre à jour".
enum class SelectionMode { Open, Delete, Add, Update };

struct RecordSelection {
    QString windowTitle;
    QString gridTitle;
    Table table;
    QList<qint64> numbers; // of the record in each row
    SelectionMode mode = SelectionMode::Open;
    QString basePath = {}; // when given, it shows between buttons that move through the rows
};

// Shows the records in `LibA_selectDataForm`, where they can also be printed. The id of the chosen one,
// nothing when cancelled.
std::optional<qint64> ShowQuerySelection(const RecordSelection &records);
