#include "tarnel/media/player/movieplayer.h"

#include "common/core/dates.h"
#include "common/core/files.h"
#include "common/core/settings.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windowparts/modeless.h"
#include "common/gui/windowparts/windowplace.h"
#include "tarnel/media/mediatexts.h"
#include "tarnel/media/player/optionsmovieform.h"
#include "ui_movieplayer.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QScreen>
#include <QTimer>
#include <QWindow>

namespace tarnel
{

namespace
{

constexpr int stepSeconds = 5, mostSeconds = 55;
constexpr QSize emptyPicture(320, 180);
const QString emptyTitle = "Lecteur de séquence vidéo";
const QString filmFilters = movFilter + mpegFilter + aviFilter;

QString cannotShow(const QString &path)
{
    return "Impossible d'afficher la Séquence <" + path + "> ";
}

// The path itself, or the file that the user points to in its place. Empty when there is none.
QString locateFilm(const QString &path)
{
    if (FileExists(path))
        return path;
    if (confirmed("La Séquence contenue dan le fichier <" + path
            + "> est introuvable.\nSouaitez-vous désigner sa localisation ?")) {
        const QString chosen
            = sGetDialogOpenFile(path, "Sélectionner un fichier vidéo", filmFilters + allFilesFilter);
        if (!chosen.isEmpty())
            return locateFilm(chosen);
    }
    InfoMessage(cannotShow(path) + "Le fichier est inexistant");
    return {};
}

class Lib_ActiveMovie : public QWidget
{
public:
    Lib_ActiveMovie();
    ~Lib_ActiveMovie() override;

    void openFilm(const QString &path, int seconds, const std::function<void()> &otherwise);

protected:
    bool event(QEvent *event) override;
    void changeEvent(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    FilmControl &film() const { return *m_ui.ControleurFilm; }
    void addButtons();
    void tellWaiting();
    void endWaiting();
    void startFilm();
    void reportFailure(const QString &path);

    void applyOptions(const MovieOptions &options);
    void FitMovieWindow();
    void fitToNewFilm();
    void moveToCorner();
    void chooseFilm();
    void chooseOptions();
    void keepOnTop(bool onTop);
    void showInformation() const;

    inline static MovieSize sizeOfThisRun = MovieSize::Natural;

    Ui::Lib_ActiveMovie m_ui;
    MovieOptions m_options;
    QPoint m_corner; // where the options have put the window
    QAction *m_onTop = nullptr;
    bool m_pausedWhileInactive = false;
    // While a film loads:
    QTimer m_clock;
    int m_waited = 0, m_start = 0;
    std::function<void()> m_otherwise;
};

Lib_ActiveMovie::Lib_ActiveMovie()
    : m_options(loadMovieOptions(Host::current().settings()))
{
    m_ui.setupUi(this);
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowTitle(emptyTitle);
    setHelpTopic(this, "Lecteur");
    addButtons();
    m_options.size = sizeOfThisRun;
    film().setAutoRewind(m_options.rewind);
    film().setFocus();
    FitMovieWindow();

    m_clock.setInterval(std::chrono::seconds(stepSeconds));
    connect(&m_clock, &QTimer::timeout, this, &Lib_ActiveMovie::tellWaiting);
    connect(&film(), &FilmControl::loaded, this, &Lib_ActiveMovie::startFilm);
    connect(&film(), &FilmControl::loaded, this, &Lib_ActiveMovie::fitToNewFilm);
    connect(&film(), &FilmControl::naturalSizeChanged, this, &Lib_ActiveMovie::fitToNewFilm);
    connect(&film(), &FilmControl::failed, this, &Lib_ActiveMovie::reportFailure, Qt::QueuedConnection);
    connect(qApp, &QCoreApplication::aboutToQuit, this, &QObject::deleteLater);
}

Lib_ActiveMovie::~Lib_ActiveMovie()
{
    endWaiting();
}

void Lib_ActiveMovie::addButtons()
{
    const auto add
        = [this](const char *key, const char *caption, const char *tip, const QString &icon, auto run) {
              QAction *action = m_ui.ToolbarMovie->addAction(QIcon(":/icons/" + icon + ".svg"), caption);
              action->setObjectName(key);
              action->setToolTip(tip);
              m_ui.ToolbarMovie->widgetForAction(action)->setFocusPolicy(Qt::NoFocus);
              connect(action, &QAction::triggered, this, run);
              return action;
          };
    add("Ouvrir", "Ouvrir", "Ouvrir un film numérique pour affichage", "open", &Lib_ActiveMovie::chooseFilm);
    m_ui.ToolbarMovie->addSeparator();
    add("Propriétés", "Options", "Options d'affichage du film", "preferences",
        &Lib_ActiveMovie::chooseOptions);
    m_onTop = add(
        "Caméra", "Position", "Fenêtre toujours devant (ou derrière)", "camera", &Lib_ActiveMovie::keepOnTop);
    m_onTop->setCheckable(true);
    add("View Details", "Infos", "Informations sur le film", "information",
        &Lib_ActiveMovie::showInformation);
}

void Lib_ActiveMovie::openFilm(const QString &path, int seconds, const std::function<void()> &otherwise)
{
    m_start = seconds;
    m_otherwise = otherwise;
    m_pausedWhileInactive = false;
    if (film().path() == path && film().isLoaded())
        return startFilm();
    setWindowTitle(fileNamePart(path));
    MainMsg("Lecture du fichier : " + path);
    m_waited = 0;
    m_clock.start();
    film().open(path);
}

// A film that is late is no error: the status line stops counting, and it starts when it comes.
void Lib_ActiveMovie::tellWaiting()
{
    m_waited += stepSeconds;
    if (m_waited > mostSeconds)
        endWaiting();
    else
        MainMsg(
            QString("Attente de chargement de la Séquence (temps écoulé : %1 secondes)...").arg(m_waited));
}

void Lib_ActiveMovie::endWaiting()
{
    if (m_clock.isActive())
        MainMsg({});
    m_clock.stop();
}

void Lib_ActiveMovie::startFilm()
{
    endWaiting();
    film().setPosition(m_start);
    if (m_options.playAtOnce)
        film().play();
}

void Lib_ActiveMovie::reportFailure(const QString &path)
{
    endWaiting();
    setWindowTitle(emptyTitle);
    const QString message = cannotShow(path) + film().lastError();
    const auto otherwise = std::exchange(m_otherwise, {});
    // Another program takes over. Closing deletes the player, which an open dialog of its own still needs.
    if (otherwise && !QApplication::activeModalWidget())
        close();
    InfoMessage(message);
    if (otherwise)
        otherwise();
}

void Lib_ActiveMovie::applyOptions(const MovieOptions &options)
{
    const MovieOptions before = std::exchange(m_options, options);
    film().setAutoRewind(options.rewind);
    if (options.size == before.size && options.place == before.place)
        return;
    FitMovieWindow();
    moveToCorner();
}

void Lib_ActiveMovie::FitMovieWindow()
{
    const QRect desktop = screen()->availableGeometry();
    const QSize frame = frameSize() - size();
    const QSize controls(
        0, minimumSizeHint().height() - film().minimumSizeHint().height() + film().controlsHeight());
    const QSize natural = film().naturalSize().isEmpty() ? emptyPicture : film().naturalSize();
    const QSize picture
        = pictureSize(m_options.size, natural, screen()->size(), desktop.size() - frame - controls);
    const bool isInCorner = pos() == m_corner;
    resize((picture + controls).expandedTo(minimumSizeHint()));
    if (isInCorner)
        moveToCorner();
    else // the user has moved it
        move(moveInside(QRect(pos(), size() + frame), desktop).topLeft());
}

void Lib_ActiveMovie::fitToNewFilm()
{
    if (!isMaximized())
        FitMovieWindow();
}

void Lib_ActiveMovie::moveToCorner()
{
    m_corner = windowCorner(m_options.place, frameSize(), screen()->availableGeometry());
    move(m_corner);
}

void Lib_ActiveMovie::chooseFilm()
{
    const QString path
        = sGetDialogOpenFile({}, "Ouvrir un fichier vidéo", filmFilters + waveFilter + allFilesFilter);
    if (!path.isEmpty())
        bShowMoviePlayer(path);
}

void Lib_ActiveMovie::chooseOptions()
{
    const MovieOptions before = m_options;
    const auto chosen = askMovieOptions(
        before, [this](const MovieOptions &options) { applyOptions(options); }, this);
    if (!chosen)
        return applyOptions(before);
    sizeOfThisRun = chosen->size;
    IniFile &settings = Host::current().settings();
    putMovieOptions(settings, *chosen);
    if (const Outcome saved = settings.save(); !saved)
        MsgErreurFichier(settings.path(), FileTrouble::NotWritten, saved.reason());
}

// QWidget's own way would hide the window and make it anew, with the film's surface in it.
void Lib_ActiveMovie::keepOnTop(bool onTop)
{
    windowHandle()->setFlag(Qt::WindowStaysOnTopHint, onTop);
    overrideWindowFlags(windowHandle()->flags());
}

void Lib_ActiveMovie::showInformation() const
{
    const QString error = "Dernier message d'erreur : " + film().lastError();
    if (film().path().isEmpty())
        return InfoMessage("Aucun film n'est ouvert\n" + error);
    const QString text = "Film : " + film().path() + "\nDurée : " + sCalculTemps(film().duration())
        + " - Temps courant : " + sCalculTemps(film().position()) + " sec";
    InfoMessage(film().lastError().isEmpty() ? text : text + "\n\n" + error);
}

// On top, the player would hide a question that waits for its answer, and take no click meanwhile.
bool Lib_ActiveMovie::event(QEvent *event)
{
    const bool blocked = event->type() == QEvent::WindowBlocked;
    if ((blocked || event->type() == QEvent::WindowUnblocked) && isVisible() && m_onTop->isChecked())
        keepOnTop(!blocked);
    return QWidget::event(event);
}

void Lib_ActiveMovie::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() != QEvent::ActivationChange)
        return;
    if (!isActiveWindow() && m_options.pauseWhenInactive && film().isPlaying()) {
        m_pausedWhileInactive = true;
        film().pause();
    } else if (isActiveWindow() && std::exchange(m_pausedWhileInactive, false)) {
        film().play();
    }
}

void Lib_ActiveMovie::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        close();
    else
        QWidget::keyPressEvent(event);
}

Lib_ActiveMovie &shownPlayer()
{
    static QPointer<Lib_ActiveMovie> player;
    if (!player || player->isHidden()) // a closed one is about to be deleted
        player = new Lib_ActiveMovie;
    player->setWindowState(player->windowState() & ~Qt::WindowMinimized);
    showModeless(player);
    return *player;
}

} // namespace

void bShowMoviePlayer(const QString &path, const std::function<void()> &otherwise)
{
    if (path.isEmpty())
        shownPlayer();
    else if (const QString found = locateFilm(path); !found.isEmpty())
        shownPlayer().openFilm(found, 0, otherwise);
}

void PlayMovieFile(const QString &path, int seconds)
{
    if (const QString found = locateFilm(path); !found.isEmpty())
        shownPlayer().openFilm(found, seconds, {});
}

} // namespace tarnel
