#pragma once

#include <QMediaPlayer>
#include <QTimer>
#include <functional>
#include <memory>

namespace tarnel
{

// A player that shows and sounds nothing. Without both outputs the backend refuses some files, and gives
// others no duration.
std::unique_ptr<QMediaPlayer> makeHiddenPlayer();

// Calls `broken` when the file that `player` has begun to load turns out to be damaged.
//
// Qt 6.4 loses about every second error that GStreamer reports in the first milliseconds, and the player then
// loads for ever. So while a load lasts, hidden players try the same file; a slow one is left to go on.
class LoadWatch : public QObject
{
public:
    // Goes with the player.
    static void start(QMediaPlayer &player, std::function<void()> broken);

private:
    LoadWatch(QMediaPlayer &player, std::function<void()> broken);
    void tryAgain();

    QMediaPlayer &m_player;
    std::function<void()> m_broken;
    std::unique_ptr<QMediaPlayer> m_probe;
    QTimer m_clock;
    int m_tries = 0;
};

} // namespace tarnel
