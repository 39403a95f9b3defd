#include "tarnel/core/exchange/memoimport.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/documents/memo/memofile.h"
#include "tarnel/core/exchange/importedfile.h"
#include "tarnel/core/exchange/linkedfiles.h"
#include "tarnel/core/exchange/outline.h"
#include "tarnel/core/text/unitformat.h"
#include "tarnel/database/base.h"

namespace tarnel
{

namespace
{

// The references to an item's files, one a line, then its own text.
Result<QString> textOf(const MemoItem &item, LinkedFiles &files)
{
    const std::pair<Domain, const QString &> links[]
        = { { Domain::Image, item.image }, { Domain::Son, item.son }, { Domain::Film, item.video } };
    QStringList lines;
    for (const auto &[domain, path] : links) {
        if (path.isEmpty())
            continue;
        const Result<QString> reference = files.cite(domain, path);
        if (!reference)
            return reference;
        lines << *reference;
    }
    if (!item.texte.isEmpty())
        lines << item.texte.text();
    return lines.join('\n');
}

Result<ImportedMemo> store(Base &base, MemoContent &memo, const MemoImportOrder &order)
{
    LinkedFiles files(base, order.document, order.path, order.filmDuration);
    OutlineBuilder outline;
    memo.branches.front().item.nom = fileNamePart(order.path);
    for (MemoBranche &branche : memo.branches) {
        const Result<QString> text = textOf(branche.item, files);
        if (!text)
            return Result<ImportedMemo>::failed(text.reason());
        outline.add(branche.niveau, trimBlanks(branche.item.nom),
            isBlankText(*text) ? QByteArray() : writeRtf(unitOfPlainText(*text)));
        branche.item = {}; // a large memo is never held twice
    }
    const auto nodes = base.niveaux().addOutline(order.document, noNode, outline.take());
    if (!nodes)
        return Result<ImportedMemo>::failed(nodes.reason());
    return ImportedMemo{ nodes->front(), files.missing() };
}

} // namespace

Result<ImportedMemo> ImporteAncienMemo(Base &base, const MemoImportOrder &order)
{
    const QString &path = order.path;
    const auto refused = [&](const QString &reason) {
        return Result<ImportedMemo>::failed(
            "Importation d'un ancien fichier Zozi impossible, une erreur c'est produite\n\n<" + path + ">\n"
            + reason);
    };
    if (const Outcome opened = checkOpens(path, "fichier Zozi"); !opened)
        return Result<ImportedMemo>::failed(opened.reason());
    Result<MemoContent> memo = readMemoFile(path);
    if (!memo)
        return refused(memo.reason());
    const auto imported = base.transaction([&] { return store(base, *memo, order); });
    return imported ? imported : refused(imported.reason());
}

} // namespace tarnel
