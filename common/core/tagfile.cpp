#include "common/core/tagfile.h"

#include "common/core/files.h"
#include "common/core/text.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{

QByteArray withoutBlock(const QByteArray &bytes, int id)
{
    QByteArray kept;
    bool skipping = false;
    for (qsizetype start = 0; start < bytes.size();) {
        const qsizetype lineFeed = bytes.indexOf('\n', start);
        const QByteArray line = bytes.mid(start, lineFeed < 0 ? -1 : lineFeed + 1 - start);
        start += line.size();
        if (line.contains("<FILE") && lGetTagID(QString::fromLatin1(line)) == id)
            skipping = true;
        if (!skipping)
            kept += line;
        if (line.contains("</FILE>"))
            skipping = false;
    }
    return kept;
}

} // namespace

QString sGetTagAttribute(const QString &line, const QString &name)
{
    if (!line.contains(name))
        return {};
    QString value = RightOf(RightOf(line, name), "=");
    if (value.startsWith('"'))
        value.remove(0, 1);
    return LeftOf(value, value.contains('"') ? "\"" : " ");
}

int lGetTagID(const QString &line)
{
    const double id = std::nearbyint(numericValue(sGetTagAttribute(line, "ID")));
    return std::abs(id) <= std::numeric_limits<int>::max() ? int(id) : 0;
}

bool bUnitEntryExists(const UnitFileTable &table, int file, int id)
{
    return std::ranges::count(table.value(file).entries, id, &UnitFile::Entry::id) > 0;
}

Outcome RewriteUnitFile(UnitFileTable &table, int file, int id)
{
    if (!bUnitEntryExists(table, file, id))
        return Outcome::done();
    const auto failed = [](const QString &sentence, const QString &reason) {
        return Outcome::failed(sentence + "\n\n" + reason);
    };
    UnitFile &unit = table[file];
    const Result<QByteArray> bytes = readFile(unit.path);
    if (!bytes)
        return failed("Ouverture impossible" + unit.path, bytes.reason());
    if (const Outcome kept = BackupFile(unit.path, true); !kept)
        return failed("Erreur pendant la suppression d'un Objet Document", kept.reason());
    if (const Outcome written = writeFile(unit.path, withoutBlock(*bytes, id)); !written)
        return failed("Erreur lors de la copie du fichier <" + unit.path + '>', written.reason());
    *std::ranges::find(unit.entries, id, &UnitFile::Entry::id) = {};
    return Outcome::done();
}
