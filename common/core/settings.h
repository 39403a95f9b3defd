#pragma once

#include "common/core/outcome.h"

#include <QMap>
#include <QStringList>

// A program's settings file: plain key=value lines below [section] headers, without quoting and without
// any limit of length. Comments and unknown keys stay where they are. Sections and keys are found
// without regard to letter case.
//
// Changes are collected and read back at once; save() writes them in one go onto the file as it then
// stands, so that what another window or program wrote meanwhile is kept.
class IniFile
{
public:
    explicit IniFile(const QString &path);

    const QString &path() const { return m_path; }
    // False for a file that has never been written: the program starts with what it was designed with.
    bool exists() const;

    bool contains(const QString &section, const QString &key) const;
    // Values come back trimmed. A missing key and an empty value both give the default.
    QString sGetIniString(const QString &section, const QString &key, const QString &byDefault = {}) const;
    int iGetIniInt(const QString &section, const QString &key, int byDefault) const;
    bool bGetIniBoolean(const QString &section, const QString &key, bool byDefault) const;

    void PutIniString(const QString &section, const QString &key, const QString &value);
    void PutIniInt(const QString &section, const QString &key, int value);
    void PutIniBoolean(const QString &section, const QString &key, bool value); // -1 and 0

    Outcome save();
    // Takes in what another running program has written; the changes collected here stay.
    void reload();

private:
    using Values = QMap<QString, QString>; // by section and key

    QStringList withChanges(QStringList lines) const;

    QString m_path;
    Values m_values;
    struct Change {
        QString section, key, value;
    };
    QMap<QString, Change> m_changes;
};

// The settings file `name` of the running program: beside the executable when it already stands there and
// can be written (a portable copy), else in the user's configuration folder.
QString settingsPath(const QString &name);

// Reads a boolean in any usual form: -1, 1, 0, Vrai, Faux, True, False, Oui, Non… Nothing for another word.
std::optional<bool> booleanOf(const QString &text);
