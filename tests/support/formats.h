#pragma once

#include "common/core/files.h"

#include <QDir>
#include <QRandomGenerator>
#include <QTest>

// Each folder of data/<kind> is a case: lu.* is read, attendu.* is what writing it again must give.
inline void formatCases(const QString &kind)
{
    QTest::addColumn<QByteArray>("read");
    QTest::addColumn<QByteArray>("expected");
    const QDir folder(TEST_DATA "/" + kind);
    const auto content = [&](const QString &name, const QString &pattern) {
        const QDir sub(folder.filePath(name));
        return *readFile(sub.filePath(sub.entryList({ pattern }).value(0)));
    };
    for (const QString &name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        QTest::newRow(qPrintable(name)) << content(name, "lu.*") << content(name, "attendu.*");
}

// Cuts a file everywhere and changes random bytes of it. Whatever `rewrite` (reading and writing again)
// makes of that must be sound: it comes back as it is from then on.
template <class Rewrite> void damageFile(const QByteArray &file, Rewrite rewrite)
{
    QRandomGenerator random(42);
    const auto isSound = [&](const QByteArray &damaged) {
        const QByteArray once = rewrite(damaged);
        return rewrite(once) == once;
    };
    for (qsizetype length = 0; length < file.size(); ++length)
        QVERIFY2(isSound(file.first(length)), file.first(length).constData());
    for (int round = 0; round < 3000; ++round) {
        QByteArray damaged = file;
        for (int i = random.bounded(1, 6); i > 0; --i)
            damaged[random.bounded(int(file.size()))] = char(random.bounded(256));
        QVERIFY2(isSound(damaged), damaged.toPercentEncoding("\n ").constData());
    }
}
