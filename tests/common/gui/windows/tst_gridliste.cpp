#include "common/core/files.h"
#include "common/core/table.h"
#include "common/gui/windows/gridliste.h"
#include "tests/support/testhost.h"
#include "tests/support/testprinter.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QTableView>
#include <QTest>
#include <QTimer>

class TestGridListe : public QObject
{
    Q_OBJECT

private slots:
    void init() { m_host.errors.clear(); }
    void exports();
    void selects();
    void buttons();

private:
    TestHost m_host;
    const Table m_table{ { "Clé", "Titre" }, { { "a", "dit \"non\"" }, { "b", "œuvre" } } };
};

void TestGridListe::exports()
{
    const QString path = m_host.folder.filePath("Liste.csv");
    m_host.choices = { std::nullopt, 0, 0, 0 };
    m_host.files = { "", path, m_host.folder.filePath("absent/Liste.csv") };
    GridExportDialog(m_table); // no format
    QVERIFY(m_host.fileQuestions.isEmpty());
    GridExportDialog(m_table); // no file
    QVERIFY(!FileExists(path) && m_host.errors.isEmpty());

    GridExportDialog(m_table);
    QCOMPARE(m_host.fileQuestions.last().proposed, "Fichier.csv");
    QCOMPARE(
        *readFile(path), "\xEF\xBB\xBF\"Clé\",\"Titre\"\r\n\"a\",\"dit \"\"non\"\"\"\r\n\"b\",\"œuvre\"\r\n");

    GridExportDialog(m_table); // a folder that is not there
    QCOMPARE(m_host.errors.size(), 1);
}

void TestGridListe::selects()
{
    const auto answer = [this](int row, const QString &name) {
        QTimer::singleShot(0, this, [=] {
            QWidget *window = QApplication::activeModalWidget();
            auto *list = window->findChild<QTableView *>("GridListe");
            auto *select = window->findChild<QAbstractButton *>("cmdSelection");
            QVERIFY(!select->isEnabled()); // a list that has just come up has no selection
            if (row >= 0)
                list->selectRow(row);
            QCOMPARE(select->isEnabled(), row >= 0);
            window->findChild<QAbstractButton *>(name)->click();
        });
        return chooseInTable(m_table, "Liste");
    };
    QCOMPARE(answer(1, "cmdSelection"), 1);
    QCOMPARE(answer(1, "cmdFermer"), std::nullopt);
    QCOMPARE(answer(-1, "cmdFermer"), std::nullopt);
}

void TestGridListe::buttons()
{
    m_host.choices = { 0 };
    m_host.files = { m_host.folder.filePath("Bouton.csv") };
    TestPrinter printer;
    QTimer::singleShot(0, this, [&] {
        QWidget *window = QApplication::activeModalWidget();
        window->findChild<QAbstractButton *>("cmdExporter")->click();
        printNextPreview(printer);
        window->findChild<QAbstractButton *>("cmdImprimer")->click();
        window->close();
    });
    chooseInTable(m_table, "Liste");
    QVERIFY(readFile(m_host.folder.filePath("Bouton.csv"))->contains("\"b\",\"œuvre\""));
    QCOMPARE(printer.lines(0).mid(0, 4), QStringList({ "Liste", "CléTitre", "adit \"non\"", "bœuvre" }));
}

QTEST_MAIN(TestGridListe)
#include "tst_gridliste.moc"
