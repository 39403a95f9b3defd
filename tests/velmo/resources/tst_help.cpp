#include "common/core/files.h"

#include <QDir>
#include <QDirIterator>
#include <QRegularExpression>
#include <QTest>
#include <QUrl>

// The help pages, as the help window finds them: one a topic, named after it.
class TestHelp : public QObject
{
    Q_OBJECT

    const QDir m_sources{ QDir::cleanPath(TEST_DATA "/../../..") };
    const QDir m_pages{ m_sources.filePath("help/velmo") };

    static QString read(const QString &path)
    {
        const auto bytes = readFile(path);
        return bytes ? QString::fromUtf8(*bytes) : QString();
    }
    static QStringList findAll(const QString &text, const QString &pattern)
    {
        QStringList found;
        for (const auto &match : QRegularExpression(pattern).globalMatch(text))
            found << match.captured(1);
        return found;
    }

private slots:
    void everyTopicOfTheCodeHasItsPage()
    {
        int topics = 0;
        for (const char *folder : { "common", "velmo" })
            for (QDirIterator files(
                     m_sources.filePath(folder), { "*.cpp" }, QDir::Files, QDirIterator::Subdirectories);
                 files.hasNext();) {
                const QString file = files.next();
                for (const QString &topic : findAll(
                         read(file), "(?:AfficheAide\\(|setHelpTopic\\(\\w+, |helpTopic = )\"([^\"]+)\"")) {
                    ++topics;
                    QVERIFY2(m_pages.exists(topic + ".html"), qPrintable(file + ": " + topic));
                }
            }
        QVERIFY(topics >= 6);
    }

    void everyLinkArrivesAndEveryPageIsReached()
    {
        QStringList reached{ "Sommaire.html" };
        for (qsizetype i = 0; i < reached.size(); ++i) {
            const QString page = read(m_pages.filePath(reached[i]));
            QVERIFY2(page.contains("<title>"), qPrintable(reached[i]));
            for (const QString &link : findAll(page, "(?:href|src)=\"([^\"]+)\"")) {
                const QUrl url(link);
                const QString where = reached[i] + ": " + link;
                const QString path = url.scheme() == "qrc" ? ':' + url.path() : m_pages.filePath(url.path());
                QVERIFY2(QFile::exists(path), qPrintable(where));
                if (url.hasFragment())
                    QVERIFY2(read(path).contains("id=\"" + url.fragment() + '"'), qPrintable(where));
                if (path.endsWith(".html") && !reached.contains(url.path()))
                    reached << url.path();
            }
        }
        QStringList all = m_pages.entryList({ "*.html" });
        all.sort();
        reached.sort();
        QCOMPARE(reached, all);
    }
};

QTEST_MAIN(TestHelp)
#include "tst_help.moc"
