#include "support_program.h"

#include "velmo/windows/textfeuillememo.h"

#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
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
        options.confirmerFermeture = false;
        options.rouvrirDernieresBases = true;
        program->session().setOptions(options);
        program->host.files << program->path("NOTES.MMO");
        QVERIFY(program->click("MenuBaseNouvelle"));
        QApplication::processEvents();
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
};

QTEST_MAIN(TestMemoForm)
#include "tst_memoform.moc"
