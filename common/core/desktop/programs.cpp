#include "common/core/desktop/programs.h"

#include "common/core/desktop/desktopentries.h"
#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/host.h"

#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QProcess>
#include <QStandardPaths>
#include <QUrl>

namespace
{

const QString noAssociation = "Pas d'association pour cette extension de fichier";

Outcome start(const QStringList &command, const QString &folder = {})
{
    QProcess process;
    process.setProgram(command.first());
    process.setArguments(command.mid(1));
    // In a folder that stays: a program that outlives this one must not hold a removable disk.
    process.setWorkingDirectory(folder.isEmpty() ? QDir::homePath() : folder);
    process.setStandardInputFile(QProcess::nullDevice());
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    if (process.startDetached())
        return Outcome::done();
    return Outcome::failed("Le programme " + command.first() + " n'a pas pu être lancé");
}

std::optional<DesktopEntry> entryOf(DesktopProgram program)
{
    switch (program) {
    case DesktopProgram::TextEditor:
        return defaultApplication({ "text/plain" });
    case DesktopProgram::WordProcessor:
        return defaultApplication({ "application/msword", "application/vnd.oasis.opendocument.text",
            "application/rtf", "text/rtf" });
    case DesktopProgram::WebBrowser:
        return defaultApplication({ "x-scheme-handler/https", "x-scheme-handler/http", "text/html" });
    case DesktopProgram::ImageViewer:
        return defaultApplication({ "image/bmp", "image/png", "image/jpeg" });
    case DesktopProgram::FileManager:
        return defaultApplication({ "inode/directory" });
    case DesktopProgram::SystemMonitor:
        // Small gauges for the panel share the category with the programs that show what is running.
        for (const char *id :
            { "org.gnome.SystemMonitor", "gnome-system-monitor", "org.kde.plasma-systemmonitor",
                "org.kde.ksysguard", "mate-system-monitor", "xfce4-taskmanager", "lxtask" })
            if (const auto entry = desktopEntry(QString(id) + ".desktop"))
                return entry;
        return applicationOfCategory("Monitor");
    }
    return {};
}

// A type, its other names, and the more general types that its programs open as well.
QStringList typesOf(const QString &path)
{
    const QMimeDatabase database;
    const QMimeType type = database.mimeTypeForFile(
        path, isHeldFile(path) ? QMimeDatabase::MatchExtension : QMimeDatabase::MatchDefault);
    QStringList types = QStringList(type.name()) + type.aliases() + type.allAncestors();
    types.removeAll("application/octet-stream");
    return types;
}

// What the user named in the settings, as program and arguments; empty when there is no such program.
QStringList chosenCommand(const QString &setting)
{
    const QString text = setting.trimmed();
    if (text.isEmpty())
        return {};
    if (const QString program = QStandardPaths::findExecutable(text); !program.isEmpty())
        return { program };
    QStringList words = QProcess::splitCommand(text);
    const QString program = words.isEmpty() ? QString() : QStandardPaths::findExecutable(words.first());
    if (program.isEmpty())
        return {};
    words.first() = program;
    return words;
}

bool isProgram(const QString &path)
{
    const QFileInfo info(path);
    if (!info.isFile() || !info.isExecutable() || isHeldFile(path))
        return false;
    QFile file(path);
    return file.open(QIODevice::ReadOnly) && file.read(4) == "\177ELF";
}

bool reportStart(const QString &path, const Outcome &started)
{
    if (!started)
        ErrorReport("Lancement document : " + path, started.reason());
    return bool(started);
}

Outcome openAddress(const QString &address)
{
    if (QDesktopServices::openUrl(QUrl(address, QUrl::TolerantMode)))
        return Outcome::done();
    return startDesktopProgram(DesktopProgram::WebBrowser, address);
}

} // namespace

bool hasDesktopProgram(DesktopProgram program)
{
    return entryOf(program).has_value();
}

Outcome startDesktopProgram(DesktopProgram program, const QString &file)
{
    const auto entry = entryOf(program);
    return entry ? start(entry->commandFor(file), entry->folder)
                 : Outcome::failed("Aucun programme de ce type n'est installé");
}

bool hasProgramFor(const QString &program, const QString &path)
{
    return !chosenCommand(program).isEmpty() || defaultApplication(typesOf(path));
}

Outcome openDocument(const QString &path)
{
    const QFileInfo info(path);
    if (path.isEmpty() || !info.exists())
        return Outcome::failed("Fichier introuvable");
    const QString whole = info.absoluteFilePath();
    // The desktop's opener says yes to every document and fails later in silence when no program knows its
    // type, so that is asked first.
    const auto entry = defaultApplication(typesOf(whole));
    if (!entry)
        return Outcome::failed(noAssociation);
    if (QDesktopServices::openUrl(QUrl::fromLocalFile(whole)))
        return Outcome::done();
    return start(entry->commandFor(whole), entry->folder);
}

Outcome openDocumentWith(const QString &program, const QString &path)
{
    const QStringList command = chosenCommand(program);
    if (command.isEmpty())
        return openDocument(path);
    if (!QFileInfo::exists(path))
        return Outcome::failed("Fichier introuvable");
    return start(command + QStringList(QFileInfo(path).absoluteFilePath()));
}

bool bShellExecuteOpen(const QString &path)
{
    return reportStart(path, openDocument(path));
}

bool runOrOpen(const QString &path)
{
    return reportStart(
        path, isProgram(path) ? start({ QFileInfo(path).absoluteFilePath() }) : openDocument(path));
}

void OpenInWebBrowser(const QString &target, const QString &program)
{
    const BusyScope busy;
    const bool isAddress = !FileExists(target) && target.contains("://");
    const QStringList command = chosenCommand(program);
    const Outcome outcome = target.isEmpty() ? startDesktopProgram(DesktopProgram::WebBrowser)
        : isAddress && command.isEmpty()     ? openAddress(target)
        : isAddress                          ? start(command + QStringList(target))
                                             : openDocumentWith(program, target);
    reportStart(target, outcome);
}
