#include "tarnel/core/glossary/termeimport.h"

#include "common/documents/glossary/glossaire.h"
#include "common/documents/glossary/glossairefile.h"
#include "tarnel/core/exchange/importedfile.h"
#include "tarnel/database/base.h"

#include <QHash>

namespace tarnel
{

namespace
{

Outcome storeTermes(Base &base, RecordId document, const std::vector<TermeGlossaire> &termes)
{
    QHash<QString, RecordId> sujets;
    std::vector<TermeRecord> records;
    records.reserve(termes.size());
    for (const TermeGlossaire &terme : termes) {
        RecordId &sujet = sujets[terme.sujet];
        if (sujet == 0) {
            const auto added = base.themes().add(document, Domain::Glossaire, terme.sujet);
            if (!added)
                return Outcome::failed(added.reason());
            sujet = added->id;
        }
        records.push_back({ .document = document,
            .theme = sujet,
            .terme = terme.mot,
            .definition = terme.definition.text() });
    }
    return base.termes().addAll(records);
}

} // namespace

Outcome ImporteFichierGlossaire(Base &base, RecordId document, const QString &path)
{
    const QString failure = "Chargement du Glossaire <" + path + "> impossible, erreur de lecture.\n\n";
    if (const Outcome opened = checkOpens(path, "Glossaire"); !opened)
        return opened;
    auto read = readGlossaireFile(path);
    if (!read)
        return Outcome::failed(failure + read.reason());

    const std::vector<TermeGlossaire> termes = completedTermes(std::move(*read));
    const Outcome stored = base.transaction([&] { return storeTermes(base, document, termes); });
    return stored ? stored : Outcome::failed(failure + stored.reason());
}

} // namespace tarnel
