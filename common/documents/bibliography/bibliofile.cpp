#include "common/documents/bibliography/bibliofile.h"

#include "common/core/host.h"
#include "common/documents/records/keywordlines.h"
#include "common/documents/records/recordindex.h"

#include <array>

namespace
{

// The lines of a record, in the order in which they are written.
struct Line {
    QByteArrayView keyword;
    QString ReferenceBiblio::*field;
};
constexpr std::array<Line, 17> lines{ {
    { "une_ref_bibliographie", nullptr },
    { "le_sujet", &ReferenceBiblio::theme },
    { "la_reference", &ReferenceBiblio::reference },
    { "l_auteur", &ReferenceBiblio::auteurs },
    { "la_norme", &ReferenceBiblio::norme },
    { "le_titre", &ReferenceBiblio::titre },
    { "la_precision", &ReferenceBiblio::revue },
    { "mots_cles", &ReferenceBiblio::motsCles },
    { "l_edition", &ReferenceBiblio::edition },
    { "le_pays", &ReferenceBiblio::pays },
    { "le_num_volume", &ReferenceBiblio::volume },
    { "la_date", &ReferenceBiblio::date },
    { "l_annee", &ReferenceBiblio::annee },
    { "les_pages", &ReferenceBiblio::pages },
    { "l_isbn", &ReferenceBiblio::isbn },
    { "Modele_applicable", &ReferenceBiblio::modele },
    { "la_description", &ReferenceBiblio::description },
} };
constexpr int newRecord = 0;
constexpr int laReference = 2;
constexpr int laDescription = int(lines.size()) - 1;

constexpr auto referenceKeywords = [] {
    std::array<QByteArrayView, lines.size()> result;
    for (size_t i = 0; i < lines.size(); ++i)
        result[i] = lines[i].keyword;
    return result;
}();

// What the lines of a record take without any value.
constexpr qsizetype shortestRecord = [] {
    qsizetype characters = 0;
    for (const Line &line : lines)
        characters += line.keyword.size() + 2;
    return characters - 1;
}();

void writeReference(KeywordWriter &writer, const ReferenceBiblio &reference)
{
    writer.keyword(newRecord);
    for (int i = newRecord + 1; i < laDescription; ++i)
        writer.value(i, reference.*lines[size_t(i)].field);
    writer.longValue(laDescription, reference.description);
}

} // namespace

std::vector<ReferenceBiblio> readBibliographie(const QByteArray &bytes)
{
    KeywordReader reader(bytes, referenceKeywords);
    std::vector<ReferenceBiblio> references;
    references.reserve(size_t(bytes.size() / shortestRecord));
    while (reader.next()) {
        const int keyword = reader.keyword();
        if (keyword == newRecord) {
            references.emplace_back();
        } else if (!references.empty()) {
            takeValue(references.back().*lines[size_t(keyword)].field,
                noneIfMinusOne(keyword == laDescription ? reader.longValue() : reader.value()));
            if (keyword == laReference)
                showProgress(u"Lecture et enregistrment référence : ", references.back().reference);
        }
    }
    return references;
}

QByteArray writeBibliographie(const std::vector<ReferenceBiblio> &references)
{
    KeywordWriter writer(referenceKeywords);
    for (const ReferenceBiblio &reference : references)
        writeReference(writer, reference);
    return writer.bytes();
}

Result<std::vector<ReferenceBiblio>> readBiblioFile(const QString &path)
{
    showProgress("Lecture du fichier Bibliographie...");
    return readRecordFile(
        path, referenceKeywords, readBibliographie, "Ce fichier n'est pas une Bibliographie");
}

bool isBlank(const ReferenceBiblio &reference)
{
    for (const Line &line : lines)
        if (line.field && line.field != &ReferenceBiblio::modele && !(reference.*line.field).isEmpty())
            return false;
    return true;
}

void tidy(ReferenceBiblio &reference)
{
    for (const Line &line : lines)
        if (line.field && line.field != &ReferenceBiblio::description)
            tidyLine(reference.*line.field);
    tidyRubrique(reference.theme);
    if (reference.modele.isEmpty())
        reference.modele = modeleNonDefini;
}
