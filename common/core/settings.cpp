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

// The password of a program's files must stay the same key whatever the other lines hold, so its line is
// decoded by itself.
bool isPassword(const QString &line)
{
    return keyOf(line).compare("mot_de_passe", Qt::CaseInsensitive) == 0;
}

QString decodeSettings(const QByteArray &bytes)
{
    const EncodedText file(bytes);
    QStringList lines;
    for (const QByteArray &line : file.bytes().toByteArray().split('\n')) {
        const QString text = file.decoded(line);
        lines << (isPassword(text) ? decodeCharacters(line) : text);
    }
    return lines.join('\n');
}

// As UTF-8 where the password would read differently.
QByteArray encodeSettings(const QString &text)
{
    const QByteArray bytes = encodeCharacters(text);
    return decodeSettings(bytes) == text ? bytes : (QChar(QChar::ByteOrderMark) + text).toUtf8();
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

// At the end of the section, before the empty lines that part it from the next.
void addToSection(QStringList &lines, const QString &section, const QString &setting, const QString &lineEnd)
{
    qsizetype at = 0;
    bool inside = false;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (const auto header = headerOf(lines[i])) {
            if (inside)
                break;
            inside = header->compare(section, Qt::CaseInsensitive) == 0;
        }
        if (inside && !lines[i].trimmed().isEmpty())
            at = i + 1;
    }
    if (!lines.isEmpty() && !lines.last().endsWith('\n'))
        lines.last() += lineEnd;
    if (at == 0) {
        if (!lines.isEmpty())
            lines << lineEnd;
        lines << '[' + section + ']' + lineEnd;
        at = lines.size();
    }
    lines.insert(at, setting + lineEnd);
}

} // namespace

IniFile::IniFile(const QString &path)
    : m_path(path)
{
    reload();
}

bool IniFile::exists() const
{
    return FileExists(m_path);
}

void IniFile::reload()
{
    m_values.clear();
    const auto bytes = readFile(m_path);
    if (!bytes)
        return;
    QString section;
    for (const QString &line : decodeSettings(withLf(*bytes)).split('\n')) {
        if (const auto header = headerOf(line))
            section = *header;
        else if (const QString key = keyOf(line); !key.isEmpty()) {
            const QString name = nameOf(section, key);
            if (!m_values.contains(name)) // of two equal keys the first one counts
                m_values[name] = line.mid(line.indexOf('=') + 1).trimmed();
        }
    }
}

bool IniFile::contains(const QString &section, const QString &key) const
{
    const QString name = nameOf(section, key);
    return m_changes.contains(name) || m_values.contains(name);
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

// Known keys are replaced where they stand.
QStringList IniFile::withChanges(QStringList lines) const
{
    const QString lineEnd = lines.isEmpty() || lines.first().endsWith("\r\n") ? "\r\n" : "\n";
    auto added = m_changes;
    QString section;
    for (QString &line : lines) {
        section = headerOf(line).value_or(section);
        const QString name = nameOf(section, keyOf(line));
        const auto change = m_changes.constFind(name);
        if (change == m_changes.constEnd())
            continue;
        const auto end = line.endsWith("\r\n") ? 2 : line.endsWith('\n') ? 1 : 0;
        line = line.left(line.indexOf('=') + 1) + change->value + line.right(end);
        added.remove(name);
    }
    for (const Change &change : added)
        addToSection(lines, change.section, change.key + '=' + change.value, lineEnd);
    return lines;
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
        lines = linesWithEnds(decodeSettings(*bytes));
    } else {
        QDir().mkpath(QFileInfo(m_path).absolutePath());
    }
    const Outcome outcome = writeFile(m_path, encodeSettings(withChanges(lines).join(QString())));
    if (outcome) {
        m_changes.clear();
        reload();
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
