#include "tarnel/core/description.h"

#include "common/core/dates.h"
#include "common/core/files.h"
#include "common/core/settings.h"
#include "common/core/textencoding.h"

#include <QCoreApplication>
#include <QDir>
#include <QRegularExpression>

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
    // Beside the description first, also when a link elsewhere leads to it: in a copied folder it still names
    // the original's.
    const QString &name = description.name;
    const QDir realFolder = QFileInfo(QFileInfo(descriptionPath).canonicalFilePath()).dir();
    for (const QString &path : { name, realFolder.filePath(name), QDir(description.folder).filePath(name),
             QDir(QCoreApplication::applicationDirPath()).filePath(name) })
        if (const QString found = findStoredFile(path, descriptionPath); !found.isEmpty())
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

} // namespace tarnel
