#pragma once

#include <QStringList>
#include <optional>

class QComboBox;

// New entries for a drop-down list in which the user has chosen. The choice stays, also under a new name:
// when it has gone and there is exactly one entry more. Otherwise the first entry takes its place.
void refillChoices(QComboBox &box, const QStringList &entries);

// The themes or subjects to search in, in French order, with "Tous..." among them. The choice stays while it
// is listed. Otherwise, and at first, it is "Tous...".
void refillSearchedGroups(QComboBox &box, QStringList groups);
std::optional<QString> searchedGroup(const QComboBox &box); // none for "Tous..."
