#include "common/core/files.h"
#include "common/core/versionresource.h"
#include "common/core/zfileinfo.h"

#include <QBuffer>
#include <QDateTime>
#include <QTemporaryDir>
#include <QTest>
#include <QtEndian>

namespace
{

void put(QByteArray &bytes, qsizetype offset, quint32 number)
{
    qToLittleEndian(number, bytes.data() + offset);
}

QByteArray padded(const QByteArray &bytes)
{
    return bytes + QByteArray(-bytes.size() & 3, 0);
}

QByteArray wide(const QString &text)
{
    return { reinterpret_cast<const char *>(text.utf16()), 2 * (text.size() + 1) };
}

QByteArray block(const QString &key, quint16 valueLength, const QByteArray &content)
{
    QByteArray bytes = padded(QByteArray(6, 0) + wide(key)) + content;
    put(bytes, 0, bytes.size() | valueLength << 16);
    return padded(bytes);
}

// The least that makes a program with a version resource, behind a resource of another type.
QByteArray program(bool is64Bit)
{
    QByteArray texts;
    const std::pair<QString, QString> values[]
        = { { "CompanyName", "Société Œ" }, { "Comments", "ProductName" }, { "FileDescription", "" },
              { "FileVersion", "1.2" }, { "InternalName", "a" }, { "LegalCopyright", "© 1999" },
              { "OriginalFilename", "a.exe" }, { "ProductName", "Produit" }, { "ProductVersion", "1.2.3" } };
    for (const auto &[key, value] : values)
        texts += block(key, value.size() + 1, wide(value));
    const QByteArray version = block("VS_VERSION_INFO", 52,
        QByteArray(52, 1) + block("VarFileInfo", 0, {})
            + block("StringFileInfo", 0, block("040C04B0", 0, texts)));

    constexpr int header = 64, resources = 512, address = 0x3000;
    const int optionalSize = is64Bit ? 240 : 224, section = header + 24 + optionalSize;
    QByteArray file = QByteArray("MZ").leftJustified(resources + 96, 0);
    put(file, 60, header);
    file.replace(header, 2, "PE");
    put(file, header + 6, 1);
    put(file, header + 20, optionalSize);
    put(file, header + 24, is64Bit ? 0x20b : 0x10b);
    put(file, section - 14 * 8, address);
    put(file, section + 12, address);
    put(file, section + 16, 96 + version.size());
    put(file, section + 20, resources);
    const std::pair<int, quint32> directories[] = { { 14, 2 }, { 16, 3 }, { 20, 0x80000000 }, { 24, 16 },
        { 28, 0x80000020 }, { 46, 1 }, { 48, 1 }, { 52, 0x80000038 }, { 70, 1 }, { 72, 0x40c }, { 76, 80 },
        { 80, address + 96 }, { 84, version.size() } };
    for (const auto &[offset, number] : directories)
        put(file, resources + offset, number);
    return file + version;
}

} // namespace

class TestFileInfo : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;
    const QString m_path = m_folder.filePath("fichier");

private slots:
    void sizes_data()
    {
        QTest::addColumn<qint64>("size");
        QTest::addColumn<QStringList>("texts");
        QTest::newRow("bytes") << 99LL << QStringList{ "  99", "", "" };
        QTest::newRow("one thousand") << 1000LL << QStringList{ " 1 000", " 1", "0" };
        QTest::newRow("millions") << 1'934'567LL << QStringList{ "1 934 567", "1 934", "1" };
        QTest::newRow("beyond 32 bits")
            << 5'000'000'123LL << QStringList{ "5000 000 123", "5000 000", "5000" };
    }

    void sizes()
    {
        QFETCH(qint64, size);
        QFile file(m_path);
        QVERIFY(file.open(QIODevice::WriteOnly) && file.resize(size));
        QVERIFY(file.setFileTime(QDateTime({ 1999, 3, 5 }, { 14, 2, 9 }), QFile::FileModificationTime));

        zFileInfo facts(m_path);
        QTEST((QStringList{ facts.FileSize, facts.FileSizeKo, facts.FileSizeMo }), "texts");
        QCOMPARE(facts.FileDate + ' ' + facts.FileTime, "05/03/1999 14:02:09");
        facts.PutFileName(m_folder.filePath("absent"));
        QVERIFY(facts == zFileInfo());
    }

    void versionOfAProgram()
    {
        for (const bool is64Bit : { false, true }) {
            QVERIFY(writeFile(m_path, program(is64Bit)));
            const zFileInfo facts(m_path);
            QCOMPARE(
                (QStringList{ facts.CompanyName, facts.FileDescription, facts.FileVersion, facts.InternalName,
                    facts.LegalCopyright, facts.OriginalFilename, facts.ProductName, facts.ProductVersion }),
                (QStringList{ "Société Œ", "", "1.2", "a", "© 1999", "a.exe", "Produit", "1.2.3" }));
        }
        QVERIFY(writeFile(m_path, "Un texte qui cite un programme : " + program(false)));
        QCOMPARE(zFileInfo(m_path).ProductName, "");
    }

    void damagedProgramsAreSurvived()
    {
        const QByteArray sound = program(false);
        const auto textsOf = [](QByteArray bytes) {
            QBuffer file(&bytes);
            file.open(QIODevice::ReadOnly);
            return versionTexts(file);
        };
        for (qsizetype length = 0; length < sound.size(); ++length)
            QVERIFY(QString("Produit").startsWith(textsOf(sound.left(length)).value("ProductName")));
        for (qsizetype offset = 0; offset + 4 <= sound.size(); ++offset)
            for (const quint32 forgery : { 0u, 1u, 0x7fffffffu, 0x80000000u, 0xffffffffu }) {
                QByteArray forged = sound;
                put(forged, offset, forgery);
                QVERIFY(textsOf(forged).size() <= 9);
            }
    }
};

QTEST_GUILESS_MAIN(TestFileInfo)
#include "tst_zfileinfo.moc"
