#include "tarnel/docwindow/references/unitstatistics.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/core/textstatistics.h"
#include "tarnel/docwindow/editionform.h"

namespace tarnel
{

void StatistiquesUniteTextuelle(EditionForm &window)
{
    // A line end counts as the two characters that it takes in a text file.
    const QString text = editorText(window.document().text())
                             .remove(QChar::ObjectReplacementCharacter)
                             .replace('\n', "\r\n");
    TextStatistics counts;
    CountTextStatistics(text, counts);
    InfoMessage(QString("Statistiques sur l'unité textuelle courante : \n\n"
                        "\tNombre de mots : %1\n"
                        "\tNombre de caractères : %2\n"
                        "\tNombre de caractères séparateurs : %3")
                    .arg(counts.words)
                    .arg(counts.characters)
                    .arg(counts.blanks));
}

} // namespace tarnel
