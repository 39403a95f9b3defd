#include "tarnel/media/player/movieduration.h"

#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/host.h"
#include "tarnel/media/player/loadwatch.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QMediaPlayer>
#include <QThread>
#include <QTimer>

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
    const std::unique_ptr<QMediaPlayer> hidden = makeHiddenPlayer();
    QMediaPlayer &player = *hidden;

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
    LoadWatch::start(player, [&loop] { loop.quit(); });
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
