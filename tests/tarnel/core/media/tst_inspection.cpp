#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "tarnel/core/media/inspection.h"
#include "tarnel/core/media/mediafields.h"
#include "tarnel/core/media/mediaheaders.h"

#include <QBuffer>
#include <QDir>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTest>
#include <QtEndian>

using namespace tarnel;

// The samples were made by ImageMagick and ffmpeg; the expected facts are those of identify and ffprobe.
class TestInspection : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;

    static QString sample(const QString &name) { return TEST_DATA "/media/" + name; }
    static QByteArray bytesOf(const QString &name) { return *readFile(sample(name)); }
    static QByteArray patched(const QString &name, int offset, quint32 number)
    {
        QByteArray bytes = bytesOf(name);
        qToLittleEndian(number, bytes.data() + offset);
        return bytes;
    }
    QString write(const QString &name, const QByteArray &bytes)
    {
        const QString path = m_folder.filePath(name);
        return writeFile(path, bytes) ? path : QString();
    }

private slots:
    void images_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QStringList>("facts");
        const QString rgb = "Windows Bitmap - BMP RGB Encoded", millions = "16 Millions (24 bits)";
        const auto row = [](const QString &path, const QStringList &facts) {
            QTest::newRow(qPrintable(fileNamePart(path))) << path << facts;
        };
        row(sample("windows1.bmp"), { rgb, "21|0", "13|2", "2 (1 bit)" });
        row(sample("windows4.bmp"), { rgb, "21|0", "13|2", "16 (4 bits)" });
        row(sample("windows24.bmp"), { rgb, "21|0", "13|2", millions });
        row(sample("v5-16.bmp"), { rgb, "21|0", "13|2", "64K (16 bits)" });
        row(sample("v5-32.bmp"), { rgb, "21|0", "13|2", "before" });
        row(sample("rle8.bmp"), { "Windows Bitmap - BMP RLE Encoded", "21|0", "40|2", "256 (8 bits)" });
        row(sample("os2.bmp"), { "OS/2 Bitmap - BMP", "21|0", "13|2", millions });
        row(write("topdown.dat", patched("windows24.bmp", 22, quint32(-13))),
            { rgb, "21|0", "13|2", millions });
        row(sample("old.gif"), { "Compuserve GIF 87a Entrelacé", "1|0", "2|2", "before" });
        row(sample("new.gif"), { "Compuserve GIF 89a Entrelacé", "1|0", "2|2", "before" });
        row(sample("photo.2000.png"), { "Portable Network Grphics - PNG", "1|0", "2|2", "before" });
        row(sample("photo.jpg"), { "Image JPEG/JFIF Compliant - JPG/JIF", "1|0", "2|2", "before" });
        for (const char *name : { "icon.ico", "empty.gif", "empty.bmp", "nothing" })
            row(write(name, {}), { "before", "1|0", "2|2", "before" });
    }
    void images()
    {
        QFETCH(QString, path);
        QFETCH(QStringList, facts);
        const MediaElement before{
            .format = "before", .largeur = "1|0", .hauteur = "2|2", .mode = "Bitmap", .couleurs = "before"
        };
        const Inspection found = inspectFile(Domain::Image, path, before);
        const MediaElement &image = found.element;
        QCOMPARE(QStringList({ image.format, image.largeur, image.hauteur, image.couleurs }), facts);
        QCOMPARE(image.mode, "");
        QCOMPARE(found.trouble, "");
        QVERIFY(!found.description);
    }

    void sounds_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QStringList>("facts");
        const QString pcm = "Microsoft Corporation - PCM", instant = "Durée : 00:00:00";
        const auto row = [](const QString &path, const QStringList &facts) {
            QTest::newRow(qPrintable(fileNamePart(path))) << path << facts;
        };
        row(sample("pcm8.wav"), { pcm, " Mono", " 11 Khz", " 8 Bits", "Durée : 00:00:01" });
        row(sample("pcm16.wav"), { pcm, " Stéréo", " 44 Khz", " 16 Bits", instant });
        row(sample("adpcm.wav"),
            { "Intel Corporation - DVI ADPCM", " Mono", " 22 Khz", "bits", "Durée : 00:00:02" });
        row(sample("alaw.wav"), { "Microsoft Corporation - A LAW", " Mono", "rate", " 8 Bits", instant });
        row(sample("float.wav"), { "Unknown wave-audio", " Mono", "rate", " 32 Bits", instant });
        row(write("cut.wav", bytesOf("pcm8.wav").left(9000)),
            { pcm, " Mono", " 11 Khz", " 8 Bits", instant });
        row(write("own.wav", patched("pcm16.wav", 20, 0x0002FFFF)),
            { "", " Stéréo", " 44 Khz", " 16 Bits",
                instant + "\nFormat son : Unregistered wave development" });
        row(write("odd.wav", bytesOf("pcm8.wav").insert(12, QByteArray("JUNK\1\0\0\0x\0", 10))),
            { pcm, " Mono", " 11 Khz", " 8 Bits", "Durée : 00:00:01" });
        row(write("air.mid", "MThd"), { "Séquence MIDI - MID", "channel", "rate", "bits", "none" });
        row(write("lower.wav", bytesOf("pcm8.wav").replace("RIFF", "riff")),
            { "before", "channel", "rate", "bits", "none" });
    }
    void sounds()
    {
        QFETCH(QString, path);
        QFETCH(QStringList, facts);
        const MediaElement before{ .format = "before", .canal = "channel", .taux = "rate", .taille = "bits" };
        const Inspection found = inspectFile(Domain::Son, path, before);
        const MediaElement &sound = found.element;
        QCOMPARE(QStringList({ sound.format, sound.canal, sound.taux, sound.taille,
                     found.description.value_or("none") }),
            facts);
        QCOMPARE(found.trouble, "");
    }

    void films_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QStringList>("facts");
        const QString raw = "Type : AVI\nHauteur x Largeur : 2 x 4 - Longeur : 14 frames\nCompressé : Non - "
                            "Copyright Info : ";
        QTest::newRow("compressed")
            << sample("ntsc.avi")
            << QStringList{ "AVI", "00:00:02", "30",
                   "Type : AVI (FMP4)\nHauteur x Largeur : 24 x 32 - Longeur : 75 frames\n"
                   "Compressé : Oui - Copyright Info : Non" };
        QTest::newRow("12.5 rounds to even")
            << sample("raw.avi") << QStringList{ "AVI", "00:00:01", "12", raw + "Non" };
        QTest::newRow("copyright") << write("c.avi", patched("raw.avi", 44, 0x20000))
                                   << QStringList{ "AVI", "00:00:01", "12", raw + "Oui" };
        QTest::newRow("no scale") << write("s.avi", patched("raw.avi", 128, 0))
                                  << QStringList{ "AVI", "00:00:00", "0", raw + "Non" };
        QTest::newRow("asks the player")
            << write("f.mpg", "x") << QStringList{ "MPEG - MPG", "01:01:01", "7", "none" };
    }
    void films()
    {
        QFETCH(QString, path);
        QFETCH(QStringList, facts);
        const Inspection found
            = inspectFile(Domain::Film, path, { .image = "7" }, [](const QString &) { return 3661; });
        const MediaElement &film = found.element;
        QCOMPARE(QStringList({ film.numerique, film.duree, film.image, found.description.value_or("none") }),
            facts);
    }

    void anElementOfAFile()
    {
        const QString path = write("été #1 100%.2000.txt", QByteArray(1234567, 'x'));
        QFile file(path);
        QVERIFY(file.open(QIODevice::Append));
        QVERIFY(file.setFileTime({ { 2000, 3, 5 }, { 14, 7, 9 } }, QFile::FileModificationTime));
        const MediaElement element = elementOfFile(Domain::Fichier, path);
        QCOMPARE(QStringList({ element.libelle, element.path, element.fichier.date, element.fichier.heure,
                     element.fichier.tailleKo }),
            QStringList({ "été #1 100%.2000", path, "05/03/2000", "14:07:09", "1 234" }));
        QCOMPARE(elementOfFile(Domain::Image, sample("windows24.bmp")).fichier.tailleKo, "0.832");
    }

    void aDamagedFileIsNamedAndStillDescribed_data()
    {
        QTest::addColumn<Domain>("domain");
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("reason");
        QTest::newRow("bitmap") << Domain::Image << bytesOf("windows24.bmp").left(30) << "format bitmap";
        QTest::newRow("format cut") << Domain::Son << bytesOf("pcm8.wav").left(41) << "format est illisible";
        QTest::newRow("empty format") << Domain::Son << patched("pcm8.wav", 16, 0) << "format est illisible";
        QTest::newRow("only zeros") << Domain::Son << bytesOf("pcm8.wav").left(12) + QByteArray(100000, 0)
                                    << "format est introuvable";
        QTest::newRow("film") << Domain::Film << bytesOf("raw.avi").left(50) << "AVI sont illisibles";
    }
    void aDamagedFileIsNamedAndStillDescribed()
    {
        QFETCH(Domain, domain);
        QFETCH(QByteArray, bytes);
        QFETCH(QString, reason);
        const QString path = write("abîmé.bin", bytes);
        const Inspection found = inspectFile(domain, path, {});
        QVERIFY2(found.trouble.contains(reason) && found.trouble.endsWith(path), qPrintable(found.trouble));
        QCOMPARE(found.title, "abîmé");
        QVERIFY(!found.element.fichier.date.isEmpty() && !found.element.fichier.tailleKo.isEmpty());
    }

    void theTitleIsTheNameUpToItsLastPoint()
    {
        const std::pair<QString, QString> titles[] = { { "/sons/Entretien M. Bazin.wav",
                                                           "Entretien M. Bazin" },
            { "C:\\Photos\\vague.bmp", "vague" }, { "/v1.2/port", "port" }, { "/sons/.caché", ".caché" } };
        for (const auto &[path, title] : titles)
            QCOMPARE(proposedTitle(path), title);
    }

    void aBitmapWithoutItsHeaderSelectsNoFormat()
    {
        const QString path = write("cut.bmp", bytesOf("windows24.bmp").left(20));
        QCOMPARE(inspectFile(Domain::Image, path, { .format = "before" }).element.format, "before");
    }

    void theOpenBaseIsNeverOpened()
    {
        const QString path = write("base.wav", bytesOf("pcm8.wav"));
        holdFile(path);
        const Inspection found = inspectFile(Domain::Son, path, {});
        releaseFile(path);
        QVERIFY(found.trouble.startsWith(heldFileReason));
        QCOMPARE(found.element.fichier.tailleKo, "13");
    }

    void randomDamageGivesNoNonsense()
    {
        QRandomGenerator random(13);
        for (const char *name : { "rle8.bmp", "os2.bmp", "adpcm.wav", "ntsc.avi" }) {
            const QByteArray whole = bytesOf(name);
            for (int round = 0; round < 500; ++round) {
                QByteArray bytes = whole;
                for (int i = 0; i < 6; ++i)
                    bytes[random.bounded(200)] = char(round % 2 ? 0xFF : random.bounded(256));
                bytes.truncate(round % 5 ? bytes.size() : random.bounded(200));
                QBuffer file(&bytes);
                file.open(QIODevice::ReadOnly);
                const auto bitmap = bGetBitmapInfoHeader(file);
                const auto wave = bGetWaveFormat(file);
                const auto avi = bGetAviFileInfo(file);
                QVERIFY(!bitmap || bitmap->height >= 0);
                QVERIFY(!wave || wave->seconds >= 0);
                QVERIFY(!avi || (avi->seconds >= 0 && avi->frameRate >= 0));
            }
        }
    }

    void aChoiceReplacesOnlyWhatTheLastOneWrote()
    {
        FileFacts facts;
        const auto choose = [&](const QString &description, const QString &proposal) {
            const MediaElement own = facts.withdrawFrom({ .info = description });
            facts = { own, Inspection{ .element = own, .description = proposal }.filled(), proposal };
            return facts.with.info;
        };
        QCOMPARE(choose("", "un"), "un");
        QCOMPARE(choose("un", "deux"), "deux");
        QCOMPARE(choose("deux, annoté", "trois"), "deux, annoté\ntrois");
        QCOMPARE(choose("deux, annoté\ntrois", "quatre"), "deux, annoté\nquatre");
        QCOMPARE(choose("deux, annoté\nquatre\nun quai", "cinq"), "deux, annoté\nun quai\ncinq");
        QCOMPARE(choose("le mien", "\n"), "le mien");
    }
};

QTEST_GUILESS_MAIN(TestInspection)
#include "tst_inspection.moc"
