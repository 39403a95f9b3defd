#include "common/core/files.h"
#include "tarnel/core/basecopy.h"
#include "tests/support/fulldisk.h"
#include "tests/support/testbase.h"

#include <QDir>
#include <QScopeGuard>
#include <QTest>
#include <csignal>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace tarnel;

namespace
{

QByteArray unitOf(qsizetype size, char letter = 'x')
{
    return "{\\rtf1 " + QByteArray(size, letter) + '}';
}

RecordId addNode(Base &base, const QByteArray &rtf)
{
    return must(base.niveaux().add(1, { "n", NodeKind::Feuille, rtf }, Place::LastChild, noNode));
}

bool isLocked(const QString &path)
{
    return askShell(path, "SELECT count(*) FROM Document").contains("locked");
}

QStringList filesIn(const QString &folder)
{
    return QDir(folder).entryList(QDir::Files | QDir::Hidden);
}

// Runs `work` in a process of its own, which tells numbers through the pipe that it is given.
class OtherProcess
{
public:
    explicit OtherProcess(const std::function<void(int pipe)> &work)
    {
        int ends[2];
        if (pipe(ends) != 0 || (m_process = fork()) < 0)
            qFatal("No second process");
        if (m_process == 0) {
            work(ends[1]);
            _exit(0);
        }
        ::close(ends[1]);
        m_pipe = ends[0];
    }
    ~OtherProcess()
    {
        kill();
        ::close(m_pipe);
    }

    static void tell(int pipe, int number) { std::ignore = write(pipe, &number, sizeof number); }
    bool hear(int &number) { return read(m_pipe, &number, sizeof number) == sizeof number; }

    void kill()
    {
        if (m_process > 0 && ::kill(m_process, SIGKILL) == 0)
            waitpid(std::exchange(m_process, 0), nullptr, 0);
    }

private:
    pid_t m_process = 0;
    int m_pipe = -1;
};

// The file is half written then, and its journal beside it.
void killWhileStoring(TestBase &base)
{
    base.closeWithoutBackup();
    OtherProcess writer([&](int pipe) {
        must(base.open(base.file, testPassword));
        std::ignore = base.transaction([&] {
            addNode(base, unitOf(20'000'000)); // more than the engine's cache holds
            OtherProcess::tell(pipe, 1);
            pause();
            return Outcome::done();
        });
    });
    int written = 0;
    writer.hear(written);
    writer.kill();
}

} // namespace

class BaseTest : public QObject
{
    Q_OBJECT

private slots:
    void staysLockedWhateverThisProgramDoes()
    {
        TestBase base;
        QVERIFY(isLocked(base.file));
        const QString link = base.folder.filePath("lien.txt");
        QVERIFY(QFile::link(base.file, link));
        QVERIFY(!readFile(link));
        QVERIFY(!writeFile(link, "x"));
        QVERIFY(!Base().open(link, testPassword));
        QVERIFY(!base.copyTo(link));
        QVERIFY(base.open(base.file, testPassword).reason().contains("est déjà ouverte"));
        must(base.copyTo(base.folder.filePath("copie.bdd")));
        MediaElement itself;
        itself.document = base.document;
        itself.theme = 1;
        itself.libelle = "La base";
        itself.path = base.file;
        must(base.media(Domain::Fichier).add(itself));
        QVERIFY(isLocked(base.file));

        must(base.close());
        for (const char *name : { "Notes.bdd", "Notes_bdd.old", "copie.bdd" })
            QCOMPARE(askShell(base.folder.filePath(name), "SELECT Titre FROM Document"), "Essai");
        QVERIFY(!must(readFile(base.file)).contains("Essai"));
        QVERIFY(base.documents().all().reason().endsWith("Aucune base n'est ouverte"));
    }

    void aFailedOpeningChangesNothing()
    {
        TestBase good;
        addNode(good, unitOf(50'000));
        good.closeWithoutBackup();
        const QByteArray whole = must(readFile(good.file));
        askShell(good.file, "DROP TABLE Document");
        const QByteArray foreign = must(readFile(good.file));

        const QTemporaryDir folder;
        const QString path = folder.filePath("x.bdd");
        const auto refusal = [&](const QString &password = testPassword) {
            Base base;
            const QString reason = base.open(path, password).reason();
            must(base.close());
            return reason.startsWith("Erreur à l'ouverture de la base <" + path + "> ") ? reason : QString();
        };
        QVERIFY(refusal().endsWith("introuvable"));
        QVERIFY(filesIn(folder.path()).isEmpty());

        const std::tuple<QByteArray, QString, QString> cases[] = {
            { {}, testPassword, "vide" },
            { "Chère Anne, voici une lettre.", testPassword, "n'est pas une base" },
            { whole, "autre", "mot de passe" },
            { whole.chopped(4096), testPassword, "incomplète" },
            { whole.chopped(100), testPassword, "incomplète" },
            { foreign, testPassword, "Chargement de la liste des Documents" },
        };
        for (const auto &[bytes, password, expected] : cases) {
            must(writeFile(path, bytes));
            const QString reason = refusal(password);
            QVERIFY2(reason.contains(expected), qPrintable(expected + " / " + reason));
            QCOMPARE(must(readFile(path)), bytes);
            QCOMPARE(filesIn(folder.path()), QStringList{ "x.bdd" });
        }

        must(writeFile(path, whole));
        OtherProcess holder([&](int pipe) {
            Base base;
            OtherProcess::tell(pipe, bool(base.open(path, testPassword)));
            pause();
        });
        int opened = 0;
        QVERIFY(holder.hear(opened) && opened);
        QVERIFY(refusal().endsWith("utilisée par un autre programme"));
    }

    void aReadOnlyBaseIsRefused()
    {
        TestBase base;
        base.closeWithoutBackup();
        QFile::setPermissions(base.folder.path(), QFile::Permissions(0x7555));
        QFile::setPermissions(base.file, QFile::Permissions(0x4444));
        OtherProcess user([&](int pipe) {
            if (getuid() != 0 || setuid(65534) == 0) // root may write anything
                OtherProcess::tell(
                    pipe, Base().open(base.file, testPassword).reason().endsWith("lecture seule"));
        });
        int refused = 0;
        QVERIFY(user.hear(refused) && refused);
    }

    void aFolderThatCannotBeWrittenSaysSo()
    {
        TestBase base;
        base.closeWithoutBackup();
        QFile::setPermissions(base.folder.path(), QFile::Permissions(0x5555));
        const QScopeGuard removable(
            [&] { QFile::setPermissions(base.folder.path(), QFile::Permissions(0x7777)); });
        QFile::setPermissions(base.file, QFile::Permissions(0x6666));
        OtherProcess user([&](int pipe) {
            if (getuid() == 0 && setuid(65534) != 0)
                return;
            must(base.open(base.file, testPassword));
            OtherProcess::tell(
                pipe, base.documents().add({ .titre = "x" }).reason().endsWith("Accès refusé"));
        });
        int refused = 0;
        QVERIFY(user.hear(refused) && refused);
    }

    void aBaseThatWasMovedWhileOpenSaysSo()
    {
        TestBase base;
        DocumentRecord document;
        document.titre = "Second";
        QVERIFY(QFile::rename(base.file, base.file + ".ailleurs"));
        QVERIFY(base.documents().add(document).reason().contains("déplacée"));
        QVERIFY(QFile::rename(base.file + ".ailleurs", base.file));
        must(base.documents().add(document));
    }

    void otherProgramsWorkOnTheOpenFile()
    {
        const std::pair<QString, QString> gestures[] = {
            { "cp Notes.bdd t; mv t Notes.bdd", "remplacée" },
            { "rm Notes.bdd", "supprimée" },
            { "cp earlier.bdd Notes.bdd", "modifiée par un autre programme" },
            { "cp other.bdd Notes.bdd", "modifiée par un autre programme" },
            { "touch -d 2001-01-01 Notes.bdd; chmod 600 Notes.bdd", {} },
        };
        for (const auto &[gesture, reason] : gestures) {
            TestBase base;
            const RecordId node = addNode(base, unitOf(10));
            must(base.close());
            const QByteArray backup = must(readFile(backupName(base.file, true)));
            must(createBase(base.folder.filePath("other.bdd"), testPassword));
            must(base.open(base.file, testPassword));
            must(base.niveaux().storeUnit(1, node, unitOf(20)));
            must(base.copyTo(base.folder.filePath("earlier.bdd")));
            must(base.niveaux().storeUnit(1, node, unitOf(30)));

            QProcess shell;
            shell.setWorkingDirectory(base.folder.path());
            shell.start("sh", { "-c", gesture });
            QVERIFY(shell.waitForFinished());
            const Outcome stored = base.niveaux().storeUnit(1, node, unitOf(40));
            QVERIFY(!stored || isLocked(base.file));
            const QString copy = base.folder.filePath("copy.bdd");
            const Outcome copied = base.copyTo(copy);
            const Outcome closed = base.close();
            QVERIFY2(
                stored.reason().contains(reason) && closed.reason().contains(reason), qPrintable(gesture));
            QCOMPARE(bool(stored), reason.isEmpty());
            QCOMPARE(bool(closed), reason.isEmpty());
            QCOMPARE(bool(copied), !reason.contains("modifiée"));
            if (!closed)
                QCOMPARE(must(readFile(backupName(base.file, true))), backup);
            if (copied)
                QCOMPARE(askShell(copy, "SELECT length(Donnees) FROM ListeNiveau"), stored ? "48" : "38");
        }
    }

    void aBackupIsNoMoreReadableThanItsBase()
    {
        TestBase base;
        must(base.close());
        must(base.open(base.file, testPassword));
        QVERIFY(QFile::setPermissions(base.file, QFile::ReadOwner | QFile::WriteOwner));
        must(base.close());
        QCOMPARE(QFile::permissions(backupName(base.file, true)), QFile::permissions(base.file));
    }

    void damageSparesTheOtherUnitsAndTheBackup()
    {
        TestBase base;
        const RecordId sound = addNode(base, "{\\rtf1 \\{ \\\\}");
        const RecordId damaged = addNode(base, unitOf(20'000));
        must(base.close());
        const QByteArray backup = must(readFile(backupName(base.file, true)));
        // The last page holds the end of the long text.
        QByteArray bytes = backup;
        bytes[bytes.size() - 500] = char(~bytes[bytes.size() - 500]);
        must(writeFile(base.file, bytes));

        must(base.open(base.file, testPassword));
        QVERIFY(base.niveaux()
                    .unit(1, damaged)
                    .reason()
                    .startsWith("Chargement de l'unité textuelle impossible"));
        QCOMPARE(must(base.niveaux().unit(1, sound)), "{\\rtf1 \\{ \\\\}");
        must(base.niveaux().storeUnit(1, sound, unitOf(10)));
        QVERIFY(base.close().reason().contains("n'a pas été remplacée"));
        QVERIFY(!base.isOpen());
        QCOMPARE(must(readFile(backupName(base.file, true))), backup);
    }

    void onlyASoundBaseReplacesItsBackup()
    {
        TestBase base;
        const QString backup = backupName(base.file, true);
        const RecordId removed = addNode(base, unitOf(2'000'000));
        const RecordId theme = must(base.themes().add(1, Domain::Glossaire, defaultTheme)).id;
        const QString definition(20'000, 'd');
        const RecordId terme = must(
            base.termes().add({ .document = 1, .theme = theme, .terme = "mot", .definition = definition }));
        must(base.close());
        const QByteArray sound = must(readFile(backup));

        // The last page holds the end of the definition.
        QByteArray changed = sound, zeros = sound;
        changed[changed.size() - 500] ^= 1;
        zeros.replace(zeros.size() - 1024, 1024, QByteArray(1024, '\0'));
        for (const QByteArray &bytes : { changed, zeros }) {
            for (const bool isRead : { false, true }) {
                must(writeFile(base.file, bytes));
                must(base.open(base.file, testPassword));
                if (isRead)
                    QVERIFY(base.termes().get(terme).reason().contains("La base est endommagée"));
                QVERIFY(base.close().reason().contains("n'a pas été remplacée"));
                QCOMPARE(must(readFile(backup)), sound);
            }
        }

        must(writeFile(base.file, sound));
        must(base.open(base.file, testPassword));
        must(base.niveaux().remove(1, { removed }));
        must(base.close());
        const QByteArray later = must(readFile(backup));
        QVERIFY(later != sound);
        // A first page that was never written, while all others were.
        must(writeFile(base.file, sound.left(1024) + later.mid(1024)));
        must(base.open(base.file, testPassword));
        QVERIFY(base.close().reason().contains("n'a pas été remplacée"));
        QCOMPARE(must(readFile(backup)), later);
    }

    void aSinglePageOfAnEarlierStateIsDamage()
    {
        TestBase base;
        const RecordId theme = must(base.themes().add(1, Domain::Image, "avant")).id;
        const RecordId node = addNode(base, unitOf(3000));
        const auto putBackPagesOf = [&](const std::function<Outcome()> &change, bool nextSessionStores) {
            must(base.close());
            const QByteArray earlier = must(readFile(base.file));
            must(base.open(base.file, testPassword));
            must(change());
            must(base.close());
            const QByteArray later = must(readFile(base.file));
            int pages = 0;
            for (qsizetype page = 1024; page < earlier.size(); page += 1024) {
                QByteArray mixed = later;
                mixed.replace(page, 1024, earlier.mid(page, 1024));
                if (mixed == later)
                    continue;
                ++pages;
                must(writeFile(base.file, mixed));
                must(base.open(base.file, testPassword));
                if (nextSessionStores)
                    base.addDocument("Second");
                QVERIFY(base.close().reason().contains("n'a pas été remplacée"));
                QCOMPARE(must(readFile(backupName(base.file, true))), later);
            }
            QVERIFY(pages >= 2);
            must(writeFile(base.file, later));
            must(base.open(base.file, testPassword));
        };
        // An index that differs from its table tells of both.
        putBackPagesOf([&] { return base.themes().rename(theme, "après"); }, true);
        // The pages of a text fit together whatever they hold, but the backup still has the right ones.
        putBackPagesOf([&] { return base.niveaux().storeUnit(1, node, unitOf(3000, 'y')); }, false);
        putBackPagesOf([&] { return base.niveaux().storeUnit(1, node, unitOf(3000, 'z')); }, true);
    }

    void aSessionWithoutChangesLeavesAGoodBackup()
    {
        TestBase base;
        must(base.close());
        const auto run = [&](const char *gesture) {
            QProcess shell;
            shell.setWorkingDirectory(base.folder.path());
            shell.start("sh", { "-c", gesture });
            QVERIFY(shell.waitForFinished());
        };
        const auto reopenAndClose = [&](const char *gesture) {
            run(gesture);
            must(base.open(base.file, testPassword));
            must(base.close());
            QVERIFY2(must(readFile(backupName(base.file, true))) == must(readFile(base.file)), gesture);
            struct stat facts {
            };
            QVERIFY2(::stat(qUtf8Printable(base.file), &facts) == 0 && facts.st_nlink == 1, gesture);
        };
        reopenAndClose("cp Notes.bdd earlier.bdd; touch -d 2001-01-01 Notes_bdd.old");
        QCOMPARE(QFileInfo(backupName(base.file, true)).lastModified().date().year(), 2001);

        must(base.open(base.file, testPassword));
        addNode(base, unitOf(10));
        must(base.close());
        const QByteArray own = must(readFile(base.file));
        for (const char *gesture :
            { "rm Notes_bdd.old", "printf x | dd of=Notes_bdd.old bs=1 seek=5000 conv=notrunc",
                "ln -f Notes.bdd Notes_bdd.old" })
            reopenAndClose(gesture);

        // Another base in its place is no reason to lose it, until somebody works on that.
        must(base.open(base.file, testPassword));
        addNode(base, unitOf(20));
        must(base.copyTo(base.folder.filePath("coauthor.bdd")));
        base.closeWithoutBackup();
        for (const char *gesture : { "cp -p earlier.bdd Notes.bdd", "cp coauthor.bdd Notes.bdd" }) {
            run(gesture);
            must(base.open(base.file, testPassword));
            must(base.close());
            QVERIFY2(must(readFile(backupName(base.file, true))) == own, gesture);
        }
        must(base.open(base.file, testPassword));
        addNode(base, unitOf(30));
        must(base.close());
        QVERIFY(must(readFile(backupName(base.file, true))) == must(readFile(base.file)));
    }

    void nullCharactersAreNeitherStoredNorDamage()
    {
        TestBase base;
        const QString text = QString(3000, 'd') + QChar(0) + 'd', nulls(2000, QChar(0));
        const RecordId node = addNode(base, unitOf(3000));
        const RecordId theme = must(base.themes().add(1, Domain::Glossaire, defaultTheme)).id;
        const RecordId terme = must(base.termes().add(
            { .document = 1, .theme = theme, .terme = "mot" + nulls, .definition = text + nulls }));
        QCOMPARE(base.shell("SELECT length(CAST(Terme || Definition AS BLOB)) FROM Terme"), "3004");

        // As they were stored once.
        base.shell("UPDATE Terme SET Definition = CAST(Definition || zeroblob(2000) AS TEXT);"
                   "UPDATE ListeNiveau SET Donnees = CAST(Donnees || zeroblob(1) AS TEXT)");
        QCOMPARE(must(base.termes().get(terme)).definition, QString(3001, 'd'));
        QCOMPARE(must(base.niveaux().unit(1, node)), unitOf(3000));
        must(base.close());
    }

    void transactionsNest()
    {
        TestBase base;
        const auto addThen = [&](const QString &label, Outcome outcome) {
            return base.transaction([&] {
                must(base.choices(Choice::Genre).add(label));
                return outcome;
            });
        };
        must(base.transaction([&] {
            std::ignore = addThen("refusé", Outcome::failed("non"));
            return addThen("gardé", Outcome::done());
        }));
        const Outcome outer = base.transaction([&] {
            must(addThen("perdu", Outcome::done()));
            return Outcome::failed("non");
        });
        QCOMPARE(outer.reason(), "non");
        QVERIFY_THROWS_EXCEPTION(std::bad_alloc, std::ignore = base.transaction([&]() -> Outcome {
            must(addThen("levé", Outcome::done()));
            throw std::bad_alloc();
        }));
        must(addThen("ensuite", Outcome::done()));
        QCOMPARE(base.shell("SELECT group_concat(Libelle) FROM ListeGenre"), "gardé,ensuite");
    }

    void aFullDiskLosesNothing()
    {
        const QTemporaryDir folder;
        const QByteArray place = QFile::encodeName(folder.path());
        if (mount("none", place.constData(), "tmpfs", 0, "size=4m") != 0)
            QSKIP("Mounting a small disk takes root");
        const QScopeGuard unmount([&] { umount2(place.constData(), MNT_DETACH); });
        const QString path = folder.filePath("x.bdd");
        const QString ballast = folder.filePath("lest");
        must(createBase(path, testPassword));
        Base base;
        must(base.open(path, testPassword));
        must(base.documents().add({ .titre = "Essai" }));
        const RecordId node = addNode(base, unitOf(10));
        must(base.close());
        const QByteArray backup = must(readFile(backupName(path, true)));
        must(base.open(path, testPassword));
        must(writeFile(ballast, QByteArray(3'500'000, 'x')));

        QVERIFY(base.niveaux().storeUnit(1, node, unitOf(1'000'000)).reason().endsWith("Disque plein"));
        // Larger than the engine's cache, so it fails in the middle; the caller goes on regardless.
        const Outcome careless = base.transaction([&] {
            std::ignore = base.niveaux().storeUnit(1, node, unitOf(5'000'000));
            std::ignore = base.niveaux().rename(1, node, "seul");
            return Outcome::done();
        });
        QVERIFY(careless.reason().endsWith("Disque plein"));
        QCOMPARE(must(base.niveaux().unit(1, node)), unitOf(10));
        QCOMPARE(must(base.niveaux().tree(1)).front().titre, "n");

        QFile::remove(ballast);
        must(base.niveaux().storeUnit(1, node, unitOf(2'500'000)));
        QVERIFY(base.close().reason().endsWith("Disque plein"));
        QCOMPARE(must(readFile(backupName(path, true))), backup);
        QCOMPARE(filesIn(folder.path()), (QStringList{ "x.bdd", "x_bdd.old" }));
        QCOMPARE(
            askShell(path, "PRAGMA integrity_check; SELECT length(Donnees) FROM ListeNiveau"), "ok\n2500008");
    }

    void aBackupAfterAFailedWriteIsWhole()
    {
        TestBase base;
        const RecordId node = addNode(base, unitOf(20'000));
        {
            const FullDisk full(rlim_t(QFileInfo(base.file).size()));
            QVERIFY(!base.niveaux().storeUnit(1, node, unitOf(500'000, 'y')));
        }
        must(base.close());
        QCOMPARE(askShell(backupName(base.file, true),
                     "PRAGMA integrity_check; SELECT length(Donnees) FROM ListeNiveau"),
            "ok\n20008");
    }

    void aKilledProgramKeepsEveryReportedStore()
    {
        TestBase base;
        const RecordId node = addNode(base, unitOf(0));
        const auto version = [](int number) { return unitOf(30'000 + number, char('a' + number % 26)); };
        int done = 0;
        for (int round = 0; round < 12; ++round) {
            base.closeWithoutBackup();
            OtherProcess writer([&](int pipe) {
                must(base.open(base.file, testPassword));
                for (int number = done + 1; base.niveaux().storeUnit(1, node, version(number)); ++number)
                    OtherProcess::tell(pipe, number);
            });
            QVERIFY(writer.hear(done));
            usleep(useconds_t(round) * 370);
            writer.kill();
            while (writer.hear(done)) { }
            must(base.open(base.file, testPassword));
            const QByteArray unit = must(base.niveaux().unit(1, node));
            QVERIFY(unit == version(done) || unit == version(done + 1));
        }
        QCOMPARE(base.shell("PRAGMA integrity_check"), "ok");
    }

    void aNewFileIsSparedTheJournalOfTheFormerOne()
    {
        TestBase former;
        killWhileStoring(former);
        const QByteArray journal = must(readFile(former.file + "-journal"));

        TestBase base;
        const QString path = base.folder.filePath("x.bdd"), backup = backupName(path, true);
        const std::pair<QString, std::function<Outcome()>> ways[] = {
            { path, [&] { return createBase(path, testPassword); } },
            { path, [&] { return base.copyTo(path); } },
            { path, [&] { return copyBase(base, {}, base.folder.filePath("x.tvq")); } },
            { backup,
                [&] {
                    Base closing;
                    must(closing.open(path, testPassword));
                    return closing.close();
                } },
        };
        for (const auto &[made, make] : ways) {
            must(writeFile(made + "-journal", journal));
            must(make());
            Base reader;
            must(reader.open(made, testPassword));
            must(reader.close());
        }
    }

    void aBackupIsSparedTheJournalOfTheBaseThatItReplaces()
    {
        const std::function<void(TestBase &, RecordId)> changes[] = {
            [](TestBase &base, RecordId) {
                for (int i = 0; i < 100; ++i)
                    addNode(base, unitOf(2'000));
            },
            [](TestBase &base, RecordId theme) { must(base.themes().rename(theme, "après")); },
        };
        for (const auto &change : changes) {
            TestBase base;
            const RecordId theme = must(base.themes().add(1, Domain::Image, "avant")).id;
            const QString backup = base.folder.filePath("backup.bdd");
            must(base.copyTo(backup));
            change(base, theme);
            killWhileStoring(base);
            QCOMPARE(rename(qPrintable(backup), qPrintable(base.file)), 0);
            const QByteArray whole = must(readFile(base.file));
            must(base.open(base.file, testPassword));
            base.closeWithoutBackup();
            QVERIFY(must(readFile(base.file)) == whole);
            QCOMPARE(filesIn(base.folder.path()), QStringList{ "Notes.bdd" });
        }
    }

    // Which the crash came to while it stood in the place of the newer one.
    void aNewerBaseIsSparedTheJournalOfAnOlderOne()
    {
        for (const bool isBackup : { false, true }) {
            TestBase base;
            const RecordId theme = must(base.themes().add(1, Domain::Image, "avant")).id;
            const QString older = base.folder.filePath("ancienne.bdd"), newer = backupName(base.file, true);
            must(base.copyTo(older));
            for (const char *name : { "un", "deux", "trois" })
                must(base.themes().rename(theme, name));
            must(base.copyTo(newer));
            base.closeWithoutBackup();
            QCOMPARE(rename(qPrintable(older), qPrintable(base.file)), 0);
            must(base.open(base.file, testPassword));
            killWhileStoring(base);
            const QByteArray whole = must(readFile(newer));
            if (isBackup)
                must(copyFile(newer, base.file));
            else
                QCOMPARE(rename(qPrintable(newer), qPrintable(base.file)), 0);
            must(base.open(base.file, testPassword));
            base.closeWithoutBackup();
            QVERIFY(must(readFile(base.file)) == whole);
        }
    }

    void newBases()
    {
        const QTemporaryDir folder;
        const QString reference = folder.filePath("réglages/Tarnel.mdl");
        const QString path = folder.filePath("x.bdd");
        must(createBaseFromDefault(reference, path, testPassword));
        askShell(reference, "INSERT INTO Document (Titre) VALUES ('Modèle')");
        must(createBaseFromDefault(reference, path, testPassword));
        QCOMPARE(askShell(path, "SELECT Titre FROM Document"), "Modèle");

        const QByteArray referenceBytes = must(readFile(reference));
        QVERIFY(createBaseFrom(reference, path, "autre").reason().contains('<' + reference + '>'));
        QCOMPARE(askShell(path, "SELECT Titre FROM Document"), "Modèle");
        must(createBaseFromDefault(reference, path, "l'autre"));
        QCOMPARE(must(readFile(reference)), referenceBytes);
        QCOMPARE(filesIn(folder.path()), QStringList{ "x.bdd" });
        Base base;
        must(base.open(path, "l'autre"));
        QCOMPARE(must(base.documents().count()), 0);
    }

    void compactingGivesRoomBack()
    {
        TestBase base;
        const RecordId kept = addNode(base, unitOf(10));
        must(base.niveaux().remove(1, { addNode(base, unitOf(500'000)) }));
        must(base.compact());
        QVERIFY(QFileInfo(base.file).size() < 200'000);
        QVERIFY(isLocked(base.file));
        QCOMPARE(must(base.niveaux().unit(1, kept)), unitOf(10));
    }
};

QTEST_GUILESS_MAIN(BaseTest)
#include "tst_base.moc"
