#include "common/core/files.h"
#include "tests/support/corehost.h"
#include "tests/support/fulldisk.h"

#include <QDir>
#include <QProcess>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>
#include <unistd.h>

// Accepts a number of bytes and then no more, as a disk that fills up.
class FailingFile : public QFile
{
public:
    FailingFile(const QString &name, qint64 capacity)
        : QFile(name)
        , m_capacity(capacity)
    {
    }

protected:
    qint64 writeData(const char *data, qint64 size) override
    {
        const qint64 accepted = std::min(size, m_capacity);
        m_capacity -= accepted;
        return accepted ? QFile::writeData(data, accepted) : -1;
    }

private:
    qint64 m_capacity;
};

// Takes everything and keeps no more than `capacity`: only the length on the disk tells.
class ForgetfulFile : public QFile
{
public:
    ForgetfulFile(const QString &name, qint64 capacity)
        : QFile(name)
        , m_capacity(capacity)
    {
    }

    qint64 size() const override { return std::min(QFileInfo(fileName()).size(), m_capacity); }

private:
    qint64 m_capacity;
};

// Stands in for the system's call in this program, as a disk that fails only when its cache is written to it.
static int syncError = 0;
extern "C" int fdatasync(int)
{
    errno = syncError;
    return syncError == 0 ? 0 : -1;
}

class TestFiles : public QObject
{
    Q_OBJECT

private slots:
    void aWrittenFileTakesThePlaceOfTheOldOne()
    {
        QTemporaryDir folder;
        const QString path = folder.filePath("notes.MMO");
        QVERIFY(writeFile(path, "old"));
        QVERIFY(writeFile(path, "new text"));
        QCOMPARE(*readFile(path), QByteArray("new text"));
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 1);
    }

    void aDeviceThatFailsIsNoticedWhereverItFails()
    {
        QTemporaryDir folder;
        const QByteArray bytes(100'000, 'x');
        for (const qint64 capacity : { 0, 1, 50'000, 99'999 }) {
            FailingFile file(folder.filePath("f"), capacity);
            QVERIFY(file.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
            QVERIFY2(!arrivedWhole(file, bytes), qPrintable(QString::number(capacity)));
        }
        FailingFile large(folder.filePath("f"), bytes.size());
        QVERIFY(large.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
        QVERIFY(arrivedWhole(large, bytes));
    }

    void aTextThatFitsIntoTheBufferIsCheckedOnTheDisk()
    {
        QTemporaryDir folder;
        const QByteArray bytes(5'000, 'x');
        for (const qint64 capacity : { 4'999, 5'000 }) {
            ForgetfulFile file(folder.filePath("f"), capacity);
            QVERIFY(file.open(QIODevice::WriteOnly));
            QCOMPARE(arrivedWhole(file, bytes), capacity == bytes.size());
        }
        const QString path = folder.filePath("notes.MMO");
        QVERIFY(writeFile(path, "years of notes"));
        const FullDisk full(4'096);
        QCOMPARE(writeFile(path, bytes).reason(), QString("Fichier trop grand"));
        QCOMPARE(*readFile(path), QByteArray("years of notes"));
    }

    void aDiskThatFailsLateLeavesTheOldFile()
    {
        QTemporaryDir folder;
        const QString path = folder.filePath("notes.MMO"), other = folder.filePath("other.MMO");
        QVERIFY(writeFile(path, "years of notes"));
        QVERIFY(writeFile(other, "x"));
        const QScopedValueRollback failing(syncError, ENOSPC);
        QCOMPARE(writeFile(path, "y").reason(), QString("Disque plein"));
        QCOMPARE(copyFile(other, path).reason(), QString("Disque plein"));
        QCOMPARE(*readFile(path), QByteArray("years of notes"));
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 2);
        syncError = EINVAL; // a file system without this call
        QVERIFY(writeFile(path, "more notes"));
    }

    void aFullDiskLeavesTheOldFile()
    {
        if (geteuid() != 0)
            QSKIP("only root can mount a small disk");
        QTemporaryDir folder;
        if (QProcess::execute("mount", { "-t", "tmpfs", "-o", "size=64k", "tmpfs", folder.path() }) != 0)
            QSKIP("no small disk can be mounted here");
        const auto unmount = qScopeGuard([&] { QProcess::execute("umount", { folder.path() }); });
        const QString path = folder.filePath("notes.MMO");
        QVERIFY(writeFile(path, "years of notes"));
        // Sizes around the limit: the last block is where a commit alone would be fooled.
        for (int size = 40'000; size <= 80'000; size += 1'000) {
            const QByteArray bytes(size, 'x');
            const Outcome outcome = writeFile(path, bytes);
            if (outcome) {
                QCOMPARE(*readFile(path), bytes);
                QVERIFY(writeFile(path, "years of notes"));
            } else {
                QCOMPARE(outcome.reason(), QString("Disque plein"));
                QCOMPARE(*readFile(path), QByteArray("years of notes"));
            }
        }
        QVERIFY(!writeFile(path, QByteArray(80'000, 'x')));
    }

    void refusalsGiveTheirReasonInFrench()
    {
        QTemporaryDir folder;
        QCOMPARE(readFile(folder.filePath("none")).reason(), QString("Fichier ou dossier introuvable"));
        QCOMPARE(readFile(folder.path()).reason(), QString("C'est un dossier, pas un fichier"));
        QCOMPARE(writeFile(folder.path(), "x").reason(), QString("C'est un dossier, pas un fichier"));
        QCOMPARE(writeFile(folder.filePath("no/such/folder"), "x").reason(),
            QString("Fichier ou dossier introuvable"));
    }

    void aStoredFileIsFoundBesideTheDocument()
    {
        QTemporaryDir folder;
        const QString memo = folder.filePath("memo.MMO");
        const QString bib = folder.filePath("Refs.bib");
        QVERIFY(writeFile(bib, "x"));
        QCOMPARE(findStoredFile(bib, memo), bib);
        QCOMPARE(findStoredFile("D:\\AUTRE\\REFS.BIB", memo), bib);
        QCOMPARE(findStoredFile("/gone/refs.BIB", memo), bib);
        QCOMPARE(findStoredFile("D:\\AUTRE\\other.BIB", memo), QString());
        QVERIFY(sameFile(folder.path() + "/./Refs.bib", bib));
        QVERIFY(!sameFile(memo, bib));
    }

    void filesAlongThePath()
    {
        QTemporaryDir folder;
        QVERIFY(writeFile(folder.filePath("outil.dat"), "x"));
        const QByteArray before = qgetenv("PATH");
        const auto restore = qScopeGuard([&] { qputenv("PATH", before); });
        QVERIFY(!bFindFileInPath("outil.dat"));
        qputenv("PATH", "/none::" + folder.path().toUtf8() + '/');
        QVERIFY(bFindFileInPath("outil.dat"));
        QVERIFY(!bFindFileInPath(""));
        qunsetenv("PATH");
        QVERIFY(bFindFileInPath("env"));
        QVERIFY(bFindFileInPath(QFileInfo(QCoreApplication::applicationFilePath()).fileName()));
    }

    void copying()
    {
        CoreHost host;
        QTemporaryDir folder;
        const QString source = folder.filePath("a.txt");
        const QString target = folder.filePath("b.txt");
        QVERIFY(writeFile(source, "new"));
        QVERIFY(writeFile(target, "old"));

        QVERIFY(!bCopyFile(source, target, true));
        QCOMPARE(*readFile(target), QByteArray("old"));
        QCOMPARE(host.shown,
            QStringList(
                "Le fichier de destination existe déjà : " + target + "\nSouhaitez-vous le remplacer ?"));
        host.answer = Answer::Yes;
        QVERIFY(bCopyFile(source, target, true));
        QCOMPARE(*readFile(target), QByteArray("new"));

        host.shown.clear();
        QVERIFY(QFile::link(source, folder.filePath("link")));
        QVERIFY(!bCopyFile(source, folder.filePath("link"), true));
        QCOMPARE(*readFile(source), QByteArray("new"));
        QVERIFY(!bCopyFile(folder.filePath("none"), target, true));
        QVERIFY(!bCopyFile(folder.filePath("none"), target, false));
        QCOMPARE(*readFile(target), QByteArray("new"));
        QCOMPARE(host.shown,
            QStringList({ "Copie du fichier impossible : " + source + " > " + folder.filePath("link")
                    + "\n\nUn fichier ne peut pas être copié sur lui-même",
                "Fichier inexistant : " + folder.filePath("none") }));
    }

    void deletingAsksFirst()
    {
        CoreHost host;
        QTemporaryDir folder;
        const QString path = folder.filePath("*.txt"); // a name, not a pattern
        const QString other = folder.filePath("other.txt");
        QVERIFY(writeFile(path, "x"));
        QVERIFY(writeFile(other, "x"));
        QVERIFY(!bDeleteFile(path, true));
        QVERIFY(FileExists(path));
        host.answer = Answer::Yes;
        QVERIFY(bDeleteFile(path, true));
        QVERIFY(!FileExists(path));
        QVERIFY(FileExists(other));
        QVERIFY(bDeleteFile(path));
        QCOMPARE(host.shown.size(), 2);
    }

    void backupsStayInTheFolder()
    {
        QTemporaryDir folder;
        QVERIFY(QDir(folder.path()).mkdir("mes.textes"));
        const QString path = folder.filePath("mes.textes/NOTES.BDD");
        QVERIFY(writeFile(path, "x"));
        QVERIFY(BackupFile(path));
        QVERIFY(BackupFile(path, true));
        QCOMPARE(QDir(folder.filePath("mes.textes")).entryList(QDir::Files),
            QStringList({ "NOTES.bak", "NOTES.BDD", "NOTES_BDD.old" }));
        QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner);
        QVERIFY(BackupFile(path));
        QVERIFY(!(QFile::permissions(backupName(path)) & (QFile::ReadGroup | QFile::ReadOther)));
        QCOMPARE(backupName("/a.b/LISEZMOI"), QString("/a.b/LISEZMOI.bak"));
        QCOMPARE(backupName("/a.b/LISEZMOI", true), QString("/a.b/LISEZMOI.old"));
        QCOMPARE(backupName(".notes.txt"), QString(".notes.bak"));
    }

    void extensions()
    {
        QVERIFY(bCompareExtension("/notes/liste.mmo", ".MMO"));
        QVERIFY(bCompareExtension("A.B.GLO", "x.glo"));
        QVERIFY(bCompareExtension("LISEZMOI", "lisezmoi"));
        QVERIFY(!bCompareExtension("NOTES.MMO", ""));
        QVERIFY(!bCompareExtension("NOTES.MMO", "NOTES.MMO.txt"));
    }
};

QTEST_GUILESS_MAIN(TestFiles)
#include "tst_files.moc"
