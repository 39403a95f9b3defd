#include "common/documents/glossary/glossairefile.h"

#include "common/core/host.h"
#include "common/documents/records/keywordlines.h"
#include "common/documents/records/recordindex.h"

namespace
{

enum TermeKeyword { MotGlossaire, LeMot, LeSujet, LaDefinition };
constexpr QByteArrayView termeKeywords[] = { "mot_glossaire", "le_mot", "le_sujet", "la_definition" };

void writeTerme(KeywordWriter &writer, const TermeGlossaire &terme)
{
    writer.keyword(MotGlossaire);
    writer.value(LeMot, terme.mot);
    writer.value(LeSujet, terme.sujet);
    writer.longValue(LaDefinition, terme.definition.text());
}

} // namespace

std::vector<TermeGlossaire> readGlossaire(const QByteArray &bytes)
{
    std::vector<TermeGlossaire> termes;
    KeywordReader reader(bytes, termeKeywords);
    while (reader.next()) {
        if (reader.keyword() == MotGlossaire) {
            termes.emplace_back();
            continue;
        }
        if (termes.empty())
            continue;
        TermeGlossaire &terme = termes.back();
        switch (reader.keyword()) {
        case LeMot:
            takeValue(terme.mot, reader.value());
            break;
        case LeSujet:
            takeValue(terme.sujet, noneIfMinusOne(reader.value()));
            break;
        case LaDefinition:
            if (const QString definition = reader.longValue(); !definition.isEmpty())
                terme.definition = definition;
            break;
        }
    }
    return termes;
}

QByteArray writeGlossaire(const std::vector<TermeGlossaire> &termes)
{
    showProgress("Sauvegarde du Terme...");
    KeywordWriter writer(termeKeywords);
    for (const TermeGlossaire &terme : termes)
        writeTerme(writer, terme);
    return writer.bytes();
}

Result<std::vector<TermeGlossaire>> readGlossaireFile(const QString &path)
{
    showProgress("Lecture du fichier Glossaire...");
    return readRecordFile(path, termeKeywords, readGlossaire, "Ce fichier n'est pas un Glossaire");
}

// No list would show a term without a word.
std::vector<TermeGlossaire> completedTermes(std::vector<TermeGlossaire> termes)
{
    std::erase_if(termes, [](const TermeGlossaire &terme) {
        return terme.mot.isEmpty() && terme.sujet.isEmpty() && terme.definition.isEmpty();
    });
    for (TermeGlossaire &terme : termes) {
        tidy(terme);
        if (terme.mot.isEmpty())
            terme.mot = "_";
    }
    return termes;
}

void tidy(TermeGlossaire &terme)
{
    tidyLine(terme.mot);
    tidyRubrique(terme.sujet);
}
