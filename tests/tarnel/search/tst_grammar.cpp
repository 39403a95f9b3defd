#include "tarnel/search/textcheckform.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <csignal>

using namespace tarnel;

namespace
{

struct Step {
    QString fault, replacement; // none: ignored
};

// It gives the window time to come up.
GrammarCheck::Checker shell(
    const QString &commands, std::chrono::milliseconds patience = std::chrono::seconds(10))
{
    return { "/bin/sh", { "-c", "sleep 0.2; " + commands }, patience };
}

} // namespace

class TestGrammar : public QObject
{
    Q_OBJECT

    std::unique_ptr<Composer> p;

    void write(const QString &text)
    {
        p->selectNode(p->addNode("a"));
        QTextCursor(&p->document().text()).insertText(text);
    }

    // Goes through the whole check, which shows these faults and no other.
    void check(const QList<Step> &steps)
    {
        p->inDialog([this, steps](QDialog &window) {
            for (const auto &[fault, replacement] : steps) {
                QTRY_VERIFY_WITH_TIMEOUT(p->find("cmdIgnorer")->isEnabled(), 15'000); // loading takes a while
                QCOMPARE(p->window().editor().textCursor().selectedText(), fault);
                QVERIFY(!p->find("Reason")->property("text").toString().isEmpty());
                if (!replacement.isEmpty())
                    QCOMPARE(p->find("Replacement")->property("text").toString(), replacement);
                QVERIFY(p->click(replacement.isEmpty() ? "cmdIgnorer" : "cmdRemplacer"));
            }
            QTRY_VERIFY(!window.isVisible());
        });
        const bool isSelection = p->window().editor().textCursor().hasSelection();
        QVERIFY(p->click("MenuUniteTextuelleGrammaire"));
        // Or the next check would look at the last fault alone.
        QCOMPARE(p->window().editor().textCursor().hasSelection(), isSelection);
        QCOMPARE(p->host.messages, QStringList{ "La vérification de la grammaire est terminée." });
    }

private slots:
    void init()
    {
        p = std::make_unique<Composer>();
        p->newBase();
    }

    void cleanup() { p.reset(); }

    void correctsAndIgnores()
    {
        write("🙂 Les chien dorment.\nIls ont fait leur devoirs.\nLes amis viens ici, si il pleut.\n"
              "Les amis viens ici.");
        check({ { "chien", "chiens" }, { "leur", "leurs" }, { "viens", "" }, { "si ", "s'" } });
        QCOMPARE(p->unitText(),
            "🙂 Les chiens dorment.\nIls ont fait leurs devoirs.\nLes amis viens ici, s'il pleut.\n"
            "Les amis viens ici.");
        p->document().text().undo();
        p->document().text().undo();
        QCOMPARE(p->unitText().section('\n', 0, 2),
            "🙂 Les chiens dorment.\nIls ont fait leur devoirs.\nLes amis viens ici, si il pleut.");
    }

    void checksTheSelection()
    {
        write("Les chien dorment. Les chien dorment. Les chien dorment.\nLes chien dorment.");
        QTextCursor second(&p->document().text());
        second.setPosition(25);
        second.setPosition(35, QTextCursor::KeepAnchor);
        p->window().editor().setTextCursor(second);
        check({ { "chien", "chiens" } });
        QCOMPARE(
            p->unitText(), "Les chien dorment. Les chiens dorment. Les chien dorment.\nLes chien dorment.");
    }

    void checksALongLineInParts()
    {
        const QString good = QString("Il fait beau. ").repeated(1500);
        const QString sentence = QString(", il fait beau").repeated(300);
        write(good + "Les chien dorment" + sentence + ", les amis viens.");
        check({ { "chien", "chiens" }, { "viens", "viennent" } });
        QCOMPARE(p->unitText(), good + "Les chiens dorment" + sentence + ", les amis viennent.");
    }

    void keysDuringTheSearch()
    {
        const QString good = QString("Il fait beau. ").repeated(1500), fault = "Les chien dorment. ";
        write(fault + good + fault + good + fault);
        p->inDialog([this](QDialog &window) {
            QWidget *field = p->find("Replacement"), *answer = p->find("cmdIgnorer");
            QTRY_VERIFY_WITH_TIMEOUT(answer->isEnabled(), 15'000);
            QTest::keyClick(field, Qt::Key_Return);
            QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
            QApplication::sendEvent(field, &held);
            QTRY_VERIFY_WITH_TIMEOUT(answer->isEnabled(), 15'000);
            QCOMPARE(field->property("text").toString(), "chiens");
            QTest::keyClick(field, Qt::Key_Return);
            QTest::keyClick(field, Qt::Key_X); // begins a word
            QTRY_VERIFY_WITH_TIMEOUT(answer->isEnabled(), 15'000);
            QCOMPARE(field->property("text").toString(), "");
            QVERIFY(p->click("cmdIgnorer"));
            QTRY_VERIFY(!window.isVisible());
        });
        QVERIFY(p->click("MenuUniteTextuelleGrammaire"));
        QCOMPARE(p->unitText().count("chiens"), 2);
    }

    void checksAWordOfALongSentence()
    {
        const QString before = QString("il fait beau, ").repeated(300) + "les ";
        write(before + "chien dorment");
        QTextCursor word(&p->document().text());
        word.setPosition(before.size());
        word.movePosition(QTextCursor::EndOfWord, QTextCursor::KeepAnchor);
        p->window().editor().setTextCursor(word);
        check({ { "chien", "chiens" } });
    }

    void passesAFaultThatIsReplacedByItself()
    {
        write("Il a été faire des courses. Les chien dorment.");
        check({ { "a été", "a été" }, { "chien", "chiens" } }); // no suggestion for the first
    }

    void combiningAccentsBelongToTheirWord()
    {
        write("Le point de de\u0301part.\nLes e\u0301le\u0300ve dorment.\n1\ufe0f\u20e3 Les chien dorment.");
        check({ { "e\u0301le\u0300ve", "élèves" }, { "chien", "chiens" } });
        QCOMPARE(p->unitText(),
            "Le point de de\u0301part.\nLes élèves dorment.\n1\ufe0f\u20e3 Les chiens dorment.");
    }

    void leavesReferencesAlone()
    {
        write("Les chien [Image Cartes/Les ville du nord], puis [des ville].");
        check({ { "chien", "chiens" }, { "ville", "villes" } });
        QCOMPARE(p->unitText(), "Les chiens [Image Cartes/Les ville du nord], puis [des villes].");
    }

    void takesNoSignForAFault()
    {
        // A picture between two words that would be one too many, a word in two halves, lines of a list.
        write("Le bruit de 🌊 de l'eau.\nLes mai\u00adsons, les che\u00advaux.\nLes\u2028chien\u2028grande");
        check({});
    }

    void aCheckerThatFailsLeavesTheText_data()
    {
        using namespace std::chrono_literals;
        const QString stopped = "Le vérificateur s'est arrêté.", silent = "Le vérificateur ne répond plus.",
                      nonsense = "Le vérificateur a donné une réponse incompréhensible.";
        QTest::addColumn<GrammarCheck::Checker>("checker");
        QTest::addColumn<QString>("reason"); // none: nothing is installed
        const auto answering
            = [](const QString &text) { return shell("read line; echo '" + text + "'; cat"); };
        QTest::newRow("ends") << shell("exit 1") << stopped;
        QTest::newRow("is killed") << shell("read line; kill -9 $$") << stopped;
        QTest::newRow("is silent") << shell("exec sleep 60", 300ms) << silent;
        QTest::newRow("no JSON") << answering("Traceback") << nonsense;
        QTest::newRow("no list") << answering(R"([[0, 3, "r", "Faux.", "les"]])") << nonsense;
        QTest::newRow("outside") << answering(R"([[0, 99, "r", "Faux.", []]])") << nonsense;
        QTest::newRow("unasked") << answering("[]\n[]") << nonsense;
        QTest::newRow("no Python") << GrammarCheck::Checker{ "/nowhere/python3", {}, 10s } << QString();
        GrammarCheck::Checker withoutModule = GrammarCheck::installedChecker();
        withoutModule.arguments.prepend("-S");
        QTest::newRow("no module") << withoutModule << QString();
    }

    void aCheckerThatFailsLeavesTheText()
    {
        QFETCH(GrammarCheck::Checker, checker);
        QFETCH(QString, reason);
        write("Les chien dorment.");
        if (checker.program != "/nowhere/python3")
            p->inDialog([](QDialog &window) { QTRY_VERIFY(!window.isVisible()); });
        checkGrammar(p->window().editor(), checker);
        QCOMPARE(p->unitText(), "Les chien dorment.");
        if (reason.isEmpty())
            QCOMPARE(p->host.messages,
                QStringList{ "Fonctionnalité non disponible\n\nInstallez le paquet python3-grammalecte." });
        else
            QCOMPARE(std::exchange(p->host.errors, {}),
                QStringList{ "La vérification de la grammaire s'est interrompue.\n\n" + reason });
    }

    void cancellingEndsTheChecker()
    {
        write("Les chien dorment.");
        const QString file = p->path("pid");
        p->inDialog([&](QDialog &) {
            QTRY_VERIFY(p->fileText("pid").endsWith('\n'));
            QVERIFY(p->click("cmdAnnuler"));
        });
        checkGrammar(p->window().editor(), shell("echo $$ > '" + file + "'; exec sleep 60"));
        QVERIFY(kill(p->fileText("pid").toInt(), 0) != 0);
        QCOMPARE(p->host.messages + p->host.errors, QStringList());
    }
};

QTEST_MAIN(TestGrammar)
#include "tst_grammar.moc"
