#include "tests/support/velmoprogram.h"

#include "common/core/files.h"
#include "velmo/windows/memo/textfeuillememo.h"

#include <QAbstractItemModelTester>
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QPlainTextEdit>
#include <QTreeView>

using namespace velmo;

class TestMemoForm : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    QTreeView &tree() { return *program->find<QTreeView>("ArbreMemo"); }
    QString text(const char *name) { return program->find<QLineEdit>(name)->text(); }
    MemoDocument &memo() { return *program->session().memo(); }

    // The tree as the user sees it, "-" before what stands below: "NOTES.MMO -Été --Lettre".
    QString rows()
    {
        QStringList rows;
        for (QModelIndex row = tree().model()->index(0, 0); row.isValid(); row = tree().indexBelow(row)) {
            QString dashes;
            for (QModelIndex above = row.parent(); above.isValid(); above = above.parent())
                dashes += '-';
            rows << dashes + row.data().toString();
        }
        return rows.join(' ');
    }

    void choose(const QString &name)
    {
        for (QModelIndex row = tree().model()->index(0, 0); row.isValid(); row = tree().indexBelow(row))
            if (row.data().toString() == name) {
                QTest::mouseClick(tree().viewport(), Qt::LeftButton, {}, tree().visualRect(row).center());
                return;
            }
        QFAIL(qPrintable("not in the tree: " + name));
    }

    void add(const QString &kind, const QString &name)
    {
        QVERIFY(program->click("Option" + kind));
        QVERIFY(program->fill("Nom" + kind, name));
        QVERIFY(program->click("Ajouter"));
    }

    // Types the sheet's text in its editor, and leaves that by a button.
    void writeText(const QString &text, const QString &leaveBy)
    {
        program->inDialog([this, text, leaveBy](QDialog &) {
            QVERIFY(program->fill("TextMemo", text));
            QVERIFY(program->click("TextFeuilleMemo/" + leaveBy));
        });
        QVERIFY(program->click("TexteFeuille"));
        QVERIFY(program->allDialogsMet());
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        Options options;
        options.confirmClosing = false;
        options.reopenLastFiles = true;
        program->session().setOptions(options);
        program->host.files << program->path("NOTES.MMO");
        QVERIFY(program->click("MenuBaseNouvelle"));
        QApplication::processEvents();
        new QAbstractItemModelTester(tree().model(), tree().model()); // watches every change below
    }
    void cleanup() { program.reset(); }

    void aDayOfNotes()
    {
        add("Noeud", "Été");
        choose("Été");
        QVERIFY(program->click("OptionFeuille"));
        writeText("Première ligne\nSeconde\u00a0ligne", "Fermer");
        QVERIFY(program->find("LabelMsgSauve")->isVisible());
        QVERIFY(program->fill("NomFeuille", "Lettre"));
        QVERIFY(program->click("Ajouter"));
        QCOMPARE(rows(), "NOTES.MMO -Été --Lettre");
        QVERIFY(program->click("MenuBaseSauver"));

        QVERIFY(program->restart());
        QCOMPARE(program->host.questions, QStringList());
        QCOMPARE(rows(), "NOTES.MMO -Été");
        QVERIFY(program->click("ToutDevelopper"));
        QCOMPARE(rows(), "NOTES.MMO -Été --Lettre");
        choose("Lettre");
        QCOMPARE(text("NomFeuille"), "Lettre");
        QCOMPARE(
            memo().root()->child(0)->child(0)->item().texte.text(), "Première ligne\nSeconde\u00a0ligne");
    }

    void onlyANodeThatHoldsSomethingLooksOpen()
    {
        add("Noeud", "Été");
        QVERIFY(program->click("ToutDevelopper"));
        const QModelIndex root = tree().model()->index(0, 0);
        const auto looksOpen = [](const QModelIndex &node) {
            const auto picture = [](const QIcon &icon) {
                return icon.pixmap(16, QIcon::Normal, QIcon::On).toImage(); // as for an expanded item
            };
            return picture(node.data(Qt::DecorationRole).value<QIcon>())
                == picture(QIcon(":/icons/open.svg"));
        };
        QVERIFY(looksOpen(root));
        QVERIFY(!looksOpen(tree().model()->index(0, 0, root)));
    }

    void aPastedLineEndIsNoName()
    {
        program->find<QLineEdit>("NomNoeud")->insert("\n");
        QVERIFY(program->click("Ajouter"));
        QCOMPARE(program->host.messages, QStringList("Ajout d'un Noeud avec un libellé nul impossible."));
        QCOMPARE(rows(), "NOTES.MMO");
    }

    // --- What was typed and not yet applied

    void anotherItemAsksFirst()
    {
        add("Noeud", "Hiver");
        add("Noeud", "Été");
        choose("Été");
        QVERIFY(program->fill("NomNoeud", "Automne"));

        program->host.answers = { Answer::No };
        choose("Hiver");
        QCOMPARE(program->host.questions.size(), 1);
        QCOMPARE(tree().currentIndex().data(), "Été");
        QCOMPARE(tree().selectionModel()->selectedIndexes(), { tree().currentIndex() });
        QCOMPARE(text("NomNoeud"), "Automne");

        program->host.answers = { Answer::Yes };
        choose("Hiver");
        QCOMPARE(text("NomNoeud"), "Hiver");
        choose("Été"); // nothing is left to ask about
        QCOMPARE(program->host.questions.size(), 2);
        QCOMPARE(text("NomNoeud"), "Été");
    }

    void closingAppliesWhatWasTyped_data()
    {
        QTest::addColumn<QString>("typed"); // what is left in which field
        QTest::addColumn<Answer>("answer");
        QTest::addColumn<QString>("after"); // the memo's items with their texts; empty when it stayed open
        const QString before = "Été Lettre:Bonjour";
        QTest::newRow("another name is another node")
            << "Noeud" << Answer::Yes << "Été Saison Lettre:Bonjour";
        QTest::newRow("a sheet's text") << "Texte" << Answer::Yes << "Été Lettre:Bonsoir";
        QTest::newRow("a sheet's text, then a click on nodes")
            << "Texte, Noeud" << Answer::Yes << "Été Lettre:Bonsoir";
        QTest::newRow("a node's keyword, then a click on sheets")
            << "MotCle" << Answer::Yes << "Été+mer Lettre:Bonjour";
        QTest::newRow("a new sheet") << "Nouvelle" << Answer::Yes << "Été Carte:Bonsoir Lettre:Bonjour";
        QTest::newRow("a sheet without a name") << "SansNom" << Answer::Yes << "";
        QTest::newRow("dropped") << "Texte" << Answer::No << before;
        QTest::newRow("cancelled") << "Texte" << Answer::Cancel << "";
    }
    void closingAppliesWhatWasTyped()
    {
        QFETCH(const QString, typed);
        QFETCH(const QString, after);
        add("Noeud", "Été");
        choose("Été");
        QVERIFY(program->click("OptionFeuille"));
        writeText("Bonjour", "Fermer");
        add("Feuille", "Lettre");
        QVERIFY(program->click("MenuBaseSauver"));

        choose(typed.startsWith("Texte") ? "Lettre" : "Été");
        if (typed == "Noeud") {
            QVERIFY(program->fill("NomNoeud", "Saison"));
        } else if (typed == "MotCle") {
            QVERIFY(program->fill("MotCles", "mer"));
            QVERIFY(program->click("OptionFeuille"));
        } else {
            QVERIFY(program->click("OptionFeuille"));
            if (typed == "Nouvelle")
                QVERIFY(program->fill("NomFeuille", "Carte"));
            writeText("Bonsoir", "Fermer");
            if (typed.endsWith("Noeud"))
                QVERIFY(program->click("OptionNoeud"));
        }
        QVERIFY(!memo().isModified());

        QFETCH(const Answer, answer);
        program->host.answers = { answer };
        program->click("MenuBaseFermer");
        QCOMPARE(program->host.questions, { "Souhaitez-vous sauvegarder l'arbre Zozi ?" });
        if (after.isEmpty()) {
            QVERIFY(program->session().memo());
            QVERIFY(program->session().memo()->isSaved());
            QVERIFY(program->window().window(Kind::Memo)->hasPendingEntry());
            return;
        }
        QVERIFY(!program->session().memo());
        MemoDocument saved;
        QVERIFY(saved.load(program->path("NOTES.MMO")));
        QStringList items;
        for (MemoNode *node = saved.root()->child(0); node; node = MemoDocument::next(node))
            items << (QStringList(node->item().nom) + node->item().motsCles).join('+')
                    + (node->item().feuille ? ":" + node->item().texte.text() : "");
        QCOMPARE(items.join(' '), after);
    }

    void aDoubleClickAddsOnce()
    {
        QVERIFY(program->fill("NomNoeud", "Été"));
        auto *button = program->find("Ajouter");
        QTest::mouseClick(button, Qt::LeftButton);
        QTest::mouseDClick(button, Qt::LeftButton);
        QTest::mouseRelease(button, Qt::LeftButton);
        QCOMPARE(memo().root()->childCount(), 1);
        QCOMPARE(program->host.messages, QStringList()); // that the next name is empty
    }

    void afterAClickOnAddTypingGoesOn()
    {
        QVERIFY(program->fill("NomNoeud", "Été") && program->fill("MotCles", "mer"));
        QTest::mouseClick(program->find("Ajouter"), Qt::LeftButton);
        QTest::keyClicks(QApplication::focusWidget(), "Un mot");
        QCOMPARE(text("NomNoeud"), "Un mot");

        QVERIFY(program->fill("NomNoeud", ""));
        choose("Été");
        program->clickRow("ListMotsCles", 0);
        QVERIFY(program->fill("MotCles", "marée"));
        program->host.answers = { Answer::Cancel };
        QTest::mouseClick(program->find("Ajouter"), Qt::LeftButton);
        QTest::keyClicks(QApplication::focusWidget(), "s");
        QCOMPARE(text("MotCles"), "marées");

        QTest::mouseClick(program->find("OptionFeuille"), Qt::LeftButton);
        program->inDialog([this](QDialog &) { QVERIFY(program->click("TextFeuilleMemo/Fermer")); });
        QTest::mouseClick(program->find("TexteFeuille"), Qt::LeftButton);
        QTest::keyClicks(program->window().focusWidget(), "Une lettre");
        QCOMPARE(text("NomFeuille"), "Une lettre");
        program->find("OptionFeuille")->setFocus();
        program->inDialog([this](QDialog &) { QVERIFY(program->click("TextFeuilleMemo/Fermer")); });
        QTest::mouseClick(program->find("TexteFeuille"), Qt::LeftButton);
        QVERIFY(program->window().focusWidget() != program->find("NomFeuille")); // Enter there adds a sheet
    }

    void aRefusedNameKeepsTheText()
    {
        add("Feuille", "Lettre");
        choose("Lettre");
        QVERIFY(program->fill("NomFeuille", ""));
        writeText("Des pages", "Modifier");
        QCOMPARE(program->host.messages, { "Modification d'une Feuille avec un libellé Null impossible" });
        QVERIFY(program->fill("NomFeuille", "Billet"));
        QVERIFY(program->click("Modifier"));
        QCOMPARE(memo().root()->child(0)->item().nom, "Billet");
        QCOMPARE(memo().root()->child(0)->item().texte.text(), "Des pages");
        QVERIFY(!program->find("LabelMsgSauve")->isVisible());
    }

    void turningToNodesKeepsTheSheet()
    {
        QVERIFY(program->click("OptionFeuille"));
        writeText("Des pages", "Fermer");
        QVERIFY(program->fill("NomFeuille", "Lettre"));
        QVERIFY(program->click("OptionNoeud"));
        QCOMPARE(text("NomNoeud"), "Lettre");
        program->host.answers = { Answer::No }; // the node would leave the text behind
        QVERIFY(program->click("Ajouter"));
        QVERIFY(memo().isEmpty());
        QVERIFY(program->click("OptionFeuille"));
        QVERIFY(program->click("Ajouter"));
        QCOMPARE(memo().root()->child(0)->item().texte.text(), "Des pages");
    }

    void linksNameTheSameFilesFromAnotherFolder()
    {
        QVERIFY(QDir().mkpath(program->path("ailleurs")));
        for (const char *name : { "a.bmp", "ailleurs/a.bmp", "a.wav", "A.GLO" })
            QVERIFY(writeFile(program->path(name), "x"));
        memo().setLinks({ .glossaire = "A.GLO", .bibliographie = "C:\\ABSENT.BIB" });
        memo().add(nullptr,
            { .nom = "Lettre",
                .feuille = true,
                .image = "a.bmp",
                .son = "D:\\A.WAV",
                .video = "absent.avi" });
        choose("Lettre");
        program->host.files = { program->path("COPIE.MMO"), program->path("ailleurs/COPIE.MMO") };
        QVERIFY(program->click("MenuBaseSauverSous"));
        QCOMPARE(memo().links().glossaire, "A.GLO"); // the same folder
        QVERIFY(program->click("MenuBaseSauverSous"));
        QVERIFY(program->click("Modifier")); // the fields were loaded before
        QVERIFY(program->click("MenuBaseSauver"));

        MemoDocument saved;
        QVERIFY(saved.load(program->path("ailleurs/COPIE.MMO")));
        const MemoItem &sheet = saved.root()->child(0)->item();
        QCOMPARE(QStringList({ saved.links().glossaire, sheet.image, sheet.son, sheet.video }),
            QStringList({ program->path("A.GLO"), program->path("a.bmp"), program->path("a.wav"),
                program->path("absent.avi") }));
        QCOMPARE(saved.links().bibliographie, "C:\\ABSENT.BIB");
    }

    void aStatusMessageEndsWithTheNextCommand()
    {
        const auto status = [this] { return program->find<QLabel>("Msg")->text(); };
        add("Noeud", "Été");
        for (const char *command : { "ToutDevelopper", "MenuFenetreCascade", "Modifier" }) {
            QVERIFY(program->click("MenuBaseSauver"));
            QCOMPARE(status(), "Sauvegarde terminée.");
            QVERIFY(program->click(command));
            QCOMPARE(status(), "");
        }

        QVERIFY(program->fill("MotCles", "mer\n"));
        QVERIFY(status().startsWith("N'oubliez pas"));
        QVERIFY(program->fill("NomNoeud", "Hiver\n"));
        QCOMPARE(status(), "");

        QVERIFY(program->click("MenuBaseSauver"));
        choose("Été");
        program->host.answers = { Answer::Yes };
        QTest::keyClick(&tree(), Qt::Key_Delete);
        QCOMPARE(status(), "");

        QVERIFY(program->click("MenuBaseSauver"));
        QVERIFY(!program->session().saveAs(Kind::Memo, program->path("absent/A.MMO")));
        QCOMPARE(status(), "");
    }

    // --- Keywords

    void keywords()
    {
        add("Noeud", "Été");
        choose("Été");
        const auto type = [&](const QString &word) {
            QVERIFY(program->fill("MotCles", word));
            QTest::keyClick(program->find("MotCles"), Qt::Key_Return);
        };
        type("mer");
        type(" vent ");
        auto *list = program->find<QListWidget>("ListMotsCles");
        list->setCurrentRow(0);
        QVERIFY(program->fill("MotCles", "marée"));
        program->host.answers = { Answer::Yes };
        program->find("ModifierMotCle")->setFocus();
        QVERIFY(program->click("ModifierMotCle"));
        QCOMPARE(
            QApplication::focusWidget(), program->find("MotCles")); // not the button that empties the list
        QVERIFY(program->fill("MotCles", "sable")); // never put into the list
        QVERIFY(program->click("Modifier"));
        QCOMPARE(memo().root()->child(0)->item().motsCles, QStringList({ "vent", "marée", "sable" }));

        type(" ");
        QCOMPARE(program->host.messages, { "Ajout de mot clé nul impossible." });
        list->setCurrentRow(1);
        program->host.answers = { Answer::Yes };
        QTest::keyClick(list, Qt::Key_Delete);
        QVERIFY(program->host.questions.last().contains("<marée>"));
        QCOMPARE(list->count(), 2);

        program->host.answers = { Answer::No, Answer::Yes };
        QVERIFY(program->click("VideListe"));
        QCOMPARE(list->count(), 2);
        QVERIFY(program->click("VideListe"));
        QVERIFY(program->click("Modifier") && !program->click("VideListe"));
        QVERIFY(memo().root()->child(0)->item().motsCles.isEmpty());
        choose("NOTES.MMO");
    }

    void aRefusedNameLeavesTheTypedKeywordInItsList()
    {
        QVERIFY(program->fill("MotCles", "mer") && program->click("Ajouter"));
        QCOMPARE(program->host.messages, { "Ajout d'un Noeud avec un libellé nul impossible." });
        QVERIFY(program->find("VideListe")->isEnabled());
    }

    void aCorrectedKeywordReplacesTheOldOne_data()
    {
        QTest::addColumn<Answer>("answer");
        QTest::addColumn<QStringList>("after");
        QTest::newRow("yes") << Answer::Yes << QStringList({ "vent", "marée" });
        QTest::newRow("no") << Answer::No << QStringList({ "mer", "vent", "marée" });
        QTest::newRow("cancelled") << Answer::Cancel << QStringList({ "mer", "vent" });
    }
    void aCorrectedKeywordReplacesTheOldOne()
    {
        QFETCH(const Answer, answer);
        QFETCH(const QStringList, after);
        memo().add(memo().root(), { "Lettre", true, { "mer", "vent" } });
        choose("Lettre");
        program->find<QListWidget>("ListMotsCles")->setCurrentRow(0);
        QVERIFY(program->click("Modifier")); // as it is: nothing to ask
        program->find<QListWidget>("ListMotsCles")->setCurrentRow(0);
        QVERIFY(program->fill("MotCles", "marée"));
        program->host.answers = { answer };
        QVERIFY(program->click("Modifier"));
        QCOMPARE(program->host.questions, { "Confirmez-vous la modification du mot <mer> ?" });
        QCOMPARE(memo().root()->child(0)->item().motsCles, after);
        QCOMPARE(program->window().window(Kind::Memo)->hasPendingEntry(), answer == Answer::Cancel);
    }

    void aClickOnAnotherKeywordDropsNoTypedOne_data()
    {
        QTest::addColumn<int>("chosen"); // before the typing; -1 for none
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QList<Answer>>("answers");
        QTest::addColumn<QStringList>("after");
        const QList<Answer> yes{ Answer::Yes }, no{ Answer::No }, cancel{ Answer::Cancel };
        QTest::newRow("a new one") << -1 << "sable" << QList<Answer>()
                                   << QStringList({ "mer", "vent", "sable" });
        QTest::newRow("corrected") << 0 << "marée" << yes << QStringList({ "vent", "marée" });
        QTest::newRow("a further one") << 0 << "marée" << no << QStringList({ "mer", "vent", "marée" });
        QTest::newRow("one that is there") << 0 << "vent" << yes << QStringList("vent");
        QTest::newRow("cancelled") << 0 << "marée" << cancel << QStringList();
    }
    void aClickOnAnotherKeywordDropsNoTypedOne()
    {
        QFETCH(const int, chosen);
        QFETCH(const QString, typed);
        QFETCH(const QList<Answer>, answers);
        QFETCH(const QStringList, after);
        memo().add(memo().root(), { "Lettre", true, { "mer", "vent" } });
        choose("Lettre");
        if (chosen >= 0)
            program->clickRow("ListMotsCles", chosen);
        QVERIFY(program->fill("MotCles", typed));
        QVERIFY(program->window().window(Kind::Memo)->hasPendingEntry());

        program->host.answers = { answers.begin(), answers.end() };
        program->clickRow("ListMotsCles", 1);
        QApplication::processEvents();
        QCOMPARE(program->host.questions.size(), answers.size());
        QVERIFY(program->window().window(Kind::Memo)->hasPendingEntry());
        if (after.isEmpty()) {
            QCOMPARE(program->find<QListWidget>("ListMotsCles")->selectedItems().value(0)->text(), "mer");
            QCOMPARE(text("MotCles"), typed);
            return;
        }
        QCOMPARE(text("MotCles"), "vent");
        QVERIFY(program->click("Modifier"));
        QCOMPARE(memo().root()->child(0)->item().motsCles, after);
        QCOMPARE(program->host.questions.size(), answers.size());
    }

    void aCopyHasTheCorrectedKeyword()
    {
        memo().add(memo().root(), { "Lettre", true, { "mer", "vent" } });
        choose("Lettre");
        program->clickRow("ListMotsCles", 0);
        QVERIFY(program->fill("MotCles", "marée"));
        QVERIFY(program->click("MenuEditionCopier"));
        program->host.answers = { Answer::Yes }; // the original stays as it was
        QVERIFY(program->click("MenuEditionColler"));
        QCOMPARE(memo().root()->child(1)->item().motsCles, QStringList({ "vent", "marée" }));
    }

    // --- The tree

    void theRootShowsOnlyItsKeywords()
    {
        QVERIFY(program->fill("MotCles", "tout"));
        QVERIFY(program->click("Modifier"));
        add("Feuille", "Lettre");
        choose("Lettre");
        choose("NOTES.MMO");
        QCOMPARE(text("NomNoeud"), "");
        QCOMPARE(program->find<QListWidget>("ListMotsCles")->count(), 1);
        for (const char *name : { "ChangeMemo", "LeftMemo", "RightMemo", "UpMemo", "DownMemo", "Supprimer" })
            QVERIFY(!program->find(name)->isEnabled());
        QVERIFY(!program->click("MenuEditionCopier"));
        QTest::keyClick(&tree(), Qt::Key_Delete);
        QCOMPARE(rows(), "NOTES.MMO -Lettre");
        QCOMPARE(program->host.questions, QStringList());
    }

    void deletingNamesTheItem()
    {
        add("Feuille", "Deux");
        add("Feuille", "Un");
        choose("Deux");
        program->host.answers = { Answer::No, Answer::Yes };
        QTest::keyClick(&tree(), Qt::Key_Return);
        QCOMPARE(program->host.questions, { "Confirmez-vous la supression de la Feuille <Deux> ?" });
        QCOMPARE(rows(), "NOTES.MMO -Un -Deux");
        QTest::keyClick(&tree(), Qt::Key_Delete);
        QCOMPARE(rows(), "NOTES.MMO -Un");
        QCOMPARE(tree().currentIndex().data(), "Un");
        QCOMPARE(text("NomFeuille"), "Un");
        QCOMPARE(program->find<QLabel>("LabelNbMemo")->text(), "2");
    }

    void cutAndPasteCarryTheWholeSheet()
    {
        add("Noeud", "Été");
        MemoItem sheet{ "Lettre", true, { "mer", "vent" }, "Dupont", "[Dupont 98]", "a.bmp", "a.wav", "a.avi",
            "Bonjour" };
        memo().add(memo().root(), sheet);
        choose("Lettre");
        QVERIFY(program->click("MenueditionCouper"));
        QCOMPARE(rows(), "NOTES.MMO -Été");
        QVERIFY(!program->click("MenueditionCouper"));
        choose("Été");
        QVERIFY(program->click("MenuEditionColler"));
        QCOMPARE(rows(), "NOTES.MMO -Été --Lettre");
        const MemoItem &pasted = memo().root()->child(0)->child(0)->item();
        QVERIFY(pasted.feuille);
        QCOMPARE(pasted.motsCles, sheet.motsCles);
        QCOMPARE(
            pasted.auteur + pasted.reference + pasted.image + pasted.son + pasted.video + pasted.texte.text(),
            "Dupont[Dupont 98]a.bmpa.wava.aviBonjour");

        choose("Lettre");
        QVERIFY(program->click("MenuEditionCopier"));
        choose("NOTES.MMO");
        QVERIFY(program->click("MenuEditionColler"));
        QCOMPARE(rows(), "NOTES.MMO -Lettre -Été --Lettre");
    }

    void cutMovesTheStoredSheet()
    {
        add("Feuille", "Lettre");
        choose("Lettre");
        writeText("Bonjour", "Modifier");
        writeText("", "Fermer");
        program->host.answers = { Answer::Yes }; // the emptied text is given up
        QVERIFY(program->click("MenueditionCouper"));
        QVERIFY(program->click("MenuEditionColler"));
        QCOMPARE(memo().root()->child(0)->item().texte.text(), "Bonjour");
    }

    void aTypedTextIsDroppedOnlyWithTheUsersWord_data()
    {
        QTest::addColumn<QString>("command");
        for (const char *command : { "Supprimer", "ChangeMemo", "MenueditionCouper", "MenuEditionColler" })
            QTest::newRow(command) << command;
    }
    void aTypedTextIsDroppedOnlyWithTheUsersWord()
    {
        QFETCH(const QString, command);
        add("Feuille", "Lettre");
        choose("Lettre");
        QVERIFY(program->click("MenuEditionCopier"));
        writeText("Bonjour", "Fermer");
        program->host.answers = { Answer::No };
        QVERIFY(program->click(command));
        QCOMPARE(program->host.questions, { pendingEntryQuestion });
        QCOMPARE(rows(), "NOTES.MMO -Lettre");
        QVERIFY(program->click("Modifier"));
        QCOMPARE(memo().root()->child(0)->item().texte.text(), "Bonjour");
    }

    void aCutSheetIsLostOnlyWithTheUsersWord_data()
    {
        QTest::addColumn<QString>("command");
        for (const char *command : { "MenueditionCouper", "MenuEditionCopier", "MenuBaseFermer" })
            QTest::newRow(command) << command;
    }
    void aCutSheetIsLostOnlyWithTheUsersWord()
    {
        QFETCH(const QString, command);
        for (const char *name : { "Trois", "Deux", "Un" })
            add("Feuille", name);
        choose("Un");
        QVERIFY(program->click("MenueditionCouper"));
        choose("Deux");
        program->host.answers = { Answer::No };
        QVERIFY(program->click(command));
        QCOMPARE(program->host.questions.size(), 1);
        QVERIFY(program->host.questions[0].contains("\"Couper\" sur la Feuille : \n\t<Un>"));
        QCOMPARE(rows(), "NOTES.MMO -Deux -Trois");
        QVERIFY(program->click("MenuEditionColler"));
        QCOMPARE(rows(), "NOTES.MMO -Deux -Un -Trois");

        choose("Deux");
        QVERIFY(program->click(command)); // pasted: nothing is left to ask about
        QCOMPARE(program->host.questions.filter("Couper").size(), 1);
    }

    void theFileHoldsACutSheetUntilItIsGivenUp()
    {
        const auto saved = [this] { return program->fileText("NOTES.MMO").count("nom_branche Un"); };
        for (const char *name : { "Deux", "Un" })
            add("Feuille", name);
        choose("Un");
        QVERIFY(program->click("MenueditionCouper"));
        QVERIFY(program->click("MenuBaseSauver"));
        QCOMPARE(saved(), 1);

        program->host.answers = { Answer::Yes, Answer::Cancel };
        QVERIFY(program->click("MenuBaseFermer"));
        add("Feuille", "Trois");
        program->session().saveUnattended(); // a signal ends the program
        QCOMPARE(saved(), 1);

        program->host.answers = { Answer::Yes, Answer::Yes };
        QVERIFY(program->click("MenuBaseFermer"));
        QVERIFY(!program->session().memo());
        QCOMPARE(saved(), 0);
    }

    void theRightButtonOffersTheEditMenu()
    {
        add("Noeud", "Été");
        add("Feuille", "Lettre");
        choose("Lettre");
        program->rightClick(*tree().viewport(), tree().visualRect(tree().currentIndex()).center());
        auto *menu = program->find<QMenu>("MenuEdition");
        QVERIFY(menu->isVisible());
        QStringList offered;
        for (const QAction *action : menu->actions())
            if (action->isEnabled())
                offered << action->text().remove('&');
        QCOMPARE(offered, QStringList({ "Couper", "Copier" }));
        menu->close();

        QVERIFY(program->fill("NomFeuille", "Billet"));
        const QRect node = tree().visualRect(tree().indexAbove(tree().currentIndex()));
        program->host.answers = { Answer::No, Answer::Yes };
        for (const bool leaves : { false, true }) {
            QTest::mouseClick(tree().viewport(), Qt::RightButton, {}, node.center());
            program->rightClick(*tree().viewport(), node.center());
            QCOMPARE(menu->isVisible(), leaves); // else it would cut the sheet, at the place of the node
        }
        menu->close();
    }

    void namesAreTypedOneAfterTheOther()
    {
        QVERIFY(program->click("OptionFeuille"));
        QVERIFY(program->fill("NomFeuille", "Lettre"));
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTest::keyClicks(QApplication::focusWidget(), "Suite");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QCOMPARE(rows(), "NOTES.MMO -Suite -Lettre");
    }

    void movesFollowTheItem()
    {
        add("Feuille", "b");
        add("Noeud", "A");
        choose("b");
        QVERIFY(program->click("UpMemo")); // past an empty node, which the selection tells
        QCOMPARE(rows(), "NOTES.MMO -b -A");
        QCOMPARE(tree().currentIndex().data(), "b");
        QVERIFY(program->fill("NomFeuille", "bb"));
        QVERIFY(program->click("DownMemo"));
        QCOMPARE(rows(), "NOTES.MMO -A -b");
        QCOMPARE(tree().currentIndex().data(), "b"); // what was typed belongs to it
        QCOMPARE(text("NomFeuille"), "bb");
        QVERIFY(program->click("Modifier"));
        QCOMPARE(rows(), "NOTES.MMO -A -bb");
        QCOMPARE(program->host.questions, QStringList());
    }

    void aTypedTextFollowsARenamedSheet()
    {
        add("Noeud", "Été");
        memo().add(memo().root()->child(0), { .nom = "Lettre", .feuille = true });
        memo().add(memo().root(), { .nom = "Lettre", .feuille = true });
        choose("Lettre"); // the one in front of the node
        writeText("Bonjour", "Fermer");
        QVERIFY(program->click("DownMemo"));
        QCOMPARE(rows(), "NOTES.MMO -Été --_Lettre --Lettre");
        QCOMPARE(text("NomFeuille"), "_Lettre");
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("MenuBaseFermer"));
        QCOMPARE(program->fileText("NOTES.MMO").count("nom_branche"), 4);
    }

    void itemsGoInAndOutOfNodes()
    {
        for (const char *name : { "c", "b", "A" })
            add("Noeud", name);
        choose("b");
        QVERIFY(program->click("RightMemo"));
        QCOMPARE(rows(), "NOTES.MMO -A --b -c");
        choose("b");
        QVERIFY(program->click("LeftMemo"));
        QCOMPARE(rows(), "NOTES.MMO -A -b -c");
    }

    void anItemStaysInSightInsideAClosedNode()
    {
        add("Noeud", "Été");
        memo().add(memo().root()->child(0), { .nom = "Juin" });
        add("Noeud", "Mai");
        choose("Mai");
        QVERIFY(program->click("DownMemo"));
        QCOMPARE(rows(), "NOTES.MMO -Été --Mai --Juin");
    }

    void theMarkOfAnEntryMovesNothing()
    {
        const QRect before = tree().geometry();
        for (const char *kind : { "Noeud", "Feuille" }) {
            QVERIFY(program->click(QString("Option") + kind));
            QVERIFY(program->fill(QString("Nom") + kind, "Été"));
            QCoreApplication::processEvents();
            QCOMPARE(tree().geometry(), before);
        }
    }

    void aClickGoesOnToTheName()
    {
        add("Feuille", "Lettre");
        add("Noeud", "Été");
        const auto focus = [] { return QApplication::focusWidget()->objectName(); };
        choose("Lettre");
        QCOMPARE(focus(), "NomFeuille");
        choose("Lettre"); // again: the keys are meant for the tree
        QCOMPARE(focus(), "ArbreMemo");
        QTest::keyClick(&tree(), Qt::Key_Up);
        QCOMPARE(tree().currentIndex().data(), "Été");
        QCOMPARE(focus(), "ArbreMemo");
        choose("NOTES.MMO");
        QCOMPARE(focus(), "ArbreMemo");

        choose("Lettre");
        QTest::keyClicks(QApplication::focusWidget(), " 2");
        program->host.answers = { Answer::No };
        choose("Été");
        QCOMPARE(focus(), "NomFeuille"); // a letter in the tree would choose again
    }

    void aNodeKeepsNoText()
    {
        QVERIFY(program->click("OptionFeuille"));
        writeText("Bonjour", "Fermer");
        QVERIFY(program->fill("NomFeuille", "Lettre"));
        QVERIFY(program->click("Ajouter"));
        choose("Lettre");
        program->host.answers = { Answer::No, Answer::Yes, Answer::Yes };
        QVERIFY(program->click("ChangeMemo"));
        QVERIFY(program->host.questions.last().contains("texte"));
        QVERIFY(memo().root()->child(0)->item().feuille);
        QVERIFY(program->click("ChangeMemo"));
        QVERIFY(!memo().root()->child(0)->item().feuille);
        QVERIFY(program->find("NomNoeud")->isVisible());
        QVERIFY(program->click("ChangeMemo"));
        QCOMPARE(program->host.questions.last(), "Confirmez-vous la transformation du Noeud en Feuille.");
    }

    void searching()
    {
        add("Noeud", "Été");
        memo().add(memo().root()->child(0), { "Lettre", true, {}, {}, {}, {}, {}, {}, "Vive la MER" });
        memo().add(memo().root()->child(0), { "Carte", true, { "mer" } });
        program->host.inputs = { "mer", "mer", "montagne" };
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("MenuMemoChercher"));
        auto *found = program->find<QListView>("ListeMemoTrouver");
        QVERIFY(found->isVisible());
        QCOMPARE(found->model()->rowCount(), 2);
        QCOMPARE(rows(), "NOTES.MMO -Été --Carte --Lettre");
        QCOMPARE(tree().currentIndex().data(), "NOTES.MMO");
        QTest::keyClick(found, Qt::Key_Down);
        QCOMPARE(tree().currentIndex().data(), "Carte");
        tree().collapseAll(); // hides what was found
        found->setCurrentIndex(found->model()->index(1, 0));
        QCOMPARE(tree().currentIndex().data(), "Lettre");
        memo().remove(memo().root()->child(0)->child(0));
        found->setCurrentIndex(found->model()->index(0, 0)); // has gone
        QCOMPARE(tree().currentIndex().data(), "Lettre");
        QVERIFY(program->click("FermerTrouver"));
        QVERIFY(program->find("ListMotsCles")->isVisible());

        Options options = program->session().options();
        options.ignoreCase = false;
        program->session().setOptions(options);
        QVERIFY(program->click("MenuMemoChercher"));
        QCOMPARE(program->host.messages, { "Chaine de caractères <mer> non trouvée dans l'arbre." });
        QVERIFY(!found->isVisible());
    }

    void aHitLeadsToItsOwnItem()
    {
        memo().add(memo().root(), { "Carte", true, {}, {}, {}, {}, {}, {}, "La montagne" });
        memo().add(memo().root(), { "Lettre", true, {}, {}, {}, {}, {}, {}, "Voir l’île" });
        program->host.inputs = { "l'île", "désert" };
        QVERIFY(program->click("PushSearch"));
        auto *found = program->find<QListView>("ListeMemoTrouver");
        QApplication::processEvents();
        const QPoint hit = found->visualRect(found->model()->index(0, 0)).center();
        for (int time = 0; time < 2; ++time) {
            QTest::mouseClick(found->viewport(), Qt::LeftButton, {}, hit);
            QCOMPARE(tree().currentIndex().data(), "Lettre");
            choose("Carte");
        }
        QTest::keyClick(found, Qt::Key_Return);
        const auto *text = program->find<QPlainTextEdit>("ConsultFeuilleMemo/TextMemo");
        QCOMPARE(text->toPlainText(), "Voir l’île");
        QCOMPARE(text->textCursor().selectedText(), "l’île");

        QVERIFY(program->click("MenuMemoChercher"));
        QCOMPARE(found->model()->rowCount(), 0);
        QVERIFY(!found->model()->data({}).isValid()); // what Ctrl+C asks for in an empty list
    }
};

QTEST_MAIN(TestMemoForm)
#include "tst_memoform.moc"
