#include "common/core/zfileinfo.h"

#include "common/core/dates.h"
#include "common/core/heldfile.h"
#include "common/core/versionresource.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>

namespace
{

constexpr std::pair<const char *, QString zFileInfo::*> versionKeys[] = {
    { "CompanyName", &zFileInfo::CompanyName },
    { "FileDescription", &zFileInfo::FileDescription },
    { "FileVersion", &zFileInfo::FileVersion },
    { "InternalName", &zFileInfo::InternalName },
    { "LegalCopyright", &zFileInfo::LegalCopyright },
    { "OriginalFilename", &zFileInfo::OriginalFilename },
    { "ProductName", &zFileInfo::ProductName },
    { "ProductVersion", &zFileInfo::ProductVersion },
};

QString inThreeGroups(qint64 size)
{
    const QString digits = QString::number(size);
    const auto without = [&](int last) { return digits.left(std::max<qsizetype>(digits.size() - last, 0)); };
    return without(6) + ' ' + without(3).right(3) + ' ' + digits.right(3);
}

} // namespace

zFileInfo zFileInfo::withoutOpening(const QString &path)
{
    zFileInfo facts;
    const QFileInfo file(path);
    if (!file.isFile())
        return facts;
    facts.FileSize = inThreeGroups(file.size());
    if (file.size() >= 1000) {
        facts.FileSizeKo = facts.FileSize.chopped(4);
        facts.FileSizeMo = QString::number(file.size() / 1'000'000);
    }
    facts.FileDate = sDateDuJour(file.lastModified().date());
    facts.FileTime = file.lastModified().time().toString("HH:mm:ss");
    return facts;
}

void zFileInfo::PutFileName(const QString &path)
{
    *this = withoutOpening(path);
    QFile file(path);
    // Only a normal file has a size here. Opening a pipe would wait for its writer.
    if (FileSize.isEmpty() || isHeldFile(path) || !file.open(QIODevice::ReadOnly))
        return;
    const QHash<QString, QString> texts = versionTexts(file);
    for (const auto &[key, member] : versionKeys)
        this->*member = texts.value(key);
}
