#include "common/core/tagfile.h"

#include "common/core/files.h"
#include "common/core/text.h"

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

Outcome RewriteUnitFile(const QString &path, int id)
{
    const Result<QByteArray> bytes = readFile(path);
    if (!bytes)
        return Outcome::failed(bytes.reason());
    if (const Outcome kept = BackupFile(path, true); !kept)
        return kept;
    return writeFile(path, withoutBlock(*bytes, id));
}
