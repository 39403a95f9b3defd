#pragma once

#include <QStringList>

class QComboBox;

// New entries for a drop-down list in which the user has chosen. The choice stays, also under a new name:
// when it has gone and there is exactly one entry more. Otherwise the first entry takes its place.
void refillChoices(QComboBox &box, const QStringList &entries);
