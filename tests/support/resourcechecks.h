#pragma once

#include "common/core/files.h"

#include <QDir>
#include <QDirIterator>
#include <QIcon>
#include <QImage>
#include <QRegularExpression>
#include <QTest>
#include <QUrl>

// The same checks for both programs: of their icons, and of their help pages as the help window finds them,
// one a topic and named after it.
class ResourceChecks
{
    const QString m_program;
    const QDir m_sources;
    const QDir m_pages{ m_sources.filePath("help/" + m_program) };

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

public:
    ResourceChecks(const QString &program, const QString &sources)
        : m_program(program)
        , m_sources(QDir::cleanPath(sources))
    {
    }

    void everyTopicOfTheCodeHasItsPage()
    {
        int topics = 0;
        for (const QString &folder : { QString("common"), m_program })
            for (QDirIterator files(
                     m_sources.filePath(folder), { "*.cpp" }, QDir::Files, QDirIterator::Subdirectories);
                 files.hasNext();) {
                const QString file = files.next();
                for (const QString &topic : findAll(
                         read(file), "(?:AfficheAide\\(|setHelpTopic\\([^,]+, |helpTopic = )\"([^\"]+)\"")) {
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

    // Linked in without a call, and drawn: a broken file or a missing SVG plug-in gives an empty picture.
    void everyIconShows()
    {
        const QStringList names = QDir(":/icons").entryList();
        QVERIFY(names.contains(m_program + ".svg"));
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
