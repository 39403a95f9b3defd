#include "common/core/files.h"
#include "tarnel/media/player/filmcontrol.h"
#include "tarnel/media/player/movieduration.h"
#include "tarnel/media/player/movieplayer.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QScreen>
#include <QSlider>
#include <QTest>
#include <QTimer>
#include <QVideoFrame>
#include <QVideoSink>
#include <QVideoWidget>
#include <QWindow>

using namespace tarnel;

class TestMoviePlayer : public QObject
{
    Q_OBJECT

    static constexpr int patience = 20000; // for the decoder, which a loaded machine may starve
    const QString m_film = TEST_DATA "/media/redblue.avi"; // 320 x 120: red for 2 seconds, then blue for 1.5
    std::unique_ptr<TestHost> m_host;

    static QWidget *window()
    {
        for (QWidget *window : QApplication::topLevelWidgets())
            if (window->objectName() == "Lib_ActiveMovie" && window->isVisible())
                return window;
        return nullptr;
    }
    static FilmControl &film() { return *window()->findChild<FilmControl *>("ControleurFilm"); }
    static QVideoWidget &picture() { return *window()->findChild<QVideoWidget *>(); }
    static void press(const QString &key) { window()->findChild<QAction *>(key)->trigger(); }
    static void togglePlay() { window()->findChild<QAbstractButton *>("PlayPause")->click(); }

    // By the red component of the first pixel's chroma, which needs no conversion.
    static QString colour()
    {
        QVideoFrame frame = picture().videoSink()->videoFrame();
        if (!frame.map(QVideoFrame::ReadOnly) || frame.planeCount() < 3)
            return {};
        return frame.bits(2)[0] > 180 ? "red" : "blue";
    }
    static void setOptions(const QStringList &clicks)
    {
        QTimer::singleShot(0, [clicks] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            for (const QString &name : clicks)
                dialog->findChild<QAbstractButton *>(name)->click();
            if (dialog->isVisible())
                dialog->reject();
        });
        press("Propriétés");
    }
    QString write(const QString &name, const QByteArray &bytes)
    {
        const QString path = m_host->folder.filePath(name);
        return writeFile(path, bytes) ? path : QString();
    }

private slots:
    void init() { m_host = std::make_unique<TestHost>(); }
    void cleanup()
    {
        if (window())
            window()->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        m_host.reset();
    }

    void startsAtTheSecondAskedFor()
    {
        const QString path = write("l'été #1 à 100%.avi", *readFile(m_film));
        PlayMovieFile(path, 2);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
        QCOMPARE(window()->windowTitle(), "l'été #1 à 100%.avi");
        QVERIFY(!film().isPlaying());
        press("View Details");
        QCOMPARE(
            m_host->messages, { "Film : " + path + "\nDurée : 00:00:03 - Temps courant : 00:00:02 sec" });

        PlayMovieFile(path, -5);
        QVERIFY(film().isLoaded());
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        PlayMovieFile(path, 500);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
        QCOMPARE(film().position(), 3);
    }

    // As voice recorders write it: its duration is known only after it was loaded.
    void aSoundWithoutAHeaderStartsThereToo()
    {
        const QByteArray frame = QByteArray::fromHex("fffb9064") + QByteArray(413, '\0');
        PlayMovieFile(write("dictée.mp3", frame.repeated(400)), 5);
        QTRY_COMPARE_WITH_TIMEOUT(film().position(), 5, patience);
        film().setPosition(2);
        togglePlay();
        QTRY_COMPARE_WITH_TIMEOUT(film().position(), 3, patience); // from there on it plays undisturbed
    }

    void playsPausesAndRewinds()
    {
        m_host->settings().PutIniInt("Video", "play_clip", 1);
        m_host->settings().PutIniInt("Video", "rembobine", 1);
        PlayMovieFile(m_film, 3);
        QTRY_VERIFY_WITH_TIMEOUT(film().isPlaying(), patience);
        QTRY_VERIFY_WITH_TIMEOUT(!film().isPlaying() && film().position() == 0, patience);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        togglePlay();
        QVERIFY(film().isPlaying());
        togglePlay();
        QVERIFY(!film().isPlaying());
    }

    void withoutRewindItStaysAtTheEnd()
    {
        m_host->settings().PutIniInt("Video", "play_clip", 1);
        PlayMovieFile(m_film, 3);
        QTRY_VERIFY_WITH_TIMEOUT(film().isPlaying(), patience);
        QTRY_VERIFY_WITH_TIMEOUT(!film().isPlaying(), patience);
        QCOMPARE(film().position(), 3);
        PlayMovieFile(m_film, 2); // a second reference into the film that has ended
        QTest::qWait(100);
        QVERIFY(film().position() >= 2);
    }

    void showsThePictureAskedForAfterTheEnd()
    {
        bShowMoviePlayer(m_film);
        QTRY_VERIFY_WITH_TIMEOUT(film().isLoaded(), patience);
        auto *slider = window()->findChild<QSlider *>("Position");
        const auto playToTheEnd = [&] {
            film().setPosition(3);
            togglePlay();
            QTRY_COMPARE_WITH_TIMEOUT(slider->value(), slider->maximum(), patience);
            QTRY_VERIFY_WITH_TIMEOUT(!film().isPlaying(), patience);
        };
        playToTheEnd();
        PlayMovieFile(m_film, 1);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        playToTheEnd();
        slider->setValue(500);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        slider->setValue(slider->maximum());
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
        QVERIFY(!film().isPlaying());
    }

    void aHeldKeyLeadsToOneJump()
    {
        bShowMoviePlayer(m_film);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        const auto *slider = window()->findChild<QSlider *>("Position");
        QList<qint64> jumps;
        connect(film().findChild<QMediaPlayer *>(), &QMediaPlayer::positionChanged, this,
            [&](qint64 time) { jumps << time; });
        for (int step = 0; step < 3; ++step)
            QTest::keyClick(&film(), Qt::Key_Right);
        QCOMPARE(slider->value(), 3000);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
        QCOMPARE(jumps, QList<qint64>({ 1000, 3000 }));

        film().setPosition(0);
        QTest::keyClick(&film(), Qt::Key_Right);
        QTest::keyClick(&film(), Qt::Key_Right);
        QTest::keyClick(&film(), Qt::Key_Space);
        QVERIFY(film().isPlaying() && film().position() == 2);
    }

    void anotherFilmLeavesTheWindowWhereItIs()
    {
        bShowMoviePlayer(m_film);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        window()->move(50, 60);
        bShowMoviePlayer(TEST_DATA "/media/redblue.mov");
        QTRY_VERIFY_WITH_TIMEOUT(film().isLoaded(), patience);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "red", patience);
        QCOMPARE(window()->pos(), QPoint(50, 60));

        window()->showMaximized();
        bShowMoviePlayer(m_film);
        QTRY_COMPARE_WITH_TIMEOUT(film().naturalSize(), QSize(320, 120), patience);
        QTest::qWait(100);
        QVERIFY(window()->isMaximized());
    }

    void pausesWhileAnotherWindowIsActive()
    {
        m_host->settings().PutIniInt("Video", "stop", 1);
        bShowMoviePlayer(m_film);
        QTRY_VERIFY_WITH_TIMEOUT(film().isLoaded() && window()->isActiveWindow(), patience);
        togglePlay();
        QWidget other;
        other.show();
        other.activateWindow();
        QTRY_VERIFY(other.isActiveWindow());
        QVERIFY(!film().isPlaying());
        window()->activateWindow();
        QTRY_VERIFY_WITH_TIMEOUT(film().isPlaying(), patience);
    }

    void sizesAndPlaces()
    {
        const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
        bShowMoviePlayer(m_film);
        QTRY_COMPARE_WITH_TIMEOUT(picture().size(), QSize(320, 120), patience);
        QCOMPARE(window()->frameGeometry().topRight(), screen.topRight());
        setOptions({ "OptionTaille_1", "OptionPosit_0", "Valider" });
        QTRY_COMPARE(picture().size(), QSize(640, 240));
        QCOMPARE(window()->pos(), screen.topLeft());
        setOptions({ "OptionTaille_3", "OptionPosit_1", "Valider" });
        QTRY_COMPARE(picture().width(), screen.width() / 2);
        QVERIFY((window()->frameGeometry().center() - screen.center()).manhattanLength() <= 2);
        setOptions({ "OptionTaille_2", "Valider" });
        QTRY_COMPARE(picture().height(), screen.width() / 4 * 120 / 320);
        setOptions({ "OptionTaille_0", "Valider" });
        setOptions({ "OptionTaille_1" }); // Esc
        QTRY_COMPARE(picture().size(), QSize(320, 120));

        press("Caméra");
        QVERIFY(window()->windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint));
        press("Caméra");
        QVERIFY(!window()->windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint));
    }

    void onTopItStillLeavesTheFrontToADialog()
    {
        bShowMoviePlayer();
        const auto isOnTop
            = [] { return window()->windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint); };
        press("Caméra");
        QVERIFY(isOnTop());
        QDialog question;
        question.setModal(true);
        question.show();
        QVERIFY(!isOnTop());
        question.close();
        QVERIFY(isOnTop());
    }

    void eachOptionHasItsOwnKey()
    {
        m_host->settings().PutIniInt("Video", "position", 7);
        bShowMoviePlayer();
        setOptions({ "CheckRembobine", "CheckPlay", "Valider" });
        const IniFile written(m_host->settings().path());
        QStringList values;
        for (const char *key : { "position", "stop", "rembobine", "play_clip" })
            values << written.sGetIniString("Video", key);
        QCOMPARE(values, QStringList({ "7", "0", "1", "1" }));
        press("View Details");
        QCOMPARE(m_host->messages, { "Aucun film n'est ouvert\nDernier message d'erreur : " });
        QTest::keyClick(&film(), Qt::Key_Escape);
        QVERIFY(!window());
    }

    void aMissingFilmIsLookedFor()
    {
        m_host->answers = { Answer::No, Answer::Yes };
        bShowMoviePlayer("/parti.avi");
        QCOMPARE(
            m_host->messages, { "Impossible d'afficher la Séquence </parti.avi> Le fichier est inexistant" });
        m_host->files = { m_film };
        PlayMovieFile("/parti.avi", 2);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
    }

    void aFilmThatCannotBeShownGoesElsewhere_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("empty") << QByteArray();
        QTest::newRow("text") << QByteArray("Ceci n'est pas un film.\n").repeated(50);
        QTest::newRow("cut short") << readFile(m_film)->left(100);
    }
    void aFilmThatCannotBeShownGoesElsewhere()
    {
        QFETCH(QByteArray, bytes);
        const QString path = write("faux.avi", bytes);
        int handedOn = 0;
        bShowMoviePlayer(path, [&] { ++handedOn; });
        QTRY_COMPARE_WITH_TIMEOUT(handedOn, 1, patience);
        QCOMPARE(m_host->messages.size(), 1);
        QVERIFY(m_host->messages.first().contains(path));
        QCOMPARE(iGetMovieDuration(path), 0);
    }

    void aFilmFailsWhileTheOptionsAreOpen()
    {
        bShowMoviePlayer(write("faux.avi", {}), [] {
            QTimer::singleShot(100, qApp, [] {
                if (QWidget *options = QApplication::activeModalWidget())
                    options->close();
            });
        });
        press("Propriétés");
        QCOMPARE(m_host->messages.size(), 1);
        QVERIFY(window());
    }

    void closesWhileTheFilmLoads()
    {
        bShowMoviePlayer(m_film);
        window()->close();
        QTest::qWait(200);
        QVERIFY(!window());
        QCOMPARE(m_host->statuses.last(), "");
        QVERIFY(m_host->messages.isEmpty());
    }

    void aDurationLeavesThePlayerAlone()
    {
        PlayMovieFile(m_film, 2);
        QTRY_COMPARE_WITH_TIMEOUT(colour(), "blue", patience);
        QCOMPARE(whileWaiting({}, [] { return iGetMovieDuration(TEST_DATA "/media/redblue.mov"); }), 3);
        QCOMPARE(iGetMovieDuration("/parti.mov"), 0);
        QCOMPARE(film().path(), m_film);
        QCOMPARE(film().position(), 2);
    }
};

QTEST_MAIN(TestMoviePlayer)
#include "tst_movieplayer.moc"
