#include "common/core/desktop/installation.h"

#include "common/core/desktop/desktopentries.h"
#include "common/core/files.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

namespace
{

// The program's path as the line "Exec" of a desktop entry wants it: in quotes, and escaped twice, since
// every value of such a file is escaped as well.
QString execPath()
{
    QString path = QCoreApplication::applicationFilePath();
    for (const char *special : { "\\", "\"", "`", "$" })
        path.replace(special, QString("\\") + special);
    return '"' + path.replace("\\", "\\\\").replace("%", "%%") + '"';
}

Outcome writeNew(const QString &path, const QByteArray &bytes)
{
    QDir().mkpath(QFileInfo(path).absolutePath());
    return writeFile(path, bytes);
}

} // namespace

QString sharedFolder(const QString &name)
{
    QDir folder(QCoreApplication::applicationDirPath());
    do {
        if (const QFileInfo info(folder.filePath("share/" + name)); info.isDir())
            return info.absoluteFilePath();
    } while (folder.cdUp());
    return {};
}

Outcome registerDocumentTypes(const QString &name, const QString &resources, const QString &mimeType)
{
    if (defaultApplication({ mimeType }) || desktopEntry(name + ".desktop"))
        return Outcome::done();
    const auto entry = readFile(resources + '/' + name + ".desktop");
    const auto types = readFile(resources + '/' + name + ".xml");
    const auto icon = readFile(resources + '/' + name + ".svg");
    if (!entry || !types || !icon)
        return Outcome::failed("Fichier ou dossier introuvable");

    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    const QByteArray command = ("\nExec=" + execPath() + ' ').toUtf8();
    for (const Outcome &outcome : { writeNew(data + "/icons/hicolor/scalable/apps/" + name + ".svg", *icon),
             writeNew(data + "/mime/packages/" + name + ".xml", *types),
             writeNew(data + "/applications/" + name + ".desktop",
                 QByteArray(*entry).replace("\nExec=" + name.toUtf8() + ' ', command)) })
        if (!outcome)
            return outcome;
    // The desktop reads what these two gather; without them it learns of the types later.
    QProcess::startDetached("update-mime-database", { data + "/mime" });
    QProcess::startDetached("update-desktop-database", { data + "/applications" });
    return Outcome::done();
}
