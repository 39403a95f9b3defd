#include "common/documents/bibliography/separatedreferences.h"

#include "common/core/table.h"
#include "common/core/text.h"

#include <algorithm>

const SeparatedFields &defaultSeparatedFields()
{
    static const SeparatedFields fields{ &ReferenceBiblio::auteurs, &ReferenceBiblio::titre,
        &ReferenceBiblio::revue, &ReferenceBiblio::edition, &ReferenceBiblio::pays, &ReferenceBiblio::volume,
        &ReferenceBiblio::date, &ReferenceBiblio::pages, &ReferenceBiblio::annee, &ReferenceBiblio::isbn,
        &ReferenceBiblio::description };
    return fields;
}

QString EcritChampsReference(const ReferenceBiblio &reference, const SeparatedFields &fields,
    const QString &separator, const RenderStyle &style)
{
    const bool hasNorme = std::ranges::find(fields, &ReferenceBiblio::norme) != fields.end();
    QString line;
    line.reserve(300); // most references fit
    for (const auto field : fields) {
        const bool isAuthor = field == &ReferenceBiblio::auteurs && !hasNorme;
        const QString &value = isAuthor ? authorOf(reference, style) : reference.*field;
        line += quotedField(style.valuesAsStored ? value : trimBlanks(value), separator) + separator;
    }
    return line + '\n';
}
