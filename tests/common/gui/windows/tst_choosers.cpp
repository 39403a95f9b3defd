#include "common/gui/windows/dirdlg.h"
#include "common/gui/windows/fontdialog.h"
#include "common/gui/windows/selectdataform.h"
#include "common/gui/windows/styleform.h"
#include "tests/support/testhost.h"
#include "tests/support/testprinter.h"

#include <QAbstractButton>
#include <QApplication>
#include <QColorDialog>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QTableView>
#include <QTest>
#include <QTimer>
#include <QTreeView>

namespace
{

// What the user does in the dialog that is about to come up. One that stays open is cancelled.
template <class Dialog = QDialog> void inNextDialog(std::type_identity_t<std::function<void(Dialog &)>> act)
{
    QTimer::singleShot(0, qApp, [act] {
        auto *dialog = qobject_cast<Dialog *>(QApplication::activeModalWidget());
        QVERIFY(dialog);
        act(*dialog);
        if (dialog->isVisible())
            dialog->reject();
    });
}

QAbstractButton *button(QDialog &dialog, const QString &name)
{
    return dialog.findChild<QAbstractButton *>(name);
}

void chooseColour(QDialog &dialog, const QColor &colour)
{
    inNextDialog<QColorDialog>([colour](QColorDialog &colours) {
        colours.setCurrentColor(colour);
        colours.accept();
    });
    button(dialog, "cmdCouleur")->click();
}

} // namespace

class TestChoosers : public QObject
{
    Q_OBJECT

    TestHost m_host;
    const TextStyle m_style{ .police = "Une police absente",
        .taille = 10.5,
        .gras = true,
        .barre = true,
        .couleur = QColor(200, 10, 30),
        .alignement = Alignement::Droite };

private slots:
    void styleOpensWithAllItsValues()
    {
        inNextDialog([&](QDialog &form) {
            QVERIFY(button(form, "CheckGras")->isChecked() && button(form, "CheckBarre")->isChecked());
            QVERIFY(!button(form, "CheckItalique")->isChecked() && button(form, "OptionDroite")->isChecked());
            const auto *sample = form.findChild<QLabel *>("PanelStyle");
            QCOMPARE(sample->palette().color(QPalette::WindowText), m_style.couleur);
            QCOMPARE(sample->font().pointSizeF(), 10.5);
            button(form, "cmdOK")->click();
        });
        QCOMPARE(bEditStyle(m_style), m_style);

        inNextDialog([](QDialog &form) { button(form, "CheckItalique")->click(); });
        QCOMPARE(bEditStyle(m_style), std::nullopt);
    }

    void styleTakesBlackAndKeepsItsColourOnCancel()
    {
        inNextDialog([](QDialog &form) {
            button(form, "CheckSouligne")->click();
            button(form, "OptionJustifie")->click();
            chooseColour(form, Qt::black);
            inNextDialog<QColorDialog>([](QColorDialog &colours) { colours.setCurrentColor(Qt::blue); });
            button(form, "cmdCouleur")->click();
            button(form, "cmdOK")->click();
        });
        TextStyle expected = m_style;
        expected.souligne = true;
        expected.alignement = Alignement::Justifie;
        expected.couleur = Qt::black;
        QCOMPARE(bEditStyle(m_style), expected);
    }

    void fontDialogChangesOnlyWhatTheUserDid()
    {
        inNextDialog([](QDialog &form) {
            inNextDialog([](QDialog &fonts) {
                button(fonts, "CheckSouligne")->click();
                chooseColour(fonts, Qt::darkGreen);
                button(fonts, "cmdOK")->click();
            });
            button(form, "cmdPolice")->click();
            QVERIFY(button(form, "CheckSouligne")->isChecked());
            button(form, "cmdOK")->click();
        });
        TextStyle expected = m_style;
        expected.souligne = true;
        expected.couleur = Qt::darkGreen;
        QCOMPARE(bEditStyle(m_style), expected);
    }

    void fontNameAndSizeAreTypedOrChosen()
    {
        inNextDialog([](QDialog &fonts) {
            auto *name = fonts.findChild<QLineEdit *>("FontName"),
                 *size = fonts.findChild<QLineEdit *>("FontSize");
            QTest::keyClicks(name, "dejavu sa");
            QVERIFY(!button(fonts, "cmdOK")->isEnabled());
            QTest::keyClick(name, Qt::Key_Down);
            for (const char *impossible : { "", "0", "9999", "douze" }) {
                size->setText(impossible);
                QVERIFY(!button(fonts, "cmdOK")->isEnabled());
            }
            size->selectAll();
            QTest::keyClicks(size, "12");
            QTest::keyClick(size, Qt::Key_Down);
            QTest::keyClicks(size, ",5");
            button(fonts, "cmdOK")->click();
        });
        TextStyle expected = m_style;
        expected.police = "DejaVu Sans";
        expected.taille = 14.5;
        QCOMPARE(bGetDialogFont(m_style), expected);
    }

    void storedColoursHaveRedInTheLowByte()
    {
        QCOMPARE(colourNumber(QColor(1, 2, 3)), "197121");
        QCOMPARE(colourOfNumber("197121"), QColor(1, 2, 3));
        QCOMPARE(colourOfNumber("0"), QColor(Qt::black));
        QVERIFY(!colourOfNumber("").isValid() && !colourOfNumber("-2147483630").isValid());
    }

    void typedFolder_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("answer");
        QTest::newRow("absent, in its own case") << "  /Mes Bases/été "
                                                 << "/Mes Bases/été";
        QTest::newRow("a bare name") << "Notes" << m_host.folder.filePath("Notes");
        QTest::newRow("blank") << " "
                               << "";
    }

    void typedFolder()
    {
        inNextDialog([](QDialog &dialog) {
            QFETCH(QString, typed);
            auto *field = dialog.findChild<QLineEdit *>("TextRepertoire");
            field->setText(typed);
            QTest::keyClick(field, Qt::Key_Return);
        });
        QTEST(runFolderChooser({}, m_host.folder.path(), nullptr), "answer");
    }

    void folderFromTheList()
    {
        const QString folder = m_host.folder.filePath("Photos");
        QVERIFY(QDir().mkdir(folder));
        inNextDialog([&](QDialog &dialog) {
            auto *list = dialog.findChild<QTreeView *>("ListeRepertoire");
            list->setCurrentIndex(static_cast<QFileSystemModel *>(list->model())->index(folder));
            button(dialog, "Ok")->click();
        });
        QCOMPARE(runFolderChooser({}, m_host.folder.path(), nullptr), folder + '/');

        // It opens where it was left.
        inNextDialog([&](QDialog &dialog) {
            QCOMPARE(dialog.findChild<QLineEdit *>("TextRepertoire")->text(), folder);
        });
        QCOMPARE(runFolderChooser({}, {}, nullptr), "");
    }

    void selectionGivesTheNumberOfTheRecord()
    {
        RecordSelection records{ "Fenêtre", "Liste", { { "Titre" }, { { "a|b" }, { "a|b" }, { "c" } } },
            { 7, 70000, 9 }, SelectionMode::Delete, "/base.bdd" };
        const auto answer = [&](const QStringList &buttons) {
            inNextDialog([buttons](QDialog &dialog) {
                QCOMPARE(button(dialog, "cmdOpen")->text(), "Supprimer");
                for (const QString &name : buttons)
                    button(dialog, name)->click();
            });
            return ShowQuerySelection(records);
        };
        QCOMPARE(answer({ "PreviousRow", "cmdOpen" }), 7);
        QCOMPARE(answer({ "LastRow", "NextRow", "PreviousRow", "cmdOpen" }), 70000);
        QCOMPARE(answer({ "NextRow", "cmdAnnuler" }), std::nullopt);

        TestPrinter printer;
        inNextDialog([&](QDialog &dialog) {
            printNextPreview(printer);
            button(dialog, "cmdImprimer")->click();
        });
        ShowQuerySelection(records);
        QCOMPARE(printer.lines(0).mid(0, 5), QStringList({ "Liste", "Titre", "a|b", "a|b", "c" }));

        records.table.rows.clear();
        QCOMPARE(answer({ "LastRow", "cmdOpen" }), std::nullopt);
    }

    void longTextsShareTheWidthOfTheSelection()
    {
        const QString lengthy = QString("mot ").repeated(100);
        inNextDialog([](QDialog &dialog) {
            const auto *grid = dialog.findChild<QTableView *>("DBGridData");
            for (const int width : { 550, 780 }) {
                dialog.resize(width, dialog.height());
                QTRY_COMPARE(grid->horizontalHeader()->length(), grid->viewport()->width());
                QVERIFY(grid->columnWidth(1) > width / 4);
            }
        });
        ShowQuerySelection({ "Fenêtre", "Liste",
            { { "Numéro", "Titre", "Auteur", "Modification" }, { { "1", lengthy, lengthy, "01/02" } } },
            { 1 }, SelectionMode::Delete, {} });
    }
};

QTEST_MAIN(TestChoosers)
#include "tst_choosers.moc"
