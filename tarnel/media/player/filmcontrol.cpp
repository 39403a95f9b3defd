#include "tarnel/media/player/filmcontrol.h"

#include "common/core/dates.h"
#include "common/core/heldfile.h"
#include "tarnel/media/player/loadwatch.h"
#include "ui_filmcontrol.h"

#include <QAudioOutput>
#include <QKeyEvent>
#include <QSignalBlocker>
#include <QStyle>
#include <QVideoSink>

namespace tarnel
{

namespace
{

constexpr qint64 second = 1000;

QString frenchError(QMediaPlayer::Error error)
{
    if (error == QMediaPlayer::AccessDeniedError)
        return "Accès refusé";
    return "Le fichier est illisible, ou son format n'est pas reconnu";
}

} // namespace

FilmControl::FilmControl(QWidget *parent)
    : QWidget(parent)
    , m_ui(std::make_unique<Ui::FilmControl>())
{
    m_ui->setupUi(this);
    connect(m_ui->PlayPause, &QToolButton::clicked, this, &FilmControl::togglePlay);
    connect(m_ui->Position, &QSlider::valueChanged, this, &FilmControl::jump);
    m_jumps.setSingleShot(true);
    m_jumps.setInterval(150);
    connect(&m_jumps, &QTimer::timeout, this, &FilmControl::endJump);
    connect(m_ui->Picture->videoSink(), &QVideoSink::videoSizeChanged, this, &FilmControl::naturalSizeChanged,
        Qt::QueuedConnection);
    showState();
}

FilmControl::~FilmControl()
{
    if (m_player)
        m_player->disconnect();
}

// Queued: the backend ignores a seek from inside its own signals. What is queued goes with the player.
void FilmControl::makePlayer()
{
    if (m_player)
        m_player->disconnect();
    m_player.reset();
    m_player = std::make_unique<QMediaPlayer>();
    QMediaPlayer *player = m_player.get();
    player->setParent(this);
    player->setAudioOutput(new QAudioOutput(player));
    player->setVideoOutput(m_ui->Picture);
    const auto later
        = [player](auto signal, auto slot) { connect(player, signal, player, slot, Qt::QueuedConnection); };
    later(
        &QMediaPlayer::mediaStatusChanged, [this](QMediaPlayer::MediaStatus status) { takeStatus(status); });
    later(&QMediaPlayer::seekableChanged, [this] { checkLoaded(); });
    later(&QMediaPlayer::durationChanged, [this] { takeDuration(); });
    later(&QMediaPlayer::errorOccurred, [this](QMediaPlayer::Error error) { takeError(frenchError(error)); });
    connect(player, &QMediaPlayer::playbackStateChanged, this, &FilmControl::showState);
    connect(player, &QMediaPlayer::positionChanged, this, &FilmControl::showState);
    connect(player, &QMediaPlayer::durationChanged, this, &FilmControl::showState);
}

void FilmControl::open(const QString &path)
{
    m_loaded = false;
    m_target.reset();
    m_awaited = 0;
    m_path = path;
    makePlayer();
    if (isHeldFile(path))
        return takeError(heldFileReason);
    m_player->setSource(QUrl::fromLocalFile(path));
    LoadWatch::start(*m_player, [this] { takeError(frenchError(QMediaPlayer::FormatError)); });
    showState();
}

void FilmControl::checkLoaded()
{
    // A film without an index never becomes seekable, and plays all the same.
    const bool ready = m_player->isSeekable() || m_player->mediaStatus() == QMediaPlayer::LoadedMedia;
    if (m_loaded || m_path.isEmpty() || !ready)
        return;
    m_loaded = true;
    m_player->pause(); // shows the first picture
    showState();
    emit loaded();
}

void FilmControl::takeError(const QString &reason)
{
    m_lastError = reason;
    if (m_loaded || m_path.isEmpty())
        return;
    const QString path = std::exchange(m_path, {});
    showState();
    emit failed(path);
}

void FilmControl::takeStatus(QMediaPlayer::MediaStatus status)
{
    if (status == QMediaPlayer::InvalidMedia) {
        takeError(frenchError(m_player->error()));
    } else if (status == QMediaPlayer::EndOfMedia && m_autoRewind) {
        seek(0);
    } else {
        checkLoaded();
    }
}

// Of a sound without a header it comes after the sound was loaded, and anew while it plays.
void FilmControl::takeDuration()
{
    if (m_awaited > 0 && m_player->duration() > 0)
        setPosition(m_awaited);
}

int FilmControl::duration() const
{
    return m_loaded ? int(m_player->duration() / second) : 0;
}

int FilmControl::position() const
{
    return m_loaded ? int(m_target.value_or(m_player->position()) / second) : 0;
}

void FilmControl::setPosition(int seconds)
{
    if (!m_loaded)
        return;
    m_awaited = m_player->duration() > 0 ? 0 : seconds;
    const qint64 time = std::clamp(seconds, 0, duration()) * second;
    if (m_target || time != m_player->position()) // a seek holds the window up for a moment
        seek(time);
}

// A player that has stopped, as it does at the end, would show nothing; so would the end itself. One that
// plays starts anew there, for the sake of its sound.
void FilmControl::seek(qint64 time)
{
    m_target.reset();
    const bool playing = isPlaying();
    if (m_player->playbackState() != QMediaPlayer::PausedState)
        m_player->pause();
    m_player->setPosition(std::clamp<qint64>(time, 0, std::max<qint64>(m_player->duration() - 1, 0)));
    if (playing)
        play();
}

// A seek takes longer than a held key needs for its next step.
void FilmControl::jump(int time)
{
    if (m_jumps.isActive())
        m_target = time;
    else
        seek(time);
    m_jumps.start();
    showState();
}

void FilmControl::endJump()
{
    if (m_target)
        seek(*m_target);
}

bool FilmControl::isPlaying() const
{
    return m_loaded && m_player->playbackState() == QMediaPlayer::PlayingState;
}

// GStreamer takes the time for which a stream has stood still for played, and stays silent for as long. So
// each start gets a stream of its own.
void FilmControl::play()
{
    if (!m_loaded || isPlaying())
        return;
    if (m_target)
        endJump();
    else if (m_player->mediaStatus() == QMediaPlayer::EndOfMedia)
        seek(0);
    if (m_player->hasAudio()) { // a silent film would wait for the sound of a new one
        QAudioOutput *sound = m_player->audioOutput();
        m_player->setAudioOutput(nullptr);
        m_player->setAudioOutput(sound);
    }
    m_player->play();
}

void FilmControl::pause()
{
    if (m_loaded)
        m_player->pause();
}

void FilmControl::togglePlay()
{
    if (isPlaying())
        pause();
    else
        play();
}

QSize FilmControl::naturalSize() const
{
    return m_loaded && m_player->hasVideo() ? m_ui->Picture->videoSink()->videoSize() : QSize();
}

int FilmControl::controlsHeight() const
{
    return m_ui->Controls->sizeHint().height();
}

void FilmControl::showState()
{
    const bool playing = isPlaying();
    m_ui->PlayPause->setIcon(style()->standardIcon(playing ? QStyle::SP_MediaPause : QStyle::SP_MediaPlay));
    m_ui->PlayPause->setToolTip(playing ? "Pause" : "Lecture");
    m_ui->PlayPause->setEnabled(m_loaded);
    m_ui->Time->setText(sCalculTemps(position()) + " / " + sCalculTemps(duration()));
    m_ui->Position->setEnabled(m_loaded);
    if (m_ui->Position->isSliderDown())
        return;
    const QSignalBlocker blocker(m_ui->Position);
    m_ui->Position->setMaximum(m_loaded ? int(m_player->duration()) : 0);
    m_ui->Position->setValue(m_loaded ? m_target.value_or(int(m_player->position())) : 0);
}

void FilmControl::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Space)
        togglePlay();
    else if (event->key() == Qt::Key_Left)
        m_ui->Position->triggerAction(QSlider::SliderSingleStepSub);
    else if (event->key() == Qt::Key_Right)
        m_ui->Position->triggerAction(QSlider::SliderSingleStepAdd);
    else
        QWidget::keyPressEvent(event);
}

} // namespace tarnel
