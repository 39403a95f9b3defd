#include "tarnel/core/bibliography/referenceimport.h"

#include "common/core/text.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/records/recordindex.h"
#include "tarnel/core/bibliography/keys.h"
#include "tarnel/core/bibliography/referenceentry.h"
#include "tarnel/core/bibliography/storedbiblio.h"
#include "tarnel/core/exchange/importedfile.h"
#include "tarnel/database/base.h"

#include <QHash>
#include <QMap>
#include <QSet>

namespace tarnel
{

namespace
{

constexpr int numbersShown = 40; // for each message of a summary

// Takes the refused references out.
ImportReport sortOut(std::vector<ReferenceRecord> &references, OnRefusal onRefusal)
{
    ImportReport report;
    std::vector<ReferenceRecord> accepted;
    accepted.reserve(references.size());
    for (size_t i = 0; i < references.size(); ++i) {
        tidyRubrique(references[i].themeLabel);
        if (const auto refusal = referenceRefusal(references[i])) {
            report.refusals.push_back({ int(i), refusal->message });
            if (onRefusal == OnRefusal::Stop)
                break;
        } else {
            accepted.push_back(std::move(references[i]));
        }
    }
    references = std::move(accepted);
    report.stored = int(references.size());
    return report;
}

using KeysByTheme = QHash<RecordId, QSet<QString>>;

// Adds the themes that are new, and reads the keys of those that are not.
Result<KeysByTheme> assignThemes(Base &base, RecordId document, std::vector<ReferenceRecord> &references)
{
    KeysByTheme keys;
    QHash<QString, RecordId> themes;
    for (ReferenceRecord &reference : references) {
        RecordId &theme = themes[reference.themeLabel];
        if (theme == 0) {
            const auto added = base.themes().add(document, Domain::Bibliographie, reference.themeLabel);
            const auto listed
                = added ? base.references().list(added->id) : Result<Labels>::failed(added.reason());
            if (!listed)
                return Result<KeysByTheme>::failed(listed.reason());
            theme = added->id;
            for (const Label &key : *listed)
                keys[theme].insert(key.text);
        }
        reference.document = document;
        reference.theme = theme;
    }
    return keys;
}

// The keys of the file are served first, or a new key could take the one of a later record.
void assignKeys(std::vector<ReferenceRecord> &references, KeysByTheme taken)
{
    std::vector<ReferenceRecord *> keyless;
    for (ReferenceRecord &reference : references) {
        QSet<QString> &keys = taken[reference.theme];
        reference.reference = trimBlanks(reference.reference);
        if (reference.reference.isEmpty() || keys.contains(reference.reference))
            keyless.push_back(&reference);
        else
            keys.insert(reference.reference);
    }
    for (ReferenceRecord *reference : keyless) {
        QSet<QString> &keys = taken[reference->theme];
        reference->reference = sGenereCleReference(
            reference->auteur, reference->annee, [&](const QString &key) { return keys.contains(key); });
        keys.insert(reference->reference);
    }
}

Outcome assignModeles(Base &base, std::vector<ReferenceRecord> &references)
{
    const auto modeles = base.modeles().list();
    if (!modeles)
        return Outcome::failed(modeles.reason());
    QSet<QString> names;
    for (const Label &modele : *modeles)
        names.insert(modele.text.toCaseFolded());
    for (ReferenceRecord &reference : references)
        if (!names.contains(reference.modele.toCaseFolded()))
            reference.modele = QStringLiteral("Modèle par défaut");
    return Outcome::done();
}

} // namespace

Result<ImportReport> storeImportedReferences(
    Base &base, RecordId document, std::vector<ReferenceRecord> references, OnRefusal onRefusal)
{
    using Report = Result<ImportReport>;
    const ImportReport report = sortOut(references, onRefusal);
    return base.transaction([&]() -> Report {
        auto keys = assignThemes(base, document, references);
        if (!keys)
            return Report::failed(keys.reason());
        assignKeys(references, std::move(*keys));
        if (const Outcome assigned = assignModeles(base, references); !assigned)
            return Report::failed(assigned.reason());
        const Outcome added = base.references().addAll(references);
        return added ? Report(report) : Report::failed(added.reason());
    });
}

Result<ImportReport> ImporteFichierBiblio(Base &base, RecordId document, const QString &path)
{
    const auto failure = [&](const QString &reason) {
        return Result<ImportReport>::failed(
            "Importation de la base Bibliographie impossible, une erreur est survenue.\n\n<" + path + ">\n"
            + reason);
    };
    if (const Outcome opened = checkOpens(path, "fichier Bibliographie"); !opened)
        return Result<ImportReport>::failed(opened.reason());
    auto read = readBiblioFile(path);
    if (!read)
        return failure(read.reason());

    std::vector<ReferenceRecord> references;
    references.reserve(read->size());
    for (ReferenceBiblio &reference : *read) {
        tidy(reference);
        references.push_back(recordOf(std::move(reference)));
    }
    const auto report = storeImportedReferences(base, document, std::move(references), OnRefusal::Skip);
    return report ? report : failure(report.reason());
}

QString refusalSummary(const ImportReport &report)
{
    QMap<QString, QStringList> numbers;
    for (const ImportReport::Refusal &refusal : report.refusals)
        numbers[refusal.message] << QString::number(refusal.index + 1);
    QStringList paragraphs;
    for (const auto &[message, refused] : numbers.asKeyValueRange()) {
        QString paragraph = message + '\n'
            + (refused.size() == 1 ? "Référence non importée : n° " : "Références non importées : n° ")
            + refused.mid(0, numbersShown).join(", ");
        if (refused.size() > numbersShown)
            paragraph += QString("... (%1 en tout)").arg(refused.size());
        paragraphs << paragraph;
    }
    return paragraphs.join("\n\n");
}

} // namespace tarnel
