#pragma once

#include "tarnel/database/domain.h"
#include "tarnel/database/records.h"

#include <QByteArray>

namespace tarnel
{

void createTables(Connection &connection);
// Fails for a file that is no base of ours: it lacks the list of Documents.
void checkTables(Connection &connection);
// The sentence of each list that is not there. The others can be used all the same.
QStringList missingLists(Connection &connection);

// What the column `Recherche` holds of a text, so that an index finds it without regard to letter case.
inline QString searchText(const QString &text)
{
    return text.toCaseFolded();
}

// The table of a domain's elements, and its names for the columns that all of them have.
struct ElementTable {
    QByteArray name;
    QByteArray key;
    QByteArray theme;
    QByteArray text;
    int typeSujet; // the code of its themes
};

constexpr Domain themedDomains[]
    = { Domain::Bibliographie, Domain::Glossaire, Domain::Image, Domain::Son, Domain::Film, Domain::Fichier };

const ElementTable &tableOf(Domain domain);
QByteArray tableOf(Choice choice);

// The condition "`column` = ?" on a domain's table, called e, put so that the rows are read in the order of
// the file. In the order of an index, each row of a large table would have its page decrypted anew.
QByteArray inRowOrder(Domain domain, const QByteArray &column);

} // namespace tarnel
