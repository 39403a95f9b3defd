#pragma once

#include "tarnel/database/base.h"
#include "tarnel/database/newbase.h"

#include <QProcess>
#include <QTemporaryDir>

inline const QString testPassword = "4kvw%!#tjqz8";

// The value of a step that a test builds on. Its failure ends the test program with the reason.
template <class Answer> auto must(Answer answer)
{
    if (!answer)
        qFatal("%s", qUtf8Printable(answer.reason()));
    if constexpr (!std::is_same_v<Answer, Outcome>)
        return std::move(*answer);
}

// What the engine's own shell prints for `sql`, its errors included.
inline QString askShell(const QString &path, const QString &sql)
{
    QProcess shell;
    shell.setProcessChannelMode(QProcess::MergedChannels);
    shell.start("sqlcipher", { path, "PRAGMA key = '" + testPassword + "'; " + sql });
    shell.waitForFinished();
    return QString::fromUtf8(shell.readAll()).trimmed();
}

// An open base on disk that holds one Document.
class TestBase : public tarnel::Base
{
public:
    TestBase()
    {
        must(tarnel::createBase(file, testPassword));
        must(open(file, testPassword));
        document = addDocument("Essai");
    }
    ~TestBase() { closeWithoutBackup(); }

    RecordId addDocument(const QString &titre)
    {
        tarnel::DocumentRecord record;
        record.titre = titre;
        return must(documents().add(record));
    }

    void reopen()
    {
        closeWithoutBackup();
        must(open(file, testPassword));
    }

    // Reads or changes the file without the repositories.
    QString shell(const QString &sql)
    {
        closeWithoutBackup();
        const QString printed = askShell(file, sql);
        must(open(file, testPassword));
        return printed;
    }

    const QTemporaryDir folder;
    const QString file = folder.filePath("Notes.bdd");
    RecordId document = 0;
};
