#include "tarnel/shared/themedtab.h"
#include "tests/support/doubleclick.h"
#include "tests/support/showntext.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QComboBox>
#include <QPlainTextEdit>
#include <QWindow>

using namespace tarnel;

class TestCompareForm : public QObject
{
    Q_OBJECT

    std::unique_ptr<Composer> program;

    // Each node's text is the Document's title and the node's place.
    void addDocument(const QString &title, const QStringList &nodes, bool nested = false)
    {
        std::vector<NewNiveau> outline;
        for (int i = 0; i < nodes.size(); ++i)
            outline.push_back(
                { nodes[i], NodeKind::Noeud, (title + QString::number(i)).toLatin1(), nested ? i : 0 });
        const RecordId id = must(program->base().documents().add({ .titre = title }));
        must(program->base().niveaux().addOutline(id, noNode, outline));
    }

    QComboBox &list(int column) { return *program->find<QComboBox>(QString("ListeDocument_%1").arg(column)); }
    QTextEdit &text(int column)
    {
        return *program->find<QTextEdit>(QString("theRichTextBox_%1").arg(column));
    }
    void choose(int column, const QString &entry) { list(column).setCurrentText(entry); }

    void clickNode(int row)
    {
        auto *tree = program->find<QTreeView>("StructureView");
        QTest::mouseClick(
            tree->viewport(), Qt::LeftButton, {}, tree->visualRect(tree->model()->index(row, 0)).center());
    }

    QStringList columns()
    {
        QStringList shown;
        for (int column = 0; column < 3; ++column)
            shown << list(column).currentText() + '=' + text(column).toPlainText();
        return shown;
    }

    void compare(const std::function<void(QDialog &)> &act)
    {
        program->inDialog(act);
        QVERIFY(program->click("MenuDomaineMemoComparer"));
        QVERIFY(program->allDialogsMet());
    }

private slots:
    void init()
    {
        program = std::make_unique<Composer>();
        program->newBase("Notes", "Un");
        program->addNode("a|b", "Un0");
        program->selectNode(program->addNode("c : d", "Un1"));
        program->host.messages.clear();
    }
    void cleanup()
    {
        QCOMPARE(program->host.errors, QStringList());
        program.reset();
    }

    void needsTwoDocuments()
    {
        QVERIFY(program->click("MenuDomaineMemoComparer"));
        QCOMPARE(program->host.messages,
            { "Le nombre de Document dans la base n'est pas suffisant pour effectuer une comparaison." });
    }

    void threeDocumentsSideBySide()
    {
        addDocument("Deux", { "a|b", "c : d " }, true);
        addDocument("Trois", { " a|b", "c : d" });
        QTest::keyClicks(&program->window().editor(), "Frappe ");
        compare([this](QDialog &window) {
            choose(2, "1 : Un");
            clickNode(1);
            choose(0, "2 : Deux");
            QCOMPARE(columns(), QStringList({ "2 : Deux=Deux1", "=", "1 : Un=Frappe Un1" }));
            choose(1, "3 : Trois");
            clickNode(0);
            QCOMPARE(columns(), QStringList({ "2 : Deux=Deux0", "3 : Trois=Trois0", "1 : Un=Un0" }));
            QTest::keyClicks(&text(0), "x");
            QCOMPARE(text(0).toPlainText(), "Deux0");
            QTest::keyClick(program->find("StructureView"), Qt::Key_F2);
            QCOMPARE(std::exchange(program->host.messages, {}), { "L'édition du libellé est interdit." });
            QTest::keyClick(&text(0), Qt::Key_Escape);
            QVERIFY(!window.isVisible());
        });
        QCOMPARE(program->host.messages, QStringList());
        QVERIFY(program->document().text().isUndoAvailable());
    }

    void refusals_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::addColumn<QString>("message");
        const QString differs
            = " impossible.\n\nLa structure hiérarchique n'est pas identique à celle de référence "
              "à partir du libellé : \n\t";
        QTest::newRow("chosen already") << "1 : Un"
                                        << "Le Document n° 1 est déjà sélectioné.";
        QTest::newRow("letter case") << "3 : Casse"
                                     << "Ajout du Document n° 3" + differs + "c : d";
        QTest::newRow("one more node") << "4 : Long"
                                       << "Ajout du Document n° 4" + differs + "a|b";
    }
    void refusals()
    {
        QFETCH(QString, entry);
        addDocument("Deux", { "a|b", "c : d" });
        addDocument("Casse", { "a|b", "C : d" });
        addDocument("Long", { "a|b", "c : d", "e" });
        compare([&](QDialog &) {
            choose(0, "1 : Un");
            choose(1, "2 : Deux");
            choose(1, entry);
            QCOMPARE(columns(), QStringList({ "1 : Un=Un0", "=", "=" }));
        });
        QTEST(program->host.messages.join('|'), "message");
    }

    void anEmptyDocumentFixesNoTree()
    {
        addDocument("Vide", {});
        compare([this](QDialog &) {
            choose(0, "2 : Vide");
            choose(1, "1 : Un");
            QCOMPARE(columns(), QStringList({ "=", "1 : Un=Un0", "=" }));
        });
    }

    void referencesAreThoseOfTheColumn()
    {
        Base &base = program->base();
        const RecordId other = must(base.documents().add({ .titre = "Deux" }));
        must(base.niveaux().addOutline(
            other, noNode, { { "a|b", NodeKind::Feuille, "mer [Image Vue]" }, { "c : d" } }));
        must(base.termes().add({ .document = other,
            .theme = must(base.themes().add(other, Domain::Glossaire, "Eau")).id,
            .terme = "mer",
            .definition = "Salée." }));
        const RecordId image
            = must(base.media(Domain::Image)
                       .add({ .document = other,
                           .theme = must(base.themes().add(other, Domain::Image, "Divers")).id,
                           .libelle = "Vue",
                           .path = TEST_DATA "/media/windows24.bmp" }));
        Options options = program->session().options();
        options.styleReferences = options.referenceStyle.barre = true;
        program->session().setOptions(options);

        compare([&](QDialog &window) {
            choose(1, "2 : Deux");
            QVERIFY(shownTextOf(*text(1).document()).front().runs.back().look.strike);
            doubleClickOn(text(1), "mer");
            auto *viewer = program->find<QPlainTextEdit>("ZoneData");
            QVERIFY(viewer);
            QCOMPARE(viewer->toPlainText(), "Eau/mer : \n\nSalée.");
            QCOMPARE(viewer->window()->windowHandle()->transientParent(), window.windowHandle());
            viewer->window()->close();
            QVERIFY(!program->workspace().windowOf(other));

            doubleClickOn(text(1), "Vue");
            QCOMPARE(program->document().id(), other);
            QCOMPARE(program->window().currentTab()->selectedElement(), image);
            QCOMPARE(list(1).currentText(), "2 : Deux");
        });
    }
};

QTEST_MAIN(TestCompareForm)
#include "tst_compareform.moc"
