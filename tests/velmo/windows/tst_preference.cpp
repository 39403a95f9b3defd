#include "common/core/settings.h"
#include "tests/support/testhost.h"
#include "velmo/windows/mainform.h"
#include "velmo/windows/preference.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>
#include <QStatusBar>
#include <QTest>
#include <QTimer>
#include <QToolButton>

using namespace velmo;

class TestPreference : public QObject
{
    Q_OBJECT

    std::unique_ptr<TestHost> host;
    std::unique_ptr<Session> session;
    std::unique_ptr<MainForm> main;
    std::unique_ptr<Preference> window;

    template <class Control> Control *find(const char *name) const
    {
        return window->findChild<Control *>(name);
    }
    void show()
    {
        window = std::make_unique<Preference>(*session, main.get());
        window->show();
    }

private slots:
    void init()
    {
        host = std::make_unique<TestHost>();
        session = std::make_unique<Session>(host->settings());
        main = std::make_unique<MainForm>(*session);
        main->show();
    }
    void cleanup()
    {
        window.reset();
        main.reset();
        session.reset();
        host.reset();
    }

    void aClickActsAtOnce()
    {
        show();
        const int height = main->height();
        auto *line = main->findChild<QStatusBar *>("PanelAide");
        QVERIFY(line->isVisible());
        find<QCheckBox>("CheckAide")->click();
        QVERIFY(!line->isVisible() && !window->findChild<QWidget *>("PanelAide")->isVisible());
        QVERIFY(main->height() < height);
        find<QCheckBox>("CheckAide")->click();
        QVERIFY(line->isVisible());
        QCOMPARE(main->height(), height);

        QVERIFY(!find<QSpinBox>("lesMinutes")->isEnabled());
        find<QCheckBox>("CheckSauvegarde")->click();
        QVERIFY(find<QSpinBox>("lesMinutes")->isEnabled());
        QVERIFY(session->options().autosave);
    }

    // Every option that an export of the notebook reads can be reached.
    void htmlOptions()
    {
        show();
        QStringList shown;
        QTimer::singleShot(0, window.get(), [&] {
            QWidget *options = QApplication::activeModalWidget();
            for (const QCheckBox *box : options->findChildren<QCheckBox *>())
                if (box->isVisible())
                    shown += box->objectName();
            options->close();
        });
        find<QPushButton>("OptHTML")->click();
        shown.sort();
        QCOMPARE(shown,
            QStringList({ "CheckBack", "CheckCR", "CheckEntete", "CheckFin", "CheckFond", "CheckImage",
                "CheckRef", "CheckTitre" }));
    }

    // There is no cancel: whichever way the window closes, the next start finds what was chosen.
    void everyWayOutKeepsAndWrites_data()
    {
        using Close = std::function<void(Preference &)>;
        QTest::addColumn<Close>("close");
        QTest::newRow("Valider") << Close(
            [](Preference &window) { window.findChild<QPushButton *>("FermerPref")->click(); });
        QTest::newRow("Esc") << Close([](Preference &window) { QTest::keyClick(&window, Qt::Key_Escape); });
        QTest::newRow("Enter in a field") << Close([](Preference &window) {
            QTest::keyClick(window.findChild<QLineEdit *>("ViewerDefaut"), Qt::Key_Return);
        });
        QTest::newRow("title bar") << Close([](Preference &window) { window.close(); });
    }
    void everyWayOutKeepsAndWrites()
    {
        QFETCH(std::function<void(Preference &)>, close);
        Options others = session->options();
        others.typeRtf = int(TypeRtf::Word); // an option without a control here
        session->setOptions(others);
        show();
        find<QCheckBox>("CheckOuverture")->click();
        find<QSpinBox>("lesMinutes")->setValue(7);
        find<QToolButton>("OptMemo")->click();
        find<QLineEdit>("ViewerDefaut")->setText(" gimp ");
        close(*window);
        QVERIFY(!window->isVisible());

        Options stored;
        stored.load(IniFile(host->settings().path()));
        QVERIFY(stored.reopenLastFiles);
        QCOMPARE(stored.minutes, 7);
        QCOMPARE(stored.imageViewer, "gimp");
        QCOMPARE(stored.typeRtf, int(TypeRtf::Word));
    }

    void linksBelongToTheOpenMemo()
    {
        show();
        QVERIFY(!find<QLineEdit>("LiaisonBiblio")->isEnabled());
        QVERIFY(find<QToolButton>("FichierBiblio")->isHidden());
        window->close();

        QVERIFY(session->create(Kind::Memo, host->folder.filePath("a.MMO")));
        show();
        window->close();
        QVERIFY(!session->memo()->isModified()); // looking changes nothing

        show();
        find<QLineEdit>("LiaisonGlossaire")->setText("termes.GLO");
        host->files = { {}, "/notes/refs.BIB" };
        find<QToolButton>("FichierGlossaire")->click(); // cancelled
        QCOMPARE(find<QLineEdit>("LiaisonGlossaire")->text(), "termes.GLO");
        QVERIFY(host->messages.isEmpty());
        find<QToolButton>("FichierBiblio")->click();
        QCOMPARE(host->messages.size(), 1);
        find<QCheckBox>("FermetureArbre")->click();
        window->close();
        const MemoLinks expected{ "termes.GLO", "/notes/refs.BIB", true };
        QVERIFY(session->memo()->links() == expected);
        QVERIFY(session->memo()->isModified());
    }
};

QTEST_MAIN(TestPreference)
#include "tst_preference.moc"
