#include "tarnel/database/filerepository.h"

#include "common/core/desktop/volumes.h"
#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/zfileinfo.h"
#include "tarnel/database/engine/statement.h"

#include <QFileInfo>

namespace tarnel
{

namespace
{

const TextColumns<ReferenceFichier> fileTexts = {
    { "Nom", &ReferenceFichier::nom },
    { "Localisation", &ReferenceFichier::localisation },
    { "LibelleSupport", &ReferenceFichier::libelleSupport },
    { "Date", &ReferenceFichier::date },
    { "Heure", &ReferenceFichier::heure },
    { "TailleKo", &ReferenceFichier::tailleKo },
    { "Version", &ReferenceFichier::version },
    { "Copyright", &ReferenceFichier::copyright },
    { "Product", &ReferenceFichier::product },
    { "Societe", &ReferenceFichier::societe },
};

void readFacts(ReferenceFichier &file)
{
    const QString path = file.path();
    const zFileInfo info = isHeldFile(path) ? zFileInfo::withoutOpening(path) : zFileInfo(path);
    file.date = info.FileDate;
    file.heure = info.FileTime;
    file.tailleKo = info.FileSizeKo.trimmed().isEmpty() ? "0" : info.FileSizeKo.trimmed();
    file.version = info.FileVersion;
    file.copyright = info.LegalCopyright;
    file.product = info.ProductName;
    file.societe = info.CompanyName;
}

} // namespace

QString ReferenceFichier::path() const
{
    if (nom.isEmpty() || localisation.isEmpty())
        return nom;
    return localisation + (localisation.endsWith('/') ? "" : "/") + nom;
}

Result<std::optional<ReferenceFichier>> FileRepository::find(RecordId id)
{
    const QString failure = "Erreur de positionnement sur la Référence Fichier n°" + QString::number(id);
    return m_connection.attempt(failure, [&]() -> std::optional<ReferenceFichier> {
        Statement row(m_connection,
            "SELECT Identifiant, IdentifiantDocument, [Type Drive]" + selectionOf(fileTexts)
                + " FROM ReferenceFichier e WHERE Identifiant = ?",
            id);
        if (!row.next())
            return {};
        ReferenceFichier file;
        row.read(file.id, file.document, file.typeDrive);
        readTexts(row, fileTexts, file);
        return file;
    });
}

Result<RecordId> FileRepository::add(RecordId document, const QString &path)
{
    if (!FileExists(path))
        return Result<RecordId>::failed("Fichier inexistant : " + path);
    const QFileInfo place(path);
    ReferenceFichier file;
    file.nom = place.fileName();
    file.localisation = place.isAbsolute() ? place.path() : place.absolutePath();
    file.libelleSupport = sGetVolumeLabel(file.localisation);
    readFacts(file);

    Cells cells = cellsOf(fileTexts, file);
    cells.push_back({ "IdentifiantDocument", document });
    cells.push_back({ "Type Drive", int(iGetDriveType(file.localisation)) });
    return m_connection.attempt("Ajout d'une nouvelle référence fichier <" + file.nom + "> impossible.",
        [&] { return insertRow(m_connection, "ReferenceFichier", cells); });
}

Outcome FileRepository::refresh(ReferenceFichier file)
{
    if (!FileExists(file.path()) || !QFileInfo(file.path()).isReadable())
        return Outcome::done();
    readFacts(file);
    return m_connection.attempt("Erreur lors de la mise à jour de l'enregistrement de la Référence Fichier n°"
            + QString::number(file.id),
        [&] {
            updateRow(m_connection, "ReferenceFichier", "Identifiant", file.id, cellsOf(fileTexts, file));
        });
}

Outcome FileRepository::remove(RecordId id)
{
    return m_connection.attempt(
        "Erreur lors de la suppression de l'enregistrement de la Référence Fichier n°" + QString::number(id),
        [&] { Statement(m_connection, "DELETE FROM ReferenceFichier WHERE Identifiant = ?", id).run(); });
}

} // namespace tarnel
