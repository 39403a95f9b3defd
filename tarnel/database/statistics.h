#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

// Numbers of rows in the whole base.
struct Statistics {
    int documents = 0;
    int styles = 0;
    int arborescences = 0;
    int niveaux = 0;
    int unitesTextuelles = 0; // nodes that have a text
    int feuilles = 0;
    int noeuds = 0;
    int references = 0;
    int termes = 0;
    int images = 0;
    int sons = 0;
    int films = 0;
    int fichiers = 0;
    int referencesFichiers = 0;

    bool operator==(const Statistics &) const = default;
};

Result<Statistics> countRows(Connection &connection);

} // namespace tarnel
