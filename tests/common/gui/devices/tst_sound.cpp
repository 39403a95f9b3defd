#include "common/gui/devices/sound.h"
#include "tests/support/testhost.h"

#include <QTest>

class TestSound : public QObject
{
    Q_OBJECT

private slots:
    void withoutADeviceTheUserIsTold()
    {
        if (bExistSoundCard())
            QSKIP("this machine can play sounds");
        TestHost host;
        EcouteSon("/notes/chant.wav");
        QCOMPARE(host.messages.size(), 1);
        QVERIFY(host.messages.first().endsWith("Ecoute impossible du fichier :\n/notes/chant.wav"));
    }
};

QTEST_MAIN(TestSound)
#include "tst_sound.moc"
