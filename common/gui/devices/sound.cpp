#include "common/gui/devices/sound.h"

#include "common/core/host.h"

#include <QAudioDevice>
#include <QCoreApplication>
#include <QMediaDevices>
#include <QPointer>
#include <QSoundEffect>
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
    static QPointer<QSoundEffect> playing;
    if (playing) {
        playing->stop();
        playing->deleteLater();
    }
    auto *sound = new QSoundEffect(QCoreApplication::instance());
    playing = sound;
    QObject::connect(sound, &QSoundEffect::statusChanged, sound, [sound, path] {
        if (sound->status() == QSoundEffect::Error)
            ErrorReport("Lecture impossible du fichier : " + path);
    });
    sound->setSource(QUrl::fromLocalFile(path));
    sound->play();
}
