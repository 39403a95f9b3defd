#include "tarnel/media/player/movieduration.h"

#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/host.h"

#include <QAudioOutput>
#include <QCoreApplication>
#include <QEventLoop>
#include <QMediaPlayer>
#include <QThread>
#include <QTimer>
#include <QVideoSink>

namespace tarnel
{

namespace
{

constexpr int clockStep = 3, longestWait = 66;

QString waitingText(int seconds)
{
    return QString(
        "Attente de chargement de la Séquence vidéo. Patientez s.v.p.... Temps écoulé : %1 secondes")
        .arg(seconds);
}

int readDuration(const QString &path)
{
    // Without both outputs the backend refuses some files, and gives others no duration.
    QAudioOutput sound;
    QVideoSink picture;
    QMediaPlayer player;
    player.setAudioOutput(&sound);
    player.setVideoSink(&picture);

    QEventLoop loop;
    const auto isOver = [&] {
        return player.mediaStatus() == QMediaPlayer::LoadedMedia
            || player.mediaStatus() == QMediaPlayer::InvalidMedia || player.error() != QMediaPlayer::NoError;
    };
    const auto check = [&] {
        if (isOver())
            loop.quit();
    };
    QObject::connect(&player, &QMediaPlayer::mediaStatusChanged, &loop, check);
    QObject::connect(&player, &QMediaPlayer::errorOccurred, &loop, check);

    int waited = 0;
    const BusyScope busy(waitingText(waited));
    QTimer clock;
    QObject::connect(&clock, &QTimer::timeout, &loop, [&] {
        waited += clockStep;
        MainMsg(waitingText(waited));
        if (waited >= longestWait)
            loop.quit();
    });
    clock.start(std::chrono::seconds(clockStep));
    player.setSource(QUrl::fromLocalFile(path));
    if (!isOver())
        loop.exec(QEventLoop::ExcludeUserInputEvents);
    return int(std::max<qint64>(player.duration(), 0) / 1000);
}

} // namespace

int iGetMovieDuration(const QString &path)
{
    if (!FileExists(path) || isHeldFile(path))
        return 0;
    int seconds = 0;
    const bool mainThread = QThread::currentThread() == qApp->thread(); // players live there
    QMetaObject::invokeMethod(
        qApp, [&] { seconds = readDuration(path); },
        mainThread ? Qt::DirectConnection : Qt::BlockingQueuedConnection);
    return seconds;
}

} // namespace tarnel
