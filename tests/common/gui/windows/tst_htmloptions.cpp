#include "common/core/markup/html.h"
#include "common/gui/windows/htmloptions.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QAbstractSlider>
#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

class TestHtmlOptions : public QObject
{
    Q_OBJECT

private slots:
    void closingSaves();
    void optionsHoldForTheRun();
    void boxesGovernTheirFields();
    void choosers();

private:
    // The window opened on the host's settings, left with Esc.
    template <class User> static void edit(HtmlGroups groups, User user)
    {
        bool met = false;
        QTimer::singleShot(0, qApp, [&] {
            QWidget *window = QApplication::activeModalWidget();
            QVERIFY(window);
            met = true;
            user(window);
            QTest::keyClick(window, Qt::Key_Escape);
        });
        editHtmlOptions(nullptr, groups);
        QVERIFY(met);
    }
    static QAbstractButton *button(QWidget *window, const QString &name)
    {
        return window->findChild<QAbstractButton *>(name);
    }
    static QLineEdit *field(QWidget *window, const QString &name)
    {
        return window->findChild<QLineEdit *>(name);
    }
};

void TestHtmlOptions::closingSaves()
{
    TestHost host;
    host.settings().PutIniString("html", "html_ref", "/notes/biblio.htm"); // of a group that stays hidden
    QVERIFY(host.settings().save());
    edit(HtmlGroup::LineBreaks, [](QWidget *window) {
        QVERIFY(button(window, "CheckRef")->isHidden());
        for (const char *name :
            { "CheckEntete", "CheckCR", "OptionTag_0", "CheckTitre", "CheckFond", "CheckBack" })
            button(window, name)->click();
        field(window, "TextTitre")->setText("Été <2024>");
        field(window, "CouleurRGB")->setText("#000000");
        field(window, "ImageBack")->setText("fond.gif");
        button(window, "CheckBack")->click(); // changed their mind
    });

    const IniFile written(host.settings().path());
    const HtmlOptions options = HtmlOptions::load(written);
    QVERIFY(options.entete && options.cr && !options.fin && !options.frame);
    QCOMPARE(options.lineBreakTag(), "<BR>");
    QCOMPARE(options.titre.value(), "Été <2024>");
    QCOMPARE(options.couleur.value(), "#000000");
    QCOMPARE(options.back.value(), "");
    QCOMPARE(options.ref.value(), "/notes/biblio.htm");
}

void TestHtmlOptions::optionsHoldForTheRun()
{
    TestHost host;
    edit({}, [](QWidget *window) {
        button(window, "CheckTitre")->click(); // without a text: a page gets the title of its export
        field(window, "ImageBack")->setText("fond.gif");
    });
    QVERIFY(sHtmlPageStart(currentHtmlOptions(), "Sommaire").contains("<TITLE>Sommaire</TITLE>"));
    edit({}, [](QWidget *window) {
        QVERIFY(button(window, "CheckTitre")->isChecked());
        QVERIFY(!button(window, "CheckBack")->isChecked());
        QCOMPARE(field(window, "ImageBack")->text(), "fond.gif");
    });
}

void TestHtmlOptions::boxesGovernTheirFields()
{
    struct Rule {
        const char *box, *field, *chooser;
        HtmlGroup group;
    };
    const QList<Rule> rules{
        { "CheckTitre", "TextTitre", "", {} },
        { "CheckFond", "CouleurRGB", "", {} },
        { "CheckBack", "ImageBack", "Limage", {} },
        { "CheckImage", "ImageDebut", "LeFichier", HtmlGroup::StartImage },
        { "CheckSuffixe", "TextSuffixe", "", HtmlGroup::ImagePrefix },
        { "CheckRef", "RefHTML", "FichierHTML", HtmlGroup::References },
    };
    for (const Rule &rule : rules) {
        TestHost host;
        edit(rule.group, [&](QWidget *window) {
            for (const bool checked : { false, true, false }) {
                button(window, rule.box)->setChecked(checked);
                QCOMPARE(field(window, rule.field)->isEnabled(), checked);
                QVERIFY(field(window, rule.field)->isVisible());
                if (*rule.chooser)
                    QCOMPARE(button(window, rule.chooser)->isVisible(), checked);
            }
        });
    }
}

void TestHtmlOptions::choosers()
{
    TestHost host;
    host.files = { "/images/fond.gif", "", "/images/debut.gif", "/notes/refs.htm" };
    edit(HtmlGroup::StartImage | HtmlGroup::References, [](QWidget *window) {
        button(window, "CheckBack")->click();
        button(window, "Limage")->click();
        button(window, "Limage")->click(); // cancelled: the field stays
        QCOMPARE(field(window, "ImageBack")->text(), "/images/fond.gif");
        for (const char *name : { "CheckImage", "LeFichier", "CheckRef", "FichierHTML" })
            button(window, name)->click();
        QCOMPARE(field(window, "ImageDebut")->text(), "/images/debut.gif");
        QCOMPARE(field(window, "RefHTML")->text(), "/notes/refs.htm");

        button(window, "CheckFond")->click();
        for (const bool accepted : { true, false }) {
            QTimer::singleShot(0, window, [=] {
                QWidget *picker = QApplication::activeModalWidget();
                picker->findChild<QAbstractSlider *>("HScroll_R")->setValue(0);
                button(picker, accepted ? "Valider" : "Annuler")->click();
            });
            button(window, "LaCouleur")->click();
            QCOMPARE(field(window, "CouleurRGB")->text(), "#00FFFF");
        }
    });
}

QTEST_MAIN(TestHtmlOptions)
#include "tst_htmloptions.moc"
