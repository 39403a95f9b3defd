#include "common/core/settings.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/core/textencoding.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <QStringList>

namespace
{

QString nameOf(const QString &section, const QString &key)
{
    return section.trimmed().toLower() + '\n' + key.trimmed().toLower();
}

// The name in "[name]", or nothing when the line is no header.
std::optional<QString> headerOf(const QString &line)
{
    const QString text = line.trimmed();
    if (!text.startsWith('[') || !text.endsWith(']'))
        return {};
    return text.mid(1, text.size() - 2).trimmed();
}

// The part before the "=" of a setting; empty for comments, headers and other lines.
QString keyOf(const QString &line)
{
    const QString text = line.trimmed();
    if (text.startsWith(';') || text.startsWith('#') || text.startsWith('['))
        return {};
    const auto equals = text.indexOf('=');
    return equals < 0 ? QString() : text.left(equals).trimmed();
}

// Lines with their ends still on them, so that what is not changed is written back as it was.
QStringList linesWithEnds(const QString &text)
{
    QStringList lines;
    qsizetype from = 0;
    while (from < text.size()) {
        const auto end = text.indexOf('\n', from);
        const auto next = end < 0 ? text.size() : end + 1;
        lines << text.mid(from, next - from);
        from = next;
    }
    return lines;
}

} // namespace

IniFile::IniFile(const QString &path)
    : m_path(path)
{
    read();
}

bool IniFile::exists() const
{
    return FileExists(m_path);
}

void IniFile::read()
{
    m_values.clear();
    const auto bytes = readFile(m_path);
    if (!bytes)
        return;
    QString section;
    for (const QString &line : decodeText(*bytes).split('\n')) {
        if (const auto header = headerOf(line))
            section = *header;
        else if (const QString key = keyOf(line); !key.isEmpty()) {
            const QString name = nameOf(section, key);
            if (!m_values.contains(name)) // of two equal keys the first one counts
                m_values[name] = line.mid(line.indexOf('=') + 1).trimmed();
        }
    }
}

QString IniFile::sGetIniString(const QString &section, const QString &key, const QString &byDefault) const
{
    const QString name = nameOf(section, key);
    const auto change = m_changes.constFind(name);
    const QString value = change != m_changes.constEnd() ? change->value.trimmed() : m_values.value(name);
    return value.isEmpty() ? byDefault : value;
}

int IniFile::iGetIniInt(const QString &section, const QString &key, int byDefault) const
{
    bool isNumber = false;
    const int number = sGetIniString(section, key).toInt(&isNumber);
    return isNumber ? number : byDefault;
}

bool IniFile::bGetIniBoolean(const QString &section, const QString &key, bool byDefault) const
{
    return booleanOf(sGetIniString(section, key)).value_or(byDefault);
}

void IniFile::PutIniString(const QString &section, const QString &key, const QString &value)
{
    m_changes[nameOf(section, key)] = { section.trimmed(), key.trimmed(), oneLine(value) };
}

void IniFile::PutIniInt(const QString &section, const QString &key, int value)
{
    PutIniString(section, key, QString::number(value));
}

void IniFile::PutIniBoolean(const QString &section, const QString &key, bool value)
{
    PutIniString(section, key, value ? "-1" : "0");
}

Outcome IniFile::save()
{
    if (m_changes.isEmpty())
        return Outcome::done();
    QStringList lines;
    if (exists()) {
        const auto bytes = readFile(m_path);
        if (!bytes) // never replace settings that are there but cannot be read
            return Outcome::failed(bytes.reason());
        lines = linesWithEnds(decodeCharacters(*bytes));
    } else {
        QDir().mkpath(QFileInfo(m_path).absolutePath());
    }
    const QString lineEnd = lines.isEmpty() || lines.first().endsWith("\r\n") ? "\r\n" : "\n";

    // One pass over the file: known keys are replaced where they stand, new ones go to the end of their
    // section, before the empty lines that part it from the next.
    auto pending = m_changes;
    QStringList result;
    QString section;
    const auto closeSection = [&] {
        auto at = result.size();
        while (at > 0 && result[at - 1].trimmed().isEmpty())
            --at;
        for (auto change = pending.begin(); change != pending.end();) {
            if (change->section.compare(section, Qt::CaseInsensitive) != 0) {
                ++change;
                continue;
            }
            if (at > 0 && !result[at - 1].endsWith('\n'))
                result[at - 1] += lineEnd;
            result.insert(at++, change->key + '=' + change->value + lineEnd);
            change = pending.erase(change);
        }
    };
    for (const QString &line : lines) {
        if (const auto header = headerOf(line)) {
            if (!section.isEmpty())
                closeSection();
            section = *header;
            result << line;
            continue;
        }
        const QString key = keyOf(line);
        const QString name = nameOf(section, key);
        if (!key.isEmpty() && m_changes.contains(name)) {
            const auto equals = line.indexOf('=');
            const auto end = line.endsWith("\r\n") ? 2 : line.endsWith('\n') ? 1 : 0;
            result << line.left(equals + 1) + m_changes[name].value + line.right(end);
            pending.remove(name);
        } else {
            result << line;
        }
    }
    if (!section.isEmpty())
        closeSection();
    while (!pending.isEmpty()) {
        section = pending.first().section;
        if (!result.isEmpty()) {
            if (!result.last().endsWith('\n'))
                result.last() += lineEnd;
            result << lineEnd;
        }
        result << '[' + section + ']' + lineEnd;
        closeSection();
    }

    const Outcome outcome = writeFile(m_path, encodeCharacters(result.join(QString())));
    if (outcome) {
        m_changes.clear();
        read();
    }
    return outcome;
}

QString settingsPath(const QString &name)
{
    const QString portable = QCoreApplication::applicationDirPath() + '/' + name;
    if (const QFileInfo info(portable); info.isFile() && info.isWritable())
        return portable;
    return QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation) + '/' + name;
}

std::optional<bool> booleanOf(const QString &text)
{
    const QString word = text.trimmed().toLower();
    bool isNumber = false;
    const double number = QString(word).replace(',', '.').toDouble(&isNumber);
    if (isNumber)
        return number != 0;
    if (word == "vrai" || word == "true" || word == "oui" || word == "yes")
        return true;
    if (word == "faux" || word == "false" || word == "non" || word == "no")
        return false;
    return {};
}
