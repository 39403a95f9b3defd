#include "tests/support/doubleclick.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/velmoprogram.h"

#include <QImage>
#include <QLineEdit>
#include <QPlainTextEdit>

// Nothing but files passes between the two programs: these are typed into the one and read in the other.
class TestNotebookToComposer : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;

    void writeDocument(
        Program &velmo, velmo::Kind kind, const QString &file, const std::function<void()> &type)
    {
        velmo.session().setActiveKind(kind);
        velmo.host.files << m_folder.filePath(file);
        QVERIFY(velmo.click("MenuBaseNouvelle"));
        QApplication::processEvents();
        type();
        QVERIFY(velmo.click("MenuBaseSauver"));
    }

    void import(Composer &composer, tarnel::Domain domain, const QString &command, const QString &file)
    {
        composer.window().showDomain(domain);
        composer.host.files << m_folder.filePath(file);
        QVERIFY(composer.click(command));
        QCOMPARE(composer.host.errors, QStringList());
    }

private slots:
    void initTestCase()
    {
        QImage picture(6, 4, QImage::Format_RGB32);
        picture.fill(Qt::blue);
        QVERIFY(picture.save(m_folder.filePath("étang.bmp")));

        Program velmo;
        writeDocument(velmo, velmo::Kind::Biblio, "LECTURES.BIB", [&] {
            QVERIFY(velmo.fill("BiblioForm/TextAuteur", "Dupont Émile"));
            QVERIFY(velmo.fill("TextTitre", "Les eaux dormantes"));
            QVERIFY(velmo.fill("MaskedAnnee", "1998"));
            QVERIFY(velmo.click("AjoutBiblio"));
        });
        writeDocument(velmo, velmo::Kind::Glossaire, "MOTS.GLO", [&] {
            QVERIFY(velmo.fill("TextMot", "nénuphar"));
            QVERIFY(velmo.fill("SujetEnCours", "Flore"));
            QVERIFY(velmo.fill("TextDefinition", "Plante d'eau à cœur jaune."));
            QVERIFY(velmo.click("AjoutGlossaire"));
        });
        writeDocument(velmo, velmo::Kind::Memo, "NOTES.MMO", [&] {
            QVERIFY(velmo.click("OptionFeuille"));
            velmo.inDialog([&](QDialog &) {
                QVERIFY(velmo.fill("TextMemo", "Un nénuphar,\n  selon [Dupont 98]."));
                velmo.host.files << m_folder.filePath("étang.bmp");
                QVERIFY(velmo.click("FichierImage"));
                QVERIFY(velmo.click("TextFeuilleMemo/Fermer"));
            });
            QVERIFY(velmo.click("TexteFeuille"));
            QVERIFY(velmo.fill("NomFeuille", "L'étang"));
            QVERIFY(velmo.click("Ajouter"));
        });
        QCOMPARE(velmo.host.errors, QStringList());
    }

    void aKeyATermAndAnImageAreFollowedFromTheImportedText()
    {
        Composer composer;
        const QString base = composer.newBase();
        import(composer, tarnel::Domain::Bibliographie, "MenuDomaineImportBIB", "LECTURES.BIB");
        import(composer, tarnel::Domain::Glossaire, "MenuDomaineImportGLO", "MOTS.GLO");
        import(composer, tarnel::Domain::Zozi, "MenuDomaineImportMMO", "NOTES.MMO");
        QVERIFY(composer.restart(base));

        const std::vector<tarnel::Niveau> tree = composer.document().tree().branch();
        QCOMPARE(tree.size(), 2);
        QCOMPARE(tree[1].titre, "L'étang");
        composer.selectNode(tree[1].id);
        QCOMPARE(composer.unitText(), "[Image Divers/étang]\nUn nénuphar,\n  selon [Dupont 98].");

        const auto found = [&](const QString &piece) {
            doubleClickOn(composer.window().editor(), piece);
            const auto *viewer = composer.find<QPlainTextEdit>("ZoneData");
            return viewer ? viewer->toPlainText() : QString();
        };
        QCOMPARE(found("Dupont"), "[Dupont 98] : \n    Dupont Émile,\n    Les eaux dormantes,\n1998.");
        QCOMPARE(found("nénuphar"), "Flore/nénuphar : \n\nPlante d'eau à cœur jaune.");
        doubleClickOn(composer.window().editor(), "étang");
        QCOMPARE(composer.window().domain(), tarnel::Domain::Image);
        QCOMPARE(composer.find<QLineEdit>("TextFichier_0")->text(), m_folder.filePath("étang.bmp"));
    }
};

QTEST_MAIN(TestNotebookToComposer)
#include "tst_notebooktocomposer.moc"
