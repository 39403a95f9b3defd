#include "common/core/desktop/desktopentries.h"

#include "common/core/files.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QHash>
#include <QStandardPaths>
#include <QUrl>

namespace
{

// The files of the desktop all have this form: [groups] of key=value lines.
QHash<QString, QString> readGroup(const QString &path, const QString &group)
{
    QHash<QString, QString> values;
    const auto bytes = readFile(path);
    if (!bytes)
        return values;
    bool inside = false;
    for (const QString &raw : QString::fromUtf8(*bytes).split('\n')) {
        const QString line = raw.trimmed();
        if (line.startsWith('['))
            inside = line == '[' + group + ']';
        else if (const auto equals = line.indexOf('='); inside && equals > 0 && !line.startsWith('#'))
            values.insert(line.left(equals).trimmed(), line.mid(equals + 1).trimmed());
    }
    return values;
}

QString unescaped(const QString &value)
{
    QString text;
    for (qsizetype i = 0; i < value.size(); ++i) {
        if (value[i] != '\\' || i + 1 == value.size()) {
            text += value[i];
            continue;
        }
        const QChar code = value[++i];
        text += code == 's' ? ' ' : code == 'n' ? '\n' : code == 't' ? '\t' : code == 'r' ? '\r' : code;
    }
    return text;
}

// Blanks part the arguments, double quotes hold them together, a backslash inside quotes keeps the next
// character as it is.
QStringList arguments(const QString &exec)
{
    QStringList result;
    QString word;
    bool started = false, quoted = false;
    for (qsizetype i = 0; i < exec.size(); ++i) {
        const QChar c = exec[i];
        if (c == '"') {
            quoted = !quoted;
            started = true;
        } else if (c == ' ' && !quoted) {
            if (started)
                result += word;
            word.clear();
            started = false;
        } else {
            word += c == '\\' && quoted && i + 1 < exec.size() ? exec[++i] : c;
            started = true;
        }
    }
    if (started)
        result += word;
    return result;
}

std::optional<DesktopEntry> readEntry(const QString &path)
{
    const auto values = readGroup(path, "Desktop Entry");
    const auto isTrue = [&](const char *key) { return values.value(key) == "true"; };
    const auto starts
        = [](const QString &program) { return !QStandardPaths::findExecutable(program).isEmpty(); };
    if (values.value("Type") != "Application" || isTrue("Hidden") || isTrue("Terminal"))
        return {};
    if (const QString needed = unescaped(values.value("TryExec")); !needed.isEmpty() && !starts(needed))
        return {};
    const QStringList command = arguments(unescaped(values.value("Exec")));
    if (command.isEmpty() || !starts(command.first()))
        return {};
    return DesktopEntry{ path, unescaped(values.value("Name")), command, unescaped(values.value("Path")),
        values.value("Categories").split(';', Qt::SkipEmptyParts) };
}

QStringList applicationFolders()
{
    return QStandardPaths::standardLocations(QStandardPaths::ApplicationsLocation);
}

// "kde-editor.desktop" may also stand at kde/editor.desktop.
QString findEntryFile(const QString &folder, const QString &id)
{
    if (FileExists(folder + '/' + id))
        return folder + '/' + id;
    for (auto dash = id.indexOf('-'); dash >= 0; dash = id.indexOf('-', dash + 1)) {
        const QString inner = folder + '/' + id.left(dash);
        if (dash > 0 && QFileInfo(inner).isDir())
            if (const QString found = findEntryFile(inner, id.mid(dash + 1)); !found.isEmpty())
                return found;
    }
    return {};
}

// The user's and the system's choices, the strongest first.
QStringList preferenceFiles()
{
    const QStringList desktops
        = qEnvironmentVariable("XDG_CURRENT_DESKTOP").toLower().split(':', Qt::SkipEmptyParts);
    QStringList files;
    for (const QString &folder :
        QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation) + applicationFolders()) {
        for (const QString &desktop : desktops)
            files += folder + '/' + desktop + "-mimeapps.list";
        files += folder + "/mimeapps.list";
    }
    return files;
}

// The entries that the desktop has for a type: chosen ones, then added ones, then all that know it.
QStringList associations(const QString &mimeType)
{
    QStringList chosen, added, removed;
    const auto ids = [&](const QString &file, const char *group) {
        return readGroup(file, group).value(mimeType).split(';', Qt::SkipEmptyParts);
    };
    const auto addKept = [&](const QStringList &names) {
        for (const QString &name : names)
            if (!removed.contains(name))
                added += name;
    };
    for (const QString &file : preferenceFiles()) {
        if (!FileExists(file))
            continue;
        chosen += ids(file, "Default Applications");
        addKept(ids(file, "Added Associations"));
        removed += ids(file, "Removed Associations");
    }
    for (const QString &folder : applicationFolders())
        addKept(ids(folder + "/mimeinfo.cache", "MIME Cache"));
    return chosen + added;
}

} // namespace

QStringList DesktopEntry::commandFor(const QString &document) const
{
    const QUrl url = document.startsWith('/') ? QUrl::fromLocalFile(document) : QUrl(document);
    bool taken = false;
    QStringList result;
    for (const QString &part : command) {
        if (part == "%f" || part == "%F" || part == "%u" || part == "%U") {
            if (!document.isEmpty() && !taken)
                result += part.toLower() == "%f" ? document : url.toString(QUrl::FullyEncoded);
            taken = true;
            continue;
        }
        QString argument;
        for (qsizetype i = 0; i < part.size(); ++i) {
            if (part[i] != '%' || i + 1 == part.size()) {
                argument += part[i];
                continue;
            }
            const QChar code = part[++i];
            if (code == '%')
                argument += '%';
            else if (code == 'c')
                argument += name;
            else if (code == 'k')
                argument += path;
            else if (QString("fFuU").contains(code)) {
                argument += code.toLower() == 'f' ? document : url.toString(QUrl::FullyEncoded);
                taken = true;
            }
        }
        if (!argument.isEmpty() || part.isEmpty())
            result += argument;
    }
    if (!taken && !document.isEmpty())
        result += document;
    return result;
}

std::optional<DesktopEntry> desktopEntry(const QString &id)
{
    for (const QString &folder : applicationFolders())
        if (const QString file = findEntryFile(folder, id); !file.isEmpty())
            return readEntry(file); // a stronger folder hides the entries of the others
    return {};
}

std::optional<DesktopEntry> defaultApplication(const QStringList &mimeTypes)
{
    for (const QString &mimeType : mimeTypes)
        for (const QString &id : associations(mimeType))
            if (const auto entry = desktopEntry(id))
                return entry;
    return {};
}

std::optional<DesktopEntry> applicationOfCategory(const QString &category)
{
    for (const QString &folder : applicationFolders()) {
        QDirIterator files(folder, { "*.desktop" }, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext())
            if (const auto entry = readEntry(files.next()); entry && entry->categories.contains(category))
                return entry;
    }
    return {};
}
