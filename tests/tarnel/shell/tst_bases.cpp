#include "common/core/files.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QDir>
#include <QFileInfo>
#include <QLineEdit>

using namespace tarnel;

namespace
{

// A base whose only node is current and holds `text`, not stored yet.
QString baseWithText(Composer &composer, const QString &name, const QString &text)
{
    const QString description = composer.newBase(name);
    composer.selectNode(composer.addNode("Un"));
    composer.fill("theRichTextBox", text);
    return description;
}

QString closedBaseWithText(Composer &composer, const QString &name, const QString &text)
{
    const QString description = baseWithText(composer, name, text);
    composer.click("MenuBaseFermer");
    return description;
}

void open(Composer &composer, const QString &description)
{
    composer.host.files << description;
    composer.click("MenuBaseOuvrir");
}

QStringList filesIn(const QString &folder)
{
    return QDir(folder).entryList(QDir::Files | QDir::Hidden);
}

} // namespace

class TestBases : public QObject
{
    Q_OBJECT

private slots:
    void aNewBaseOnAChosenDrive()
    {
        Composer composer;
        composer.host.showsFolderChooser = true;
        const QString key = composer.path("clé"), away = composer.path("parti");
        QVERIFY(QDir().mkpath(key + "/Photos"));
        composer.inDialog([&](QDialog &) {
            auto *drives = composer.find<QComboBox>("Lecteurs");
            drives->addItem(key, key); // as if they were mounted
            drives->addItem(away, away);
            const int before = drives->currentIndex();
            drives->setCurrentText(away);
            QCOMPARE(std::exchange(composer.host.errors, {}),
                { "Positionnement impossible sur le lecteur : " + away });
            QCOMPARE(drives->currentIndex(), before);

            drives->setCurrentText(key);
            QCOMPARE(composer.find<QLineEdit>("TextRepertoire")->text(), key + '/');
            const auto *folders = composer.find<QTreeView>("ListeRepertoire");
            QTRY_COMPARE(folders->model()->index(0, 0, folders->rootIndex()).data().toString(), "Photos");
            composer.fill("TextRepertoire", "Notes");
            composer.inDialog([&](QDialog &) {
                composer.fill("txtFields_0", "Essai");
                composer.click("cmdAdd");
            });
            composer.click("Ok");
        });
        composer.click("MenuBaseNouvelle");
        QCOMPARE(composer.session().descriptionPath(), key + "/Notes/Notes.tvq");
        QCOMPARE(composer.document().title(), "Essai");
    }

    void whatWasTypedIsThereAfterARestart()
    {
        Composer composer;
        const QString description = composer.newBase("Mes notes", "Été : 1|2");
        QCOMPARE(description, composer.path("Mes notes/Mes notes.tvq"));
        QCOMPARE(composer.mainWindow().windowTitle(), "Tarnel : Mes notes");
        QCOMPARE(composer.window().windowTitle(), "Été : 1|2 : 1");
        QVERIFY(composer.window().editor().isReadOnly());

        const RecordId first = composer.addNode("Un"), second = composer.addNode("Deux");
        composer.selectNode(first);
        composer.fill("theRichTextBox", "Pluie\u00A0!");
        composer.selectNode(second);
        QCOMPARE(composer.unitText(), "");
        composer.fill("theRichTextBox", "Neige");
        composer.window().showDomain(Domain::Son);

        QVERIFY(composer.restart(description));
        QCOMPARE(composer.unitText(), "Pluie\u00A0!");
        QCOMPARE(composer.storedText(second), "Neige");
        QCOMPARE(composer.window().domain(), Domain::Son);
        QVERIFY(FileExists(composer.path("Mes notes/Mes notes_bdd.old")));
        QCOMPARE(composer.host.errors, QStringList());
    }

    void newBaseOverAnOldOne()
    {
        Composer composer;
        const QString description = closedBaseWithText(composer, "Histoire", "ancien");
        const QString database = composer.path("Histoire/Histoire.bdd");
        QVERIFY(writeFile(composer.path("Histoire/lettre.txt"), "à garder"));
        const QByteArray old = *readFile(database);

        composer.host.folders << composer.path("Histoire");
        composer.host.answers << Answer::Cancel;
        composer.click("MenuBaseNouvelle");
        QVERIFY(!composer.session().IsBaseOpen());
        {
            const FullDisk full(4096);
            composer.host.folders << composer.path("Histoire");
            composer.host.answers << Answer::Yes;
            composer.click("MenuBaseNouvelle");
        }
        QCOMPARE(composer.host.errors.size(), 1);
        QCOMPARE(*readFile(database), old);

        composer.host.answers << Answer::No;
        QCOMPARE(composer.newBase("Histoire"), description);
        QCOMPARE(composer.session().databasePath(), composer.path("Histoire/histoire2.bdd"));
        QCOMPARE(*readFile(database + ".old"), old);
        composer.click("MenuBaseFermer");

        composer.host.answers << Answer::Yes;
        composer.newBase("Histoire");
        QCOMPARE(composer.session().databasePath(), database);
        QVERIFY(composer.document().tree().isEmpty());
        QCOMPARE(*readFile(composer.path("Histoire/lettre.txt")), "à garder");
    }

    void theBackupOfALostBaseIsKept()
    {
        Composer composer;
        const QString description = closedBaseWithText(composer, "Notes", "unique");
        const auto newBaseAfter = [&](const QList<Answer> &answers) {
            composer.host.folders << composer.path("Notes");
            composer.host.answers = answers;
            composer.click("MenuBaseNouvelle");
            return composer.host.questions.last();
        };
        const QString backup = composer.path("Notes/Notes_bdd.old");
        const QByteArray unique = *readFile(backup);
        QVERIFY(QFile::remove(composer.path("Notes/Notes.bdd")));
        QCOMPARE(newBaseAfter({ Answer::Cancel }),
            "Une base du même nom <Notes_bdd.old> existe déjà dans le répertoire désigné.\n"
            "Souhaitez-vous la supprimer ?");
        QVERIFY(!composer.session().IsBaseOpen());
        composer.host.answers << Answer::No;
        composer.newBase("Notes");
        QCOMPARE(composer.session().databasePath(), composer.path("Notes/notes2.bdd"));
        composer.click("MenuBaseFermer");

        QVERIFY(QFile::remove(composer.path("Notes/notes2.bdd")));
        QVERIFY(newBaseAfter({ Answer::No, Answer::No }).contains("notes2_bdd.old"));
        QVERIFY(!composer.session().IsBaseOpen());

        const QString other = composer.newBase("Autre");
        composer.host.files << description;
        composer.host.answers << Answer::No;
        composer.click("MenuBaseSauverSous");
        QVERIFY(composer.host.questions.last().contains(backup));
        QCOMPARE(composer.session().descriptionPath(), other);
        QCOMPARE(*readFile(backup), unique);
    }

    void theGoodBackupOfADamagedBaseIsKept()
    {
        Composer composer;
        const QString description = closedBaseWithText(composer, "Notes", "unique");
        const QString database = composer.path("Notes/Notes.bdd"), backup = backupName(database, true);
        const QByteArray unique = *readFile(backup);
        QByteArray damaged = unique;
        damaged[damaged.size() - 500] ^= 1;
        QVERIFY(writeFile(database, damaged));

        composer.host.folders << composer.path("Notes");
        composer.host.answers = { Answer::Yes, Answer::Cancel };
        composer.click("MenuBaseNouvelle");
        QVERIFY(composer.host.questions.last().contains("<Notes_bdd.old>"));
        QVERIFY(!composer.session().IsBaseOpen());
        composer.host.answers = { Answer::Yes, Answer::No };
        composer.newBase("Notes");
        QCOMPARE(composer.session().databasePath(), composer.path("Notes/notes2.bdd"));

        composer.click("MenuBaseFermer");

        const QString other = composer.newBase("Autre");
        composer.host.files << description;
        composer.host.answers = { Answer::Yes, Answer::No };
        composer.click("MenuBaseSauverSous");
        QVERIFY(composer.host.questions.last().contains(backup));
        QCOMPARE(composer.session().descriptionPath(), other);
        QCOMPARE(*readFile(backup), unique);
        QCOMPARE(*readFile(database), damaged);
    }

    void aNewBaseReplacesALinkAndNotWhatItLeadsTo()
    {
        Composer composer;
        closedBaseWithText(composer, "Notes", "texte");
        const QString original = composer.path("Notes/Notes.bdd");
        const QByteArray before = *readFile(original);
        QVERIFY(QDir().mkdir(composer.path("Lien")));
        QVERIFY(QFile::link(original, composer.path("Lien/Lien.bdd")));
        composer.host.answers << Answer::Yes;
        composer.newBase("Lien");
        composer.click("MenuBaseFermer");
        QCOMPARE(*readFile(original), before);
        QVERIFY(!QFileInfo(composer.path("Lien/Lien.bdd")).isSymLink());
    }

    void aNewBaseAsksForItsOwnDocument()
    {
        Composer composer;
        Options options = composer.session().options();
        closedBaseWithText(composer, "Modèle", "du modèle");
        options.referenceBase = composer.path("Modèle/Modèle.bdd");
        composer.session().setOptions(options);
        composer.newBase("Copie", "Le mien");
        QCOMPARE(composer.document().title(), "Le mien");
        QVERIFY(composer.document().tree().isEmpty());
    }

    void aMovedDatabaseIsFoundOrAskedFor()
    {
        Composer composer;
        closedBaseWithText(composer, "Notes", "texte");
        QVERIFY(QDir().rename(composer.path("Notes"), composer.path("Ailleurs")));
        const QString description = composer.path("Ailleurs/Notes.tvq");
        open(composer, description);
        QVERIFY(composer.host.statuses.contains("Sélection d'une base Tarnel..."));
        QCOMPARE(composer.unitText(), "texte");
        composer.click("MenuBaseFermer");

        const QString moved = composer.path("Autre.2000.bdd");
        QVERIFY(QFile::rename(composer.path("Ailleurs/Notes.bdd"), moved));
        composer.host.answers = { Answer::No, Answer::Yes };
        open(composer, description);
        QVERIFY(!composer.session().IsBaseOpen());
        composer.host.files = { description, moved };
        composer.click("MenuBaseOuvrir");
        QCOMPARE(composer.mainWindow().windowTitle(), "Tarnel : Autre");
        QCOMPARE(IniFile(description).sGetIniString("Base", "nom"), "Autre.2000.bdd");
        QCOMPARE(composer.host.errors, QStringList());
    }

    void aDescriptionLeadsToItsOwnDatabase_data()
    {
        QTest::addColumn<QStringList>("files"); // the description first; another one stores the same name
        QTest::addColumn<QString>("named");
        QTest::addColumn<QString>("found");
        const auto addRow = [](const char *name, const QStringList &files, const QString &named,
                                const QString &found) { QTest::newRow(name) << files << named << found; };
        const QStringList notes = { "Notes.tvq", "Notes.bdd" };
        addRow("duplicate", QStringList{ "Notes (copie).tvq", "Notes (copie).bdd" } + notes, "Notes.bdd",
            "Notes (copie).bdd");
        addRow("renamed copy", { "Journal.tvq", "Journal.bdd" }, "Notes.bdd", "Journal.bdd");
        addRow("description renamed alone", { "Journal.tvq", "Notes.bdd" }, "Notes.bdd", "Notes.bdd");
        addRow("description copied alone", QStringList{ "Journal.tvq" } + notes, "Notes.bdd", "Notes.bdd");
        addRow("second name",
            notes + QStringList{ "Notes.bdd.old", "notes2.bdd", "Notes2.tvq", "Notes2.bdd" }, "notes2.bdd",
            "notes2.bdd");
        const QStringList second = { "Notes.bdd", "notes2.bdd" };
        addRow("duplicate of a base whose name ends in 2", QStringList{ "Notes.tvq", "notes2.tvq" } + second,
            "notes2.bdd", "Notes.bdd");
        addRow("base whose name ends in 2",
            { "Notes2.tvq", "Notes2.bdd", "Notes2 (copie).tvq", "notes22.bdd" }, "Notes2.bdd", "Notes2.bdd");
        addRow("duplicate of a second name", QStringList{ "Essai.tvq", "Essai.bdd", "Notes.tvq" } + second,
            "notes2.bdd", "Essai.bdd");
        addRow("second name that was duplicated",
            QStringList{ "Notes.tvq", "Essai.tvq", "Essai.bdd" } + second, "notes2.bdd", "notes2.bdd");
        addRow("second name in a renamed copy", { "Journal.tvq", "Journal.bdd", "journal2.bdd" },
            "notes2.bdd", "journal2.bdd");
        addRow("second name beside a stray description",
            QStringList{ "Notes.tvq", "notes2.tvq", "Notes.bdd.old" } + second, "notes2.bdd", "notes2.bdd");
        addRow("second name that was lost", notes + QStringList{ "Notes2.tvq", "Notes2.bdd" }, "notes2.bdd",
            "Notes.bdd");
        addRow("duplicate of a renamed description", { "X.tvq", "X.bdd", "Perso.tvq", "Notes.bdd" },
            "Notes.bdd", "X.bdd");
        addRow("letter case", { "Notes.tvq", "NOTES.BDD" }, "notes.bdd", "NOTES.BDD");
        addRow("blank", { " Notes.tvq", " Notes.bdd" }, " Notes.bdd", " Notes.bdd");
        addRow("backslash", { "a\\b.tvq", "a\\b.bdd" }, "a\\b.bdd", "a\\b.bdd");
        addRow("elsewhere", { "Notes.tvq" }, "Notes.bdd", "Original/Notes.bdd");
    }

    void aDescriptionLeadsToItsOwnDatabase()
    {
        QFETCH(QStringList, files);
        QFETCH(QString, named);
        QFETCH(QString, found);
        const QTemporaryDir folder;
        QVERIFY(QDir(folder.path()).mkdir("Original"));
        for (const QString &file : files + QStringList{ "Original/Notes.bdd" })
            QVERIFY(file.endsWith(".tvq")
                    ? writeDescription(folder.filePath(file), folder.filePath("Original/" + named))
                    : writeFile(folder.filePath(file), {}));
        const QString description = folder.filePath(files.first());
        QCOMPARE(findDatabase(*readDescription(description), description), folder.filePath(found));
    }

    void aCopiedFolderLeavesTheOriginalAlone_data()
    {
        QTest::addColumn<bool>("byLink");
        QTest::newRow("its description") << false;
        QTest::newRow("a link to it") << true;
    }

    void aCopiedFolderLeavesTheOriginalAlone()
    {
        QFETCH(bool, byLink);
        Composer composer;
        closedBaseWithText(composer, "Notes", "texte");
        const QByteArray original = *readFile(composer.path("Notes/Notes.bdd"));
        QVERIFY(QDir().mkdir(composer.path("Copie")));
        for (const QString &file : filesIn(composer.path("Notes")))
            QVERIFY(QFile::copy(composer.path("Notes/" + file), composer.path("Copie/" + file)));

        const QString link = composer.path("Lien.tvq");
        QVERIFY(QFile::link(composer.path("Copie/Notes.tvq"), link));
        open(composer, byLink ? link : composer.path("Copie/Notes.tvq"));
        QCOMPARE(composer.session().databasePath(), composer.path("Copie/Notes.bdd"));
        composer.fill("theRichTextBox", "autre");
        composer.click("MenuBaseFermer");
        QCOMPARE(*readFile(composer.path("Notes/Notes.bdd")), original);
    }

    void aFolderThatWasMovedDoesNotComeBack()
    {
        Composer composer;
        composer.newBase();
        QVERIFY(QDir().rename(composer.path("Notes"), composer.path("Ailleurs")));
        composer.click("MenuBaseFermer");
        QVERIFY(!QFileInfo::exists(composer.path("Notes")));
        QCOMPARE(composer.host.errors.size(), 1); // no backup was made
    }

    void aFolderInThePlaceOfTheOpenOneIsLeftAlone()
    {
        Composer composer;
        const QString description = composer.newBase();
        QVERIFY(QDir().rename(composer.path("Notes"), composer.path("Ailleurs")));
        QVERIFY(QDir().mkdir(composer.path("Notes")));
        QVERIFY(writeDescription(description, composer.path("Notes/notes2.bdd")));
        const QByteArray other = *readFile(description);
        composer.click("MenuBaseFermer");
        QCOMPARE(*readFile(description), other);
    }

    void whatIsNoBaseIsRefusedAndLeftAlone()
    {
        Composer composer;
        const QString description = closedBaseWithText(composer, "Notes", "texte");
        const QString database = composer.path("Notes/Notes.bdd");
        const QString letter = composer.path("lettre.tvq");
        QVERIFY(writeFile(letter, "Chère Anne,\r\nnom=Notes.bdd\r\n"));
        const QByteArray whole = *readFile(database);
        QVERIFY(writeFile(database, whole.left(whole.size() / 2 + 7)));

        for (const QString &file : { letter, database, description }) {
            const QByteArray before = *readFile(file);
            composer.host.errors.clear();
            open(composer, file);
            QCOMPARE(composer.host.errors.size(), 1);
            QVERIFY(!composer.session().IsBaseOpen());
            QCOMPARE(*readFile(file), before);
        }
        QCOMPARE(*readFile(composer.path("Notes/Notes_bdd.old")), whole);
    }

    void aDescriptionNeedsOnlyItsSection()
    {
        Composer composer;
        const QString description = closedBaseWithText(composer, "Notes", "texte");
        QVERIFY(writeFile(description, "[base]\nbarre2=7\n"));
        QVERIFY(composer.restart(description));
        QCOMPARE(composer.unitText(), "texte");
        QCOMPARE(composer.window().domain(), Domain::Zozi);
    }

    void recentBases()
    {
        Composer composer;
        const QString gone = closedBaseWithText(composer, "Perdue", "");
        closedBaseWithText(composer, "A & B", "premier");
        const QString second = baseWithText(composer, "Seconde", "second");
        QVERIFY(QFile::remove(gone));

        QVERIFY(composer.click("MenuAncienFichier3"));
        QCOMPARE(composer.host.messages, QStringList{ "Le fichier <" + gone + "> est inexistant" });
        QCOMPARE(composer.session().descriptionPath(), second);
        QVERIFY(!composer.click("MenuAncienFichier3"));

        composer.host.answers = { Answer::No, Answer::Yes, Answer::Yes };
        composer.click("MenuAncienFichier2");
        QCOMPARE(composer.unitText(), "second");
        composer.click("MenuAncienFichier2");
        QCOMPARE(composer.unitText(), "premier");

        Options options = composer.session().options();
        options.openLastBase = true;
        composer.session().setOptions(options);
        composer.click("MenuAncienFichier2");
        QVERIFY(composer.restart());
        QCOMPARE(composer.unitText(), "second");
    }

    void saveAsOpensTheCopy()
    {
        Composer composer;
        const QString original = baseWithText(composer, "Notes", "avant");
        QVERIFY(QDir().mkdir(composer.path("v1.2")));
        composer.host.files << composer.path("v1.2/copie.2026");
        composer.click("MenuBaseSauverSous");
        QVERIFY(composer.host.statuses.contains("Sélection d'un fichier..."));
        QCOMPARE(composer.session().descriptionPath(), composer.path("v1.2/copie.2026.tvq"));
        QCOMPARE(composer.session().databasePath(), composer.path("v1.2/copie.2026.bdd"));
        QCOMPARE(composer.unitText(), "avant");

        composer.fill("theRichTextBox", "après");
        QVERIFY(composer.restart(original));
        QCOMPARE(composer.unitText(), "avant");
    }

    void saveAsRescuesARemovedBase_data()
    {
        QTest::addColumn<QString>("copy");
        QTest::newRow("under another name") << "Copie.tvq";
        QTest::newRow("in its former place") << "Notes/Notes.tvq";
    }

    void saveAsRescuesARemovedBase()
    {
        QFETCH(QString, copy);
        Composer composer;
        baseWithText(composer, "Notes", "premier");
        const RecordId first = composer.document().currentNode(), second = composer.addNode("Deux");
        composer.selectNode(second);
        QVERIFY(QFile::remove(composer.session().databasePath()));
        composer.click("MenuBaseFermer");
        QVERIFY(composer.host.questions.join('\n').contains("Sauver sous"));
        composer.fill("theRichTextBox", "second");
        composer.click("MenuBaseFermer");
        QVERIFY(composer.host.errors.join('\n').contains("supprimée"));
        QVERIFY(composer.session().IsBaseOpen());
        composer.host.errors.clear();

        composer.host.files << composer.path(copy);
        composer.click("MenuBaseSauverSous");
        QCOMPARE(composer.host.errors, QStringList());
        QVERIFY(composer.restart(composer.path(copy)));
        QCOMPARE(composer.storedText(first), "premier");
        QCOMPARE(composer.storedText(second), "second");
    }

    void saveAsKeepsWhatTheBaseCannotStore()
    {
        Composer composer;
        QVERIFY(composer.restart(baseWithText(composer, "Notes", "ancien")));
        composer.fill("theRichTextBox", "nouveau");
        QVERIFY(QDir().mkdir(composer.session().databasePath() + "-journal")); // no store without a journal

        composer.host.files << composer.path("Copie.tvq");
        composer.click("MenuBaseSauverSous");
        QCOMPARE(composer.host.errors.size(), 1);
        QVERIFY(composer.restart(composer.path("Copie.tvq")));
        QCOMPARE(composer.unitText(), "nouveau");
    }

    void thePasswordIsThatOfTheSettingsFile()
    {
        Composer composer;
        const auto setPassword = [&](const QString &password) {
            IniFile file(composer.host.settings().path());
            file.PutIniString("Options", "mot_de_passe", password);
            QVERIFY(file.save());
        };
        setPassword("secret");
        const QString description = baseWithText(composer, "Notes", "texte");
        QVERIFY(composer.restart(description));
        QCOMPARE(composer.host.errors, QStringList());
        QCOMPARE(composer.unitText(), "texte");

        // The open base keeps its own, and so does its copy.
        setPassword("autre");
        composer.host.files << composer.path("Copie.tvq");
        composer.click("MenuBaseSauverSous");
        composer.click("MenuBaseFermer");
        QCOMPARE(composer.host.errors, QStringList());
        QVERIFY(Base().open(composer.path("Copie.bdd"), "secret"));
    }

    void aRefusedSaveAsLeavesNoTrace()
    {
        Composer composer;
        const QString other = closedBaseWithText(composer, "Autre", "autre");
        const QString original = baseWithText(composer, "Notes", "texte");
        const QStringList files = filesIn(composer.path("Autre"));
        const QByteArray otherDatabase = *readFile(composer.path("Autre/Autre.bdd"));

        for (const QString &own :
            { original, composer.path("Notes/Notes.bdd"), composer.path("Notes/Notes") }) {
            composer.host.files << own;
            composer.click("MenuBaseSauverSous");
        }
        QCOMPARE(composer.host.errors.size(), 3);
        {
            const FullDisk full(4096);
            composer.host.files << other;
            composer.host.answers << Answer::Yes;
            composer.click("MenuBaseSauverSous");
        }
        QCOMPARE(composer.host.errors.size(), 4);
        QCOMPARE(composer.session().descriptionPath(), original);
        QCOMPARE(filesIn(composer.path("Autre")), files);
        QCOMPARE(*readFile(composer.path("Autre/Autre.bdd")), otherDatabase);
    }

    void aDamagedBaseIsSavedUnderANewNameOnly()
    {
        Composer composer;
        const QString safe = closedBaseWithText(composer, "Copie", "sain");
        const QByteArray safeDatabase = *readFile(composer.path("Copie/Copie.bdd"));
        const QString original = closedBaseWithText(composer, "Notes", QString("long ").repeated(2000));
        QByteArray damaged = *readFile(composer.path("Notes/Notes.bdd"));
        damaged[damaged.size() - 500] ^= 1; // the end of the text
        QVERIFY(writeFile(composer.path("Notes/Notes.bdd"), damaged));
        const auto saveAs = [&](const QString &target) {
            composer.host.errors.clear();
            composer.host.files << target;
            composer.click("MenuBaseSauverSous");
            return composer.host.errors.join('\n');
        };

        open(composer, original);
        composer.host.answers << Answer::Yes;
        QVERIFY(saveAs(safe).contains("Copie.bdd> n'a pas été remplacé"));
        QCOMPARE(composer.session().descriptionPath(), original);
        QCOMPARE(*readFile(composer.path("Copie/Copie.bdd")), safeDatabase);

        const QString rescue = composer.path("Secours.tvq");
        QVERIFY(saveAs(rescue).contains("Notes_bdd.old> n'a pas été remplacée"));
        QCOMPARE(composer.session().descriptionPath(), rescue);
        composer.host.errors.clear();
        composer.click("MenuBaseFermer");
        QVERIFY(composer.host.errors.join('\n').contains("aucune copie de sauvegarde"));
    }

    void aBaseThatAnotherProgramHoldsIsNotReplaced()
    {
        Composer composer;
        const QString other = closedBaseWithText(composer, "Autre", "autre");
        const QString database = composer.path("Autre/Autre.bdd");
        const QByteArray before = *readFile(database);
        QProcess holder;
        holder.start("sqlcipher", { database });
        holder.write("PRAGMA key = '" + testPassword.toUtf8() + "';\nBEGIN EXCLUSIVE;\n");
        QTRY_VERIFY(!checkNotInUse(database));

        composer.host.folders << composer.path("Autre");
        composer.host.answers = { Answer::Yes, Answer::Yes };
        composer.click("MenuBaseNouvelle");
        baseWithText(composer, "Notes", "texte");
        composer.host.files << other;
        composer.click("MenuBaseSauverSous");
        QCOMPARE(composer.host.errors.size(), 2);
        QCOMPARE(*readFile(database), before);
        holder.closeWriteChannel();
        holder.waitForFinished();
    }

    void aStoreThatFailsLosesNothing()
    {
        Composer composer;
        const QString description = baseWithText(composer, "Notes", "précieux");
        const RecordId first = composer.document().currentNode(), second = composer.addNode("Deux");
        {
            const FullDisk full;
            composer.selectNode(second);
            QCOMPARE(composer.host.errors.size(), 1);
            QCOMPARE(composer.document().tree().nodeAt(composer.window().treeView().currentIndex()), first);

            composer.host.questions.clear();
            composer.host.answers = { Answer::No, Answer::Cancel, Answer::No, Answer::No };
            composer.click("MenuDocumentFermer");
            composer.click("MenuBaseFermer");
            QVERIFY(!composer.restart());
            QVERIFY(!composer.mainWindow().prepareSessionEnd(true));
            QVERIFY(!composer.mainWindow().prepareSessionEnd(false));
            QCOMPARE(composer.host.questions,
                QStringList(
                    4, "L'unité textuelle n'a pas été enregistrée. Souhaitez-vous tout de même fermer ?"));
            QCOMPARE(composer.unitText(), "précieux");
        }
        QVERIFY(composer.mainWindow().prepareSessionEnd(false));
        QCOMPARE(composer.storedText(first), "précieux");
    }
};

QTEST_MAIN(TestBases)
#include "tst_bases.moc"
