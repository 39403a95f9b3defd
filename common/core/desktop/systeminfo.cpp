#include "common/core/desktop/systeminfo.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QSysInfo>

namespace
{

// The first "key : value" line of a file of the system.
QString valueIn(const QString &path, const QString &key)
{
    const auto bytes = readFile(path);
    if (bytes)
        for (const QString &line : QString::fromUtf8(*bytes).split('\n'))
            if (const auto colon = line.indexOf(':'); colon > 0 && line.left(colon).trimmed() == key)
                return line.mid(colon + 1).trimmed();
    return {};
}

qint64 kilobytes(const QString &key)
{
    return valueIn("/proc/meminfo", key).section(' ', 0, 0).toLongLong();
}

QString shownKilobytes(qint64 number)
{
    if (number <= 0)
        return {};
    QString text = QString::number(number);
    for (auto at = text.size() - 3; at > 0; at -= 3)
        text.insert(at, '.');
    return text + " Ko";
}

QString processor()
{
    for (const char *key : { "model name", "Model", "Hardware" }) // the last two on small boards
        if (const QString name = valueIn("/proc/cpuinfo", key); !name.isEmpty())
            return name.simplified();
    return QSysInfo::currentCpuArchitecture();
}

// The system cuts its own name for a program after 15 characters; the command line has the rest.
QString processName(const QString &folder)
{
    const auto command = readFile(folder + "/cmdline");
    if (!command || command->isEmpty()) // a thread of the system, or a program that has just ended
        return {};
    const auto name = readFile(folder + "/comm");
    const QString known = name ? QString::fromUtf8(*name).trimmed() : QString();
    const QString whole = fileNamePart(QString::fromUtf8(command->split('\0').first()));
    return known.isEmpty() || whole.startsWith(known) ? whole.section(' ', 0, 0) : known;
}

} // namespace

SystemInfo systemInfo()
{
    const qint64 memory = kilobytes("MemTotal");
    return {
        .programFolder = QCoreApplication::applicationDirPath(),
        .settingsFolder = QFileInfo(Host::current().settings().path()).absolutePath(),
        .physicalMemory = shownKilobytes(memory),
        .virtualMemory = shownKilobytes(memory + kilobytes("SwapTotal")),
        .processor = processor(),
        .system = QSysInfo::prettyProductName(),
        .version = "Linux " + QSysInfo::kernelVersion(),
    };
}

QStringList runningProcesses()
{
    QList<int> numbers;
    for (const QString &entry : QDir("/proc").entryList(QDir::Dirs))
        if (const int number = entry.toInt())
            numbers += number;
    std::sort(numbers.begin(), numbers.end());
    QStringList names;
    for (const int number : numbers)
        if (const QString name = processName("/proc/" + QString::number(number)); !name.isEmpty())
            names += name;
    return names;
}
