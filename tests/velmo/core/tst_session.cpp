#include "common/core/files.h"
#include "tests/support/testhost.h"
#include "velmo/core/session.h"

#include <QDir>
#include <QProcess>
#include <QTest>

using namespace velmo;

class TestSession : public QObject
{
    Q_OBJECT

    std::unique_ptr<TestHost> host;
    std::unique_ptr<Session> session;
    QString file(const QString &name) const { return host->folder.filePath(name); }

    // A saved memo of one sheet, open and changed since.
    void openChangedMemo(const QString &name)
    {
        QVERIFY(session->create(Kind::Memo, file(name)));
        session->memo()->add(session->memo()->root(), { .nom = "Lettre", .feuille = true });
        QVERIFY(session->save(Kind::Memo));
        session->memo()->add(session->memo()->root(), { .nom = "Ajout" });
        QVERIFY(session->memo()->isModified());
    }
    void openChangedGlossary(const QString &name)
    {
        QVERIFY(session->create(Kind::Glossaire, file(name)));
        QVERIFY(session->glossaire()->add({ "arbre", "plante", "Divers" }));
    }
    bool contains(const QString &name, const QByteArray &text) const
    {
        const auto bytes = readFile(file(name));
        return bytes && (*bytes).contains(text);
    }

private slots:
    void init()
    {
        host = std::make_unique<TestHost>();
        session = std::make_unique<Session>(host->settings());
        Options options;
        options.confirmClosing = false;
        session->setOptions(options);
    }
    void cleanup()
    {
        session.reset();
        host.reset();
    }

    // The first test: a temporary file that is there already would serve.
    void withoutATemporaryFolderTextsStayInMemory()
    {
        const QByteArray folder = qgetenv("TMPDIR");
        qputenv("TMPDIR", "/proc"); // takes no file
        session->openAtStart({});
        openChangedGlossary("a.GLO");
        qputenv("TMPDIR", folder);
        QCOMPARE(host->errors.size(), 1);
        QVERIFY(host->errors[0].startsWith("Création du fichier </proc/"));
        QVERIFY(host->errors[0].endsWith("> temporaire impossible."));
        QVERIFY(session->save(Kind::Glossaire) && contains("a.GLO", "plante"));
    }

    void closingAsksAndObeys_data()
    {
        QTest::addColumn<int>("answer");
        QTest::addColumn<bool>("closes");
        QTest::addColumn<bool>("saved");
        QTest::newRow("yes") << int(Answer::Yes) << true << true;
        QTest::newRow("no") << int(Answer::No) << true << false;
        QTest::newRow("cancel") << int(Answer::Cancel) << false << false;
    }
    void closingAsksAndObeys()
    {
        QFETCH(int, answer);
        QFETCH(bool, closes);
        QFETCH(bool, saved);
        openChangedMemo("a.MMO");
        host->answers = { Answer(answer) };
        QCOMPARE(session->close(Kind::Memo), closes);
        QCOMPARE(host->questions, QStringList("Souhaitez-vous sauvegarder l'arbre Zozi ?"));
        QCOMPARE(session->memo() == nullptr, closes);
        QCOMPARE(contains("a.MMO", "Ajout"), saved);
    }

    void aSaveThatFailsKeepsTheDocumentOpen()
    {
        openChangedMemo("a.MMO");
        openChangedGlossary("a.GLO");
        QVERIFY(QFile::remove(file("a.MMO")));
        QVERIFY(QDir().mkpath(file("a.MMO"))); // a folder stands where the file should go
        host->answers = { Answer::Yes, Answer::Yes };
        QVERIFY(!session->quit());
        QVERIFY(session->memo() && session->memo()->isModified());
        QVERIFY(session->glossaire() && contains("a.GLO", "arbre"));
        QCOMPARE(host->errors.size(), 1);
        QVERIFY(host->errors[0].startsWith("Problème lors de la sauvegarde de l'arbre"));
    }

    void whatAnotherProgramWroteIsNotReplacedInSilence()
    {
        openChangedMemo("a.MMO");
        QVERIFY(writeFile(file("a.MMO"), "autre"));
        QFile other(file("a.MMO"));
        QVERIFY(other.open(QFile::ReadWrite));
        QVERIFY(other.setFileTime(QDateTime::currentDateTime().addSecs(60), QFile::FileModificationTime));
        other.close();
        QVERIFY(!session->autosave().saveAll());
        host->answers = { Answer::No, Answer::Yes };
        QVERIFY(!session->save(Kind::Memo));
        QVERIFY(contains("a.MMO", "autre") && session->memo()->isModified());
        QVERIFY(session->save(Kind::Memo));
        QVERIFY(contains("a.MMO", "Ajout"));
        session->memo()->add(session->memo()->root(), { .nom = "Encore" });
        QVERIFY(session->save(Kind::Memo));
        QCOMPARE(host->questions.size(), 2);
    }

    // What a synchroniser or a copy leaves: another time stamp, and the same texts or others.
    void aFileCountsAsChangedByWhatItHolds_data()
    {
        QTest::addColumn<int>("kind");
        QTest::addColumn<bool>("isOpened");
        for (const bool isOpened : { false, true })
            for (const Kind kind : allKinds)
                QTest::addRow("%s, %s", qPrintable(textsOf(kind).extension), isOpened ? "opened" : "saved")
                    << int(kind) << isOpened;
    }
    void aFileCountsAsChangedByWhatItHolds()
    {
        QFETCH(int, kind);
        QFETCH(bool, isOpened);
        const Kind which = Kind(kind);
        const QString path = file("a" + textsOf(which).extension);
        QVERIFY(session->create(which, path));
        int letters = 0;
        const auto change = [&] {
            const QString name = QString("Lettre %1").arg(++letters);
            if (which == Kind::Memo)
                session->memo()->add(session->memo()->root(), { .nom = name, .feuille = true });
            else if (which == Kind::Biblio)
                session->biblio()->add({ .theme = "Divers", .titre = name });
            else
                session->glossaire()->add({ name, "écrite", "Divers" });
        };
        change();
        QVERIFY(session->save(which));
        if (isOpened)
            QVERIFY(session->open(which, path));
        const QByteArray bytes = *readFile(path);
        int seconds = 0;
        const auto put = [&](const QByteArray &content) {
            QVERIFY(QFile::remove(path) && writeFile(path, content));
            QFile touched(path);
            QVERIFY(touched.open(QFile::ReadWrite)
                && touched.setFileTime(
                    QDateTime::currentDateTime().addSecs(seconds += 60), QFile::FileModificationTime));
        };

        put(QByteArray(bytes).replace("Lettre", "LETTRE"));
        change();
        QVERIFY(!session->autosave().saveAll());
        QVERIFY(!session->save(which)); // asks, and is answered with Cancel
        QCOMPARE(host->questions.size(), 1);
        put(bytes); // changed back
        QVERIFY(session->autosave().saveAll());
        QVERIFY(*readFile(path) != bytes && !session->document(which)->isModified());
        put(*readFile(path));
        change();
        QVERIFY(session->save(which));
        QCOMPARE(host->questions.size(), 1);
    }

    void quittingAsksEverythingBeforeAnythingCloses()
    {
        openChangedMemo("a.MMO");
        openChangedGlossary("a.GLO");
        host->answers = { Answer::Yes, Answer::Cancel };
        QVERIFY(!session->quit());
        QVERIFY(session->memo() && session->memo()->isModified() && session->glossaire());
        QVERIFY(!contains("a.MMO", "Ajout"));

        host->answers = { Answer::No, Answer::Yes };
        QVERIFY(session->quit());
        QVERIFY(!session->memo() && !session->glossaire());
        QVERIFY(!contains("a.MMO", "Ajout"));
        QVERIFY(contains("a.GLO", "le_mot arbre"));
    }

    // The memo is saved without it, then the glossary cannot be saved, and both stay open.
    void aCutSheetThatWasGivenUpWaitsOnWhenNothingCloses()
    {
        openChangedMemo("a.MMO");
        session->memo()->cut(session->memo()->root()->child(1));
        openChangedGlossary("a.GLO");
        QVERIFY(QDir().mkpath(file("a.GLO")));
        host->answers = { Answer::Yes, Answer::Yes, Answer::Yes };
        QVERIFY(!session->quit());
        QVERIFY(contains("a.MMO", "Ajout") && !contains("a.MMO", "Lettre"));
        QVERIFY(session->memo()->cutSheet() && session->memo()->isModified());
        QVERIFY(session->save(Kind::Memo));
        QVERIFY(contains("a.MMO", "Lettre"));
    }

    void aCutSheetStaysInAFileThatShallNotBeSaved()
    {
        openChangedMemo("a.MMO");
        session->memo()->cut(session->memo()->root()->child(1));
        QVERIFY(session->adopt(Kind::Glossaire, std::make_unique<GlossaireDocument>(), file("a.GLO")));
        session->glossaire()->addSujet("Divers");
        QVERIFY(session->glossaire()->add({ "arbre", "plante", "Divers" }));
        session->chooseFile = [this](Kind) {
            session->saveUnattended(); // a signal ends the program meanwhile
            return QString();
        };
        host->answers = { Answer::Yes, Answer::No, Answer::Yes };
        QVERIFY(!session->quit());
        QVERIFY(!contains("a.MMO", "Ajout") && contains("a.MMO", "Lettre"));
        session->saveUnattended(); // the answer was for that time
        QVERIFY(contains("a.MMO", "Ajout") && contains("a.MMO", "Lettre"));
    }

    void aTerminatedProgramLeavesTheFileOfAnEmptiedDocument()
    {
        openChangedGlossary("a.GLO");
        QVERIFY(session->save(Kind::Glossaire));
        session->glossaire()->removeSujet("Divers");
        session->saveUnattended();
        QVERIFY(contains("a.GLO", "arbre"));
        QVERIFY(!session->save(Kind::Glossaire)); // nor does a user's slip take it
        QCOMPARE(host->messages.size(), 1);
        QVERIFY(contains("a.GLO", "arbre"));
    }

    // Quitting may still tell that the settings cannot be written.
    void noIsRememberedUntilTheDocumentsClose()
    {
        openChangedMemo("a.MMO");
        connect(
            session.get(), &Session::savingSettings, session.get(), [this] { session->saveUnattended(); },
            Qt::SingleShotConnection);
        host->answers = { Answer::No };
        QVERIFY(session->quit());
        QVERIFY(!contains("a.MMO", "Ajout"));
    }

    void whatWasOpenComesBack()
    {
        Options options = session->options();
        options.reopenLastFiles = true;
        session->setOptions(options);
        openChangedMemo("a.MMO");
        openChangedGlossary("a.GLO");
        host->answers = { Answer::Yes, Answer::Yes };
        QVERIFY(session->quit());

        IniFile settings(host->settings().path());
        Session next(settings);
        next.openAtStart({});
        QVERIFY(next.memo() && next.glossaire() && !next.biblio());
        QCOMPARE(next.activeKind(), Kind::Glossaire);

        Session alone(settings);
        alone.openAtStart(file("a.MMO"));
        QVERIFY(alone.memo() && !alone.glossaire());
    }

    void twoRunningProgramsKeepEachOthersSettings()
    {
        IniFile otherSettings(host->settings().path());
        Session other(otherSettings);
        const auto work = [this](Session &program, const QString &name, bool Options::*option) {
            ModelesReference modeles = program.modeles();
            modeles.set(name, "<REF>");
            program.setModeles(modeles);
            Options options = program.options();
            options.*option = true;
            program.setOptions(options);
            QVERIFY(program.create(Kind::Memo, file(name)) && program.saveAs(Kind::Memo, file(name)));
        };
        work(*session, "Premier", &Options::termsInCapitals);
        work(other, "Second", &Options::reopenLastFiles);
        ModelesReference fewer = session->modeles();
        const QString removed = ModelesReference().names().first();
        fewer.remove(removed);
        session->setModeles(fewer);
        QVERIFY(session->quit());
        other.saveSettings(); // as its preferences do
        QVERIFY(other.quit());

        IniFile settings(host->settings().path());
        const Session next(settings);
        QVERIFY(next.modeles().contains("Premier") && next.modeles().contains("Second"));
        QVERIFY(!next.modeles().contains(removed));
        QVERIFY(next.options().termsInCapitals && next.options().reopenLastFiles);
        QCOMPARE(next.recentFiles(Kind::Memo), QStringList({ file("Second"), file("Premier") }));
    }

    void linkedFilesOpenAndCloseWithTheirMemo()
    {
        openChangedGlossary("Termes.GLO");
        QVERIFY(session->save(Kind::Glossaire));
        QVERIFY(session->close(Kind::Glossaire));
        openChangedMemo("a.MMO");
        // The link names another system's folder and another letter case.
        session->memo()->setLinks({ .glossaire = "D:\\NOTES\\TERMES.GLO", .closeLinkedFiles = true });
        QVERIFY(session->save(Kind::Memo));
        QVERIFY(session->close(Kind::Memo));

        QVERIFY(session->open(Kind::Memo, file("a.MMO")));
        QVERIFY(session->glossaire());
        QCOMPARE(session->activeKind(), Kind::Memo);
        QCOMPARE(session->memo()->links().glossaire, file("Termes.GLO")); // where it was found
        QVERIFY(!session->memo()->isModified());
        QVERIFY(session->glossaire()->add({ "feuille", "verte", "Divers" }));
        host->answers = { Answer::Cancel };
        QVERIFY(!session->close(Kind::Memo));
        QVERIFY(session->memo() && session->glossaire());
        host->answers = { Answer::Yes };
        QVERIFY(session->close(Kind::Memo));
        QVERIFY(!session->glossaire());
        QVERIFY(contains("Termes.GLO", "feuille"));
    }

    void theMemoOfACopiedFolderOpensTheFilesCopiedWithIt()
    {
        const auto glossary = [&](const QString &name) {
            openChangedGlossary(name);
            QVERIFY(session->save(Kind::Glossaire) && session->close(Kind::Glossaire));
        };
        const auto opened = [&] {
            const bool isOpen = session->open(Kind::Memo, file("Copie/a.MMO")) && session->glossaire();
            return isOpen ? session->glossaire()->path() : QString();
        };
        QVERIFY(
            QDir(host->folder.path()).mkpath("Cours/Bases") && QDir(host->folder.path()).mkpath("Commun"));
        glossary("Cours/Bases/Termes.GLO");
        glossary("Commun/Termes.GLO");
        openChangedMemo("Cours/a.MMO");
        session->memo()->setLinks({ .glossaire = file("Cours/Bases/Termes.GLO"), .closeLinkedFiles = true });
        QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
        QCOMPARE(QProcess::execute("cp", { "-r", file("Cours"), file("Copie") }), 0);
        QCOMPARE(opened(), file("Copie/Bases/Termes.GLO"));

        // Links that the user chose go on leading there, be it to the original.
        for (const QString &chosen : { file("Commun/Termes.GLO"), file("Cours/Bases/Termes.GLO") }) {
            session->memo()->setLinks({ .glossaire = chosen, .closeLinkedFiles = true });
            QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
            session->close(Kind::Glossaire);
            QCOMPARE(opened(), chosen);
        }
    }

    // Each case ends with the memo being opened, and names the glossary that comes with it.
    void aChosenLinkLeadsToItsFileFromEveryPlace_data()
    {
        using Steps = QList<QStringList>;
        QTest::addColumn<Steps>("steps");
        QTest::addColumn<QString>("memo");
        QTest::addColumn<QString>("glossary");
        const auto addRow
            = [](const char *name, const Steps &steps, const QString &memo, const QString &glossary) {
                  QTest::newRow(name) << steps << memo << glossary;
              };

        const QStringList copy{ "cp", "-r", "Cours", "Copie" };
        addRow("a copied folder that moves",
            { copy, { "choose", "Copie/a.MMO", "Cours/a.GLO" }, { "mkdir", "2026" },
                { "mv", "Copie", "2026" } },
            "2026/Copie/a.MMO", "Cours/a.GLO");
        addRow("saved over an older copy", { copy, { "save", "Cours/a.MMO", "Copie/a.MMO" } }, "Copie/a.MMO",
            "Cours/a.GLO");
        addRow("a file of that name made later",
            { { "mkdir", "Autre" }, { "cp", "Cours/a.MMO", "Autre/a.MMO" },
                { "choose", "Autre/a.MMO", "Cours/a.GLO" }, { "cp", "Cours/a.GLO", "Autre/a.GLO" } },
            "Autre/a.MMO", "Cours/a.GLO");
        addRow("a copy under another name", { copy, { "mv", "Copie/a.MMO", "Copie/a 2.MMO" } },
            "Copie/a 2.MMO", "Copie/a.GLO");
        addRow("a copy of a folder that is reached by another path",
            { { "ln", "-s", "Cours", "Lien" }, { "choose", "Lien/a.MMO", "Cours/a.GLO" }, copy },
            "Copie/a.MMO", "Copie/a.GLO");

        const Steps apart{ { "mkdir", "-p", "Notes/Arbres" }, { "mv", "Cours", "Notes/Listes" },
            { "mv", "Notes/Listes/a.MMO", "Notes/Arbres" },
            { "choose", "Notes/Arbres/a.MMO", "Notes/Listes/a.GLO" } };
        addRow("a copy of the folder above both", apart + Steps{ { "cp", "-r", "Notes", "Copie" } },
            "Copie/Arbres/a.MMO", "Copie/Listes/a.GLO");
        addRow("the folder above both renamed", apart + Steps{ { "mv", "Notes", "Été 2026" } },
            "Été 2026/Arbres/a.MMO", "Été 2026/Listes/a.GLO");
        addRow("a memo copied alone",
            apart + Steps{ { "mkdir", "Autre" }, { "cp", "Notes/Arbres/a.MMO", "Autre" } }, "Autre/a.MMO",
            "Notes/Listes/a.GLO");
        addRow("saved twice while the file was away",
            apart
                + Steps{ { "cp", "Notes/Listes/a.GLO", "Notes/Arbres" }, { "mv", "Notes/Listes", "Parti" },
                    { "save", "Notes/Arbres/a.MMO", "Notes/Arbres/a.MMO" },
                    { "save", "Notes/Arbres/a.MMO", "Notes/a.MMO" }, { "mv", "Parti", "Notes/Listes" } },
            "Notes/a.MMO", "Notes/Listes/a.GLO");

        // A file of the same name lies above the folder that the symbolic link leads to.
        const Steps linked{ { "mkdir", "Disque" }, { "cp", "Cours/a.GLO", "Disque" },
            { "cp", "Cours/a.GLO", "a.GLO" }, { "mv", "Cours", "Disque" },
            { "ln", "-s", "Disque/Cours", "Lien" }, { "choose", "Lien/a.MMO", "a.GLO" } };
        addRow("a file beside a symbolic link", linked, "Lien/a.MMO", "a.GLO");
        addRow("the folder opened without its symbolic link", linked, "Disque/Cours/a.MMO", "a.GLO");
        addRow("a copy of a folder that was reached by both paths",
            { { "ln", "-s", "Cours", "Lien" }, { "choose", "Lien/a.MMO", "Lien/a.GLO" },
                { "save", "Cours/a.MMO", "Cours/a.MMO" }, copy },
            "Copie/a.MMO", "Copie/a.GLO");
        addRow("a memo saved through a symbolic link to itself",
            { { "mkdir", "Bureau" }, { "ln", "-s", "../Cours/a.MMO", "Bureau/a.MMO" },
                { "cp", "Cours/a.GLO", "Bureau" }, { "choose", "Bureau/a.MMO", "Bureau/a.GLO" } },
            "Cours/a.MMO", "Bureau/a.GLO");
        addRow("a memo moved out of a symbolic link",
            linked + Steps{ { "mkdir", "-p", "Autre/Ici" }, { "mv", "Lien/a.MMO", "Autre/Ici" } },
            "Autre/Ici/a.MMO", "a.GLO");
    }
    void aChosenLinkLeadsToItsFileFromEveryPlace()
    {
        QFETCH(const QList<QStringList>, steps);
        QFETCH(const QString, memo);
        QFETCH(const QString, glossary);
        const auto choose = [&](const QString &memo, const QString &glossary) {
            QVERIFY(session->open(Kind::Memo, file(memo)));
            session->memo()->setLinks({ .glossaire = file(glossary), .closeLinkedFiles = true });
            QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
            QVERIFY(session->close(Kind::Glossaire)); // the one that was linked before
        };
        QVERIFY(QDir(host->folder.path()).mkpath("Cours"));
        openChangedGlossary("Cours/a.GLO");
        QVERIFY(session->save(Kind::Glossaire) && session->close(Kind::Glossaire));
        openChangedMemo("Cours/a.MMO");
        QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
        choose("Cours/a.MMO", "Cours/a.GLO");

        for (const QStringList &step : steps) {
            if (step[0] == "choose") {
                choose(step[1], step[2]);
            } else if (step[0] == "save") {
                QVERIFY(session->open(Kind::Memo, file(step[1])));
                QVERIFY(session->saveAs(Kind::Memo, file(step[2])));
                QVERIFY(session->close(Kind::Memo));
            } else {
                QProcess command;
                command.setWorkingDirectory(host->folder.path());
                command.start(step[0], step.mid(1));
                QVERIFY(command.waitForFinished() && command.exitCode() == 0);
            }
        }
        QVERIFY(session->open(Kind::Memo, file(memo)) && session->glossaire());
        QCOMPARE(session->glossaire()->path(), file(glossary));
        QCOMPARE(session->memo()->links().glossaire, file(glossary)); // as the user chose it
    }

    void aLinkThatLeadsNowhereClosesNothing()
    {
        openChangedMemo("a.MMO");
        session->memo()->setLinks({ .glossaire = "Absent.GLO" });
        QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
        openChangedGlossary("Termes.GLO");
        host->answers = { Answer::Yes };
        QVERIFY(session->open(Kind::Memo, file("a.MMO")));
        QVERIFY(session->glossaire() && session->glossaire()->path() == file("Termes.GLO"));
        QCOMPARE(host->errors.size(), 1);
    }

    void linkedFilesThatAreNoTextAreRefusedFromTheirStart()
    {
        QVERIFY(writeFile(file("zeros"), QByteArray(1 << 20, '\0')));
        openChangedMemo("a.MMO");
        session->memo()->setLinks({ .glossaire = "zeros", .bibliographie = "zeros" });
        QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
        QVERIFY(session->open(Kind::Memo, file("a.MMO")));
        QCOMPARE(host->errors.filter("n'est pas un fichier texte").size(), 2);
    }

    void theMemoStaysOpenWhenALinkedFileFailsUnforeseen()
    {
        openChangedGlossary("Termes.GLO");
        QVERIFY(session->save(Kind::Glossaire) && session->close(Kind::Glossaire));
        openChangedMemo("a.MMO");
        session->memo()->setLinks({ .glossaire = "Termes.GLO" });
        QVERIFY(session->save(Kind::Memo) && session->close(Kind::Memo));
        connect(&*session, &Session::opened, [](Kind kind) {
            if (kind == Kind::Glossaire)
                throw std::runtime_error("illisible");
        });
        QVERIFY(session->open(Kind::Memo, file("a.MMO")));
        QCOMPARE(host->errors,
            QStringList("Erreur de chargement des autres bases liées à l'arbre Zozi.\n\nillisible"));
        QCOMPARE(session->memo()->links().glossaire, "Termes.GLO");
    }

    void aBadFileChangesNothing()
    {
        openChangedMemo("a.MMO");
        QVERIFY(writeFile(file("bad.MMO"), "mot_glossaire\r\nle_mot x\r\n"));
        QVERIFY(!session->open(Kind::Memo, file("bad.MMO")));
        QVERIFY(!session->open(Kind::Memo, file("none.MMO")));
        QCOMPARE(host->errors.size(), 2);
        QVERIFY(host->errors[0].contains("bad.MMO"));
        QVERIFY(host->errors[1].contains("inexistant ou acces interdit."));
        QCOMPARE(session->memo()->path(), file("a.MMO"));
        QVERIFY(session->memo()->isModified());

        QVERIFY(!session->openRecent(Kind::Memo, file("none.MMO")));
        QCOMPARE(session->recentFiles(Kind::Memo), QStringList(file("a.MMO")));
    }

    void aMemoThatCannotBeReadIsNotAWrongTree()
    {
        QVERIFY(QFile::link("/proc/self/mem", file("disque.MMO"))); // gives an input error
        QVERIFY(writeFile(file("arbre.MMO"), "branche\r\nl_index 5\r\n"));
        QVERIFY(
            !session->open(Kind::Memo, file("disque.MMO")) && !session->open(Kind::Memo, file("arbre.MMO")));
        QCOMPARE(host->errors.size(), 2);
        QCOMPARE(host->errors[0],
            "Chargement de la base Zozi impossible, une erreur c'est produite\n\n" + file("disque.MMO")
                + "\nErreur d'entrée-sortie");
        QVERIFY(host->errors[1].startsWith("Erreur de traitement de la base Zozi, chargement annulé\n\n"));
    }

    void openingTheOpenFileAgainReadsWhatWasJustSaved()
    {
        openChangedMemo("a.MMO");
        host->answers = { Answer::Yes };
        QVERIFY(session->openRecent(Kind::Memo, file("a.MMO")));
        QCOMPARE(session->memo()->count(), 3);
        QVERIFY(!session->memo()->isModified());
    }

    // The program goes on while a file is written: what changes meanwhile is still to be saved.
    void changesDuringASave()
    {
        openChangedMemo("a.MMO");
        QMetaObject::invokeMethod(
            session.get(), [&] { session->memo()->add(session->memo()->root(), { .nom = "Tardif" }); },
            Qt::QueuedConnection);
        QVERIFY(session->save(Kind::Memo));
        QVERIFY(contains("a.MMO", "Ajout") && !contains("a.MMO", "Tardif"));
        QVERIFY(session->memo()->isModified());
        QVERIFY(session->save(Kind::Memo));
        QVERIFY(contains("a.MMO", "Tardif") && !session->memo()->isModified());
    }

    void autosaveGoesByTheClock()
    {
        qint64 now = 0;
        bool dialogOpen = false;
        session->autosave().now = [&] { return now; };
        session->autosave().isBlocked = [&] { return dialogOpen; };
        openChangedMemo("a.MMO");
        now = 1000 * 60'000;
        session->autosave().tick(); // it is off
        QVERIFY(session->memo()->isModified());
        now = 0;
        Options options = session->options();
        options.autosave = true;
        options.minutes = 5;
        session->setOptions(options);

        now = 4 * 60'000;
        session->autosave().tick();
        QVERIFY(session->memo()->isModified());
        dialogOpen = true; // due under a dialog: saved as soon as it closes
        now = 9 * 60'000;
        session->autosave().tick();
        QVERIFY(session->memo()->isModified());
        dialogOpen = false;
        runAside("Exportation", [&] { // timers go on during any long work
            QMetaObject::invokeMethod(
                qApp, [&] { session->autosave().tick(); }, Qt::BlockingQueuedConnection);
        });
        QVERIFY(session->memo()->isModified());
        session->autosave().tick();
        QVERIFY(!session->memo()->isModified());

        // A failure is told once, and tried again every minute. The other documents are saved all the same.
        openChangedGlossary("a.GLO");
        session->memo()->add(session->memo()->root(), { .nom = "Encore" });
        QVERIFY(QFile::remove(file("a.MMO")) && QDir().mkpath(file("a.MMO")));
        for (int minute = 0; minute < 3; ++minute) {
            now += 6 * 60'000;
            session->autosave().tick();
        }
        QCOMPARE(host->errors.size(), 1);
        QVERIFY(contains("a.GLO", "arbre"));
        QVERIFY(QDir().rmdir(file("a.MMO")));
        now += 60'000;
        session->autosave().tick();
        QVERIFY(contains("a.MMO", "Encore"));
    }

    void anImportedDocumentAsksWhereItGoes()
    {
        auto imported = std::make_unique<GlossaireDocument>();
        QVERIFY(imported->add({ "arbre", "plante", "Divers" }));
        QVERIFY(session->adopt(Kind::Glossaire, std::move(imported), file("GLOSS.GLO")));
        QVERIFY(session->autosave().saveAll());
        QVERIFY(!FileExists(file("GLOSS.GLO")));
        QVERIFY(!session->save(Kind::Glossaire)); // the chooser was cancelled
        QVERIFY(session->glossaire()->isModified());
        session->chooseFile = [this](Kind) { return file("mine.GLO"); };
        QVERIFY(session->save(Kind::Glossaire));
        QVERIFY(contains("mine.GLO", "arbre"));
    }

    void aCancelledChooserBringsUpNoOther()
    {
        openChangedGlossary("a.GLO");
        openChangedMemo("a.MMO");
        QVERIFY(session->save(Kind::Memo));
        auto imported = std::make_unique<MemoDocument>();
        QVERIFY(imported->load(file("a.MMO")));
        QVERIFY(session->adopt(Kind::Memo, std::move(imported), file("b.MMO")));
        QVERIFY(session->adopt(Kind::Biblio, std::make_unique<BiblioDocument>(), file("b.BIB")));
        session->biblio()->add({ .theme = "Divers", .auteurs = "Hugo", .titre = "Odes" });
        int choosers = 0;
        session->chooseFile = [&](Kind) {
            ++choosers;
            return QString();
        };
        host->answers = { Answer::Yes, Answer::Yes, Answer::Yes };
        QVERIFY(!session->quit());
        QCOMPARE(choosers, 1);
        QVERIFY(contains("a.GLO", "arbre"));
    }
};

QTEST_MAIN(TestSession)
#include "tst_session.moc"
