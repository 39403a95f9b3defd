#include "common/gui/devices/sound.h"

#include "common/core/host.h"

#include <QAudioDevice>
#include <QAudioOutput>
#include <QCoreApplication>
#include <QMediaDevices>
#include <QMediaPlayer>
#include <QPointer>
#include <QUrl>

bool bExistSoundCard()
{
    return !QMediaDevices::audioOutputs().isEmpty();
}

void EcouteSon(const QString &path)
{
    if (!bExistSoundCard()) {
        InfoMessage("Votre configuration matérielle ne possède pas de carte son, ou il est impossible d'y "
                    "accéder. Ecoute impossible du fichier :\n"
            + path);
        return;
    }
    static QPointer<QMediaPlayer> playing;
    delete playing;
    auto *player = new QMediaPlayer(QCoreApplication::instance());
    playing = player;
    player->setAudioOutput(new QAudioOutput(player));
    const auto refuse = [player, path] {
        delete player; // with any further signal of the same failure
        ErrorReport("Lecture impossible du fichier : " + path);
    };
    QObject::connect(player, &QMediaPlayer::errorOccurred, player, refuse, Qt::QueuedConnection);
    QObject::connect(
        player, &QMediaPlayer::mediaStatusChanged, player,
        [player, refuse](QMediaPlayer::MediaStatus status) {
            if (status == QMediaPlayer::LoadedMedia && !player->hasAudio())
                refuse();
        },
        Qt::QueuedConnection);
    // From a "file" GStreamer plays nothing when its sound is followed by a mere padding byte: it looks for
    // a chunk there. A "pushfile", which only GStreamer knows, it reads straight on.
    QUrl source = QUrl::fromLocalFile(path);
    source.setScheme("pushfile");
    player->setSource(source);
    player->play();
}
