#include "common/gui/application/application.h"
#include "common/gui/windows/voirdata.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QClipboard>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QTest>

class tst_VoirData : public QObject
{
    Q_OBJECT

private slots:
    void clipboard();
    void changedTextStaysOpen();
    void nothingToPrint();
    void linesAreSorted();

private:
    TestHost m_host;
};

void tst_VoirData::clipboard()
{
    Lib_VoirData window;
    auto *text = window.findChild<QPlainTextEdit *>("ZoneData");
    window.setText("prix :\u00A012\u00A0€\nœuvre");
    window.findChild<QAbstractButton *>("VersPressePapier")->click();
    QCOMPARE(QApplication::clipboard()->text(), "prix :\u00A012\u00A0€\nœuvre");
    QApplication::clipboard()->setText("neuf");
    window.findChild<QAbstractButton *>("PressePapier")->click();
    QCOMPARE(text->toPlainText(), "neuf");
    text->undo();
    QVERIFY(text->toPlainText().endsWith("œuvre"));
}

void tst_VoirData::changedTextStaysOpen()
{
    const auto showing = [](const QString &text) -> QPlainTextEdit * {
        for (QWidget *window : QApplication::topLevelWidgets())
            if (auto *editor = window->findChild<QPlainTextEdit *>("ZoneData"))
                if (window->isVisible() && editor->toPlainText() == text)
                    return editor;
        return nullptr;
    };
    showTextWindow("un");
    showTextWindow("deux");
    QVERIFY(!showing("un"));
    QTest::keyClicks(showing("deux"), "a ");
    showTextWindow("trois");
    QVERIFY(showing("a deux"));
    QTest::keyClick(showing("trois"), Qt::Key_Escape);
    QVERIFY(!showing("trois"));
    showTextWindow("quatre");
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // takes the closed window alone
    QVERIFY(showing("quatre"));
}

void tst_VoirData::nothingToPrint()
{
    Lib_VoirData window;
    window.setText("  \n ");
    window.findChild<QAbstractButton *>("Imprimer")->click();
    QCOMPARE(m_host.messages, { "Impression impossible car le champ de consultation est vide" });
}

void tst_VoirData::linesAreSorted()
{
    const ListeInfos window({ "zèbre", "Étude", "eau", "fin" }, nullptr);
    const auto *list = window.findChild<QListWidget *>("ListeDesInfos");
    QStringList lines;
    for (int row = 0; row < list->count(); ++row)
        lines << list->item(row)->text();
    QCOMPARE(lines, QStringList({ "eau", "Étude", "fin", "zèbre" }));
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_VoirData test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_voirdata.moc"
