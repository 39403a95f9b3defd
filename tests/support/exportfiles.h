#pragma once

#include "common/core/files.h"
#include "common/core/markup/rtfwriter.h"
#include "common/documents/exchange/exchangefile.h"

#include <QDir>
#include <QTest>

// An export gives the files that stand in a folder, no more and no less, byte for byte.
inline void compareExport(const ExportFiles &files, const QString &folder)
{
    QCOMPARE(qsizetype(files.size()), QDir(folder).entryList(QDir::Files).size());
    const bool isText = files.front().path.endsWith(exportExtension(FormatExport::Texte));
    const FormatExport format = isText ? FormatExport::Texte : FormatExport::Rtf; // HTML alike
    for (const ExportFile &file : files) {
        auto bytes = readFile(folder + '/' + fileNamePart(file.path));
        QVERIFY2(bytes, qPrintable(file.path));
        // Every word processor's document begins alike; the folders leave that start out.
        bytes->replace("<document start>", encodeExport({ {}, sRtfDocumentStart(true) }, format));
        const QList<QByteArray> lines = encodeExport(file, format).split('\n');
        const QList<QByteArray> wanted = bytes->split('\n');
        for (qsizetype i = 0; i < std::min(lines.size(), wanted.size()); ++i)
            QCOMPARE(lines[i], wanted[i]);
        QCOMPARE(lines.size(), wanted.size());
    }
}
