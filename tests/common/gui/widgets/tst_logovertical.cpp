#include "common/gui/widgets/logovertical.h"

#include <QTest>

class TestLogoVertical : public QObject
{
    Q_OBJECT

private slots:
    void shadesFromItsBottomToItsTop()
    {
        LogoVertical logo;
        QCOMPARE(logo.startColour(), QColor(Qt::black));
        logo.setColours(Qt::red, Qt::blue);
        logo.setCaption("Été");
        QCOMPARE(logo.caption(), "Été");
        QCOMPARE(logo.startColour(), QColor(Qt::red));
        QCOMPARE(logo.endColour(), QColor(Qt::blue));

        logo.resize(40, 300);
        const QImage band = logo.grab().toImage();
        QVERIFY(band.pixelColor(0, 299).red() > 250);
        QVERIFY(band.pixelColor(0, 0).blue() > 250);
    }
};

QTEST_MAIN(TestLogoVertical)
#include "tst_logovertical.moc"
