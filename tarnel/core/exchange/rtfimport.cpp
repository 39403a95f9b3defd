#include "tarnel/core/exchange/rtfimport.h"

#include "common/core/host.h"
#include "common/core/markup/rtfsections.h"
#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"
#include "tarnel/core/exchange/outline.h"
#include "tarnel/database/base.h"

#include <algorithm>

namespace tarnel
{

namespace
{

DocumentRecord propertiesOf(const RtfInformation &information, const QString &path)
{
    DocumentRecord document;
    document.titre = oneLine(information.sRtfInfoTitle());
    if (document.titre.trimmed().isEmpty())
        document.titre = fileStem(path);
    document.sujet = information.sRtfInfoSubject();
    document.auteur = information.sRtfInfoAuthor();
    document.manager = information.sRtfInfoManager();
    document.organisation = information.sRtfInfoCompany();
    document.categorie = information.sRtfInfoCategory();
    document.motsCles = information.sRtfInfoKeywords();
    document.commentaire = information.sRtfInfoComment();
    document.version = information.sRtfInfoVersion();
    return document;
}

std::vector<NewNiveau> outlineOf(std::vector<RtfSection> sections)
{
    OutlineBuilder outline;
    // Text before the first heading stands beside the headings of the first level.
    for (RtfSection &section : sections)
        outline.add(std::max(section.level, 1), section.title, std::move(section.rtf));
    return outline.take();
}

Result<RecordId> store(Base &base, const DocumentRecord &document, const std::vector<NewNiveau> &outline)
{
    const BusyScope busy("Insertion d'un nouveau Document...");
    return base.transaction([&]() -> Result<RecordId> {
        const Result<RecordId> id = base.documents().add(document);
        if (!id)
            return id;
        showProgress("Mise à jour des caractéristiques dans la base...");
        const auto nodes = base.niveaux().addOutline(*id, noNode, outline);
        return nodes ? id : Result<RecordId>::failed(nodes.reason());
    });
}

} // namespace

Result<RecordId> ImportRtfDocument(Base &base, const QString &path)
{
    const auto refused = [&](const QString &reason) {
        return Result<RecordId>::failed("Problème lors de la lecture du fichier <" + path + ">\n\n" + reason);
    };
    const Result<QByteArray> bytes = readRtfFile(path);
    if (!bytes)
        return Result<RecordId>::failed(
            "Ouverture du fichier <" + path + "> impossible.\n\n" + bytes.reason());
    if (!bytes->startsWith("{\\rtf"))
        return refused("Ce fichier n'est pas un document RTF.");
    RtfSections file = rtfSections(*bytes);
    if (!file.report.isWhole)
        return refused("Ce fichier est endommagé ou incomplet.");

    const Result<RecordId> id
        = store(base, propertiesOf(file.information, path), outlineOf(std::move(file.sections)));
    return id ? id : refused(id.reason());
}

} // namespace tarnel
