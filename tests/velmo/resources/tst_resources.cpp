#include <QDir>
#include <QIcon>
#include <QImage>
#include <QTest>

class TestResources : public QObject
{
    Q_OBJECT

private slots:
    // Linked in without a call, and drawn: a broken file or a missing SVG plug-in gives an empty picture.
    void everyIconShows()
    {
        const QStringList names = QDir(":/icons").entryList();
        QVERIFY(names.contains("velmo.svg"));
        for (const QString &name : names) {
            const QImage image = QIcon(":/icons/" + name).pixmap(16).toImage();
            int painted = 0;
            for (int y = 0; y < image.height(); ++y)
                for (int x = 0; x < image.width(); ++x)
                    painted += image.pixelColor(x, y).alpha() > 128;
            QVERIFY2(painted > 20, qPrintable(name));
        }
    }
};

QTEST_MAIN(TestResources)
#include "tst_resources.moc"
