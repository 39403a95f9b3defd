#include "tarnel/media/player/loadwatch.h"

#include <QAudioOutput>
#include <QVideoSink>

namespace tarnel
{

namespace
{

constexpr int usualLoadMs = 1500, tryMs = 300, mostTries = 24;

} // namespace

std::unique_ptr<QMediaPlayer> makeHiddenPlayer()
{
    auto player = std::make_unique<QMediaPlayer>();
    player->setAudioOutput(new QAudioOutput(player.get()));
    player->setVideoSink(new QVideoSink(player.get()));
    return player;
}

void LoadWatch::start(QMediaPlayer &player, std::function<void()> broken)
{
    new LoadWatch(player, std::move(broken));
}

LoadWatch::LoadWatch(QMediaPlayer &player, std::function<void()> broken)
    : QObject(&player)
    , m_player(player)
    , m_broken(std::move(broken))
{
    connect(&m_clock, &QTimer::timeout, this, &LoadWatch::tryAgain);
    m_clock.start(usualLoadMs);
}

void LoadWatch::tryAgain()
{
    const bool loading = m_player.mediaStatus() == QMediaPlayer::LoadingMedia;
    const bool failed = m_probe && m_probe->error() != QMediaPlayer::NoError;
    m_probe.reset();
    m_clock.stop();
    if (loading && failed) {
        m_broken();
    } else if (loading && ++m_tries <= mostTries) {
        m_probe = makeHiddenPlayer();
        m_probe->setSource(m_player.source());
        m_clock.start(tryMs);
    }
}

} // namespace tarnel
