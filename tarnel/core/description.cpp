#include "tarnel/core/description.h"

#include "common/core/dates.h"
#include "common/core/files.h"
#include "common/core/settings.h"
#include "common/core/textencoding.h"

#include <QCoreApplication>
#include <QDir>
#include <QRegularExpression>
#include <algorithm>

namespace tarnel
{

namespace
{

const QString section = "Base";
constexpr qint64 largestDescription = 1 << 20;

Outcome checkIsDescription(const QString &path)
{
    const Outcome foreign = Outcome::failed("Ce fichier n'est pas la description d'une base Tarnel");
    if (QFileInfo(path).size() > largestDescription)
        return foreign;
    const auto bytes = readFile(path);
    if (!bytes)
        return Outcome::failed(bytes.reason());
    static const QRegularExpression header(R"(^\h*\[\h*Base\h*\]\h*$)",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    const QString text = decodeText(*bytes);
    return !text.contains(QChar(0)) && text.contains(header) ? Outcome::done() : foreign;
}

// name2.bdd, when it is this base's. A base called name2 may stand there as well: then only the copy of the
// old database tells, which a new one of that name leaves.
QString ownSecondDatabase(const QString &description)
{
    const QString second = secondDatabaseBeside(description);
    const QString itsDescription = second.chopped(4) + ".tvq";
    const bool isOwn = findStoredFile(itsDescription, description).isEmpty()
        || FileExists(databaseBeside(description) + ".old");
    return isOwn && FileExists(second) ? second : QString();
}

// Whether a description beside this one bears the name of `database`, or stores it too.
bool belongsToAnother(const QString &database, const QString &description)
{
    const QFileInfoList descriptions
        = QFileInfo(description).dir().entryInfoList({ "*.tvq" }, QDir::Files | QDir::Hidden);
    return std::ranges::any_of(descriptions, [&](const QFileInfo &each) {
        const QString path = each.filePath();
        if (sameFile(path, description))
            return false;
        const auto other = readDescription(path);
        return findStoredFile(databaseBeside(path), path) == database
            || (other && findStoredFile(other->name, path) == database);
    });
}

} // namespace

Result<Description> readDescription(const QString &path)
{
    if (const Outcome checked = checkIsDescription(path); !checked)
        return Result<Description>::failed(checked.reason());
    const IniFile file(path);
    Description description{
        .name = fileNamePart(file.sGetIniString(section, "nom", databaseBeside(path))),
        .folder = file.sGetIniString(section, "chemin", QFileInfo(path).absolutePath()),
    };
    if (const int tab = file.iGetIniInt(section, "barre2", -1); tab >= 0 && tab < domainCount)
        description.lastDomain = Domain(tab);
    return description;
}

QString findDatabase(const Description &description, const QString &descriptionPath)
{
    // A link elsewhere leads to the description, and so to what lies beside that.
    const QString realPath = QFileInfo(descriptionPath).canonicalFilePath();
    const QString named = findStoredFile(description.name, realPath);
    const QString ownName = findStoredFile(databaseBeside(realPath), realPath);
    const QString second = description.name.endsWith("2.bdd") ? ownSecondDatabase(realPath) : QString();
    // A duplicate or a renamed copy still names the database of its original, which may be a second one.
    if (named.isEmpty() || named == second || (named != ownName && belongsToAnother(named, realPath)))
        for (const QString &own : { second, ownName })
            if (!own.isEmpty())
                return own;
    if (!named.isEmpty())
        return named;
    for (const QDir &folder : { QDir(description.folder), QDir(QCoreApplication::applicationDirPath()) })
        if (const QString found = findStoredFile(folder.filePath(description.name), descriptionPath);
            !found.isEmpty())
            return found;
    return {};
}

Outcome writeDescription(const QString &path, const QString &database, std::optional<LastPlace> place)
{
    IniFile file(path);
    file.PutIniString(section, "nom", QFileInfo(database).fileName());
    file.PutIniString(section, "chemin", QFileInfo(database).absolutePath());
    file.PutIniString(section, "date", sDateDuJour());
    if (place) {
        file.PutIniInt(section, "barre1", place->document);
        file.PutIniInt(section, "barre2", int(place->domain));
    }
    return file.save();
}

QString databaseBeside(const QString &descriptionPath)
{
    const QFileInfo file(descriptionPath);
    return file.absoluteDir().filePath(file.completeBaseName() + ".bdd");
}

QString secondDatabaseBeside(const QString &descriptionPath)
{
    const QFileInfo file(descriptionPath);
    return file.absoluteDir().filePath(file.completeBaseName().toLower() + "2.bdd");
}

} // namespace tarnel
