#pragma once

#include <QMediaPlayer>
#include <QTimer>
#include <QWidget>
#include <memory>
#include <optional>

namespace tarnel
{

namespace Ui
{
class FilmControl;
}

// The picture of a film, with its play button, position slider and time. Nothing here waits: opening a file
// ends with `loaded` or `failed`.
class FilmControl : public QWidget
{
    Q_OBJECT

public:
    explicit FilmControl(QWidget *parent = nullptr);
    ~FilmControl() override;

    void open(const QString &path);
    const QString &path() const { return m_path; } // empty without a film
    bool isLoaded() const { return m_loaded; }
    const QString &lastError() const { return m_lastError; }

    // Whole seconds.
    int duration() const;
    int position() const;
    void setPosition(int seconds); // takes effect once the duration is known

    bool isPlaying() const;
    void play();
    void pause();
    void setAutoRewind(bool rewind) { m_autoRewind = rewind; }

    QSize naturalSize() const; // empty for a sound
    int controlsHeight() const;

signals:
    void loaded();
    void failed(const QString &path); // to load
    void naturalSizeChanged();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void makePlayer();
    void checkLoaded();
    void takeError(const QString &reason);
    void takeStatus(QMediaPlayer::MediaStatus status);
    void takeDuration();
    void seek(qint64 time); // in milliseconds; shows the last picture from the end on
    void jump(int time); // the user's own: of many in a row only the first and the last are made
    void endJump();
    void togglePlay();
    void showState();

    std::unique_ptr<Ui::FilmControl> m_ui;
    std::unique_ptr<QMediaPlayer> m_player; // one for each film, so that no late signal speaks of the last
    QTimer m_jumps; // runs for a moment after each
    std::optional<int> m_target; // of the jump that waits for its end
    int m_awaited = 0; // in seconds: the position that waits for the duration
    QString m_path, m_lastError;
    bool m_loaded = false;
    bool m_autoRewind = false;
};

} // namespace tarnel
