#include "common/core/files.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfreceivers.h"
#include "common/documents/memo/memofile.h"
#include "tarnel/core/exchange/memoimport.h"
#include "tarnel/core/exchange/rtfimport.h"
#include "tarnel/core/references/referencelookup.h"
#include "tests/support/corehost.h"
#include "tests/support/fulldisk.h"
#include "tests/support/testbase.h"

#include <QDir>
#include <QRandomGenerator>
#include <QTest>

using namespace tarnel;

namespace
{

const QString wordProcessorFile = TEST_DATA "/exchange/traitement.rtf";

MemoBranche sheet(int level, const QString &name, const QString &text, const QString &image = {})
{
    MemoBranche branche{ level, { name, true } };
    branche.item.texte = text;
    branche.item.image = image;
    return branche;
}

} // namespace

class TestDocumentImport : public QObject
{
    Q_OBJECT

    CoreHost m_host;
    TestBase m_base;

    QString file(const QString &name, const QByteArray &bytes)
    {
        const QString path = m_base.folder.filePath(name);
        QDir().mkpath(QFileInfo(path).path());
        return writeFile(path, bytes) ? path : QString();
    }
    QString picture(const QString &name) { return file(name, *readFile(TEST_DATA "/exchange/photo.bmp")); }
    RecordId newDocument() { return m_base.addDocument("Essai"); }

    // A line for each node: a dot for each level of depth, the title, "/" for a Noeud, "=" and its text.
    QStringList contents(RecordId document)
    {
        QStringList lines;
        const auto tree = m_base.niveaux().tree(document);
        for (const Niveau &node : *tree) {
            QString line = QString(node.depth, '.') + node.titre + (node.kind == NodeKind::Noeud ? "/" : "");
            if (node.hasText)
                line += '=' + sRtfToText(*m_base.niveaux().unit(document, node.id));
            lines << line;
        }
        return lines;
    }

    QString citedPath(RecordId document, const QString &reference)
    {
        const auto found = *findMedia(m_base, document, *parseMediaReference(reference));
        return found ? m_base.media(Domain::Image).get(found->element)->path : QString();
    }

private slots:
    void aWordProcessorsFile()
    {
        const RecordId id = *ImportRtfDocument(m_base, wordProcessorFile);
        QCOMPARE(contents(id),
            QStringList({ "sans titre=Avant-propos.", "Le port/", ".Les quais=Un phare rouge (Depuis 1848.)",
                ".Les marées=•\tFlux\nHaute\t7 m", "La carte=" }));
        const DocumentRecord document = *m_base.documents().get(id);
        QCOMPARE(QStringList({ document.titre, document.sujet, document.auteur, document.motsCles,
                     document.commentaire }),
            QStringList({ "Été à Brest", "Marées", "Zoé Lœb", "mer", "Premier jet" }));

        const std::vector<Niveau> tree = *m_base.niveaux().tree(id);
        const RtfParagraph quais = richTextOf(*m_base.niveaux().unit(id, tree[2].id))->front();
        QCOMPARE(quais.layout.alignment, Qt::AlignHCenter);
        QVERIFY(quais.runs[1].look.bold && quais.runs[1].look.color == qRgb(255, 0, 0));
        QCOMPARE(quais.runs.back().look.raised, 0); // the note
        QCOMPARE(
            richTextOf(*m_base.niveaux().unit(id, tree[4].id))->front().runs.front().kind, RtfRun::Picture);
    }

    void propertiesKeepTheirPlaces()
    {
        const QByteArray rtf = R"({\rtf1{\info{\title}{\subject}{\author A}{\manager \'c9t\'e9}{\company C})"
                               R"({\category D}{\version3}}x})";
        const DocumentRecord document
            = *m_base.documents().get(*ImportRtfDocument(m_base, file("cours.bis.rtf", rtf)));
        QCOMPARE(QStringList({ document.titre, document.sujet, document.auteur, document.manager,
                     document.organisation, document.categorie, document.version }),
            QStringList({ "cours", "", "A", "Été", "C", "D", "3" }));
    }

    // "#3" begins a heading of level 3, "|" ends a paragraph.
    void headings_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("tree");
        QTest::newRow("none") << "un|deux|" << QStringList{ "sans titre=un\ndeux" };
        QTest::newRow("1 3 2") << "#1a|#3b|#2c|" << QStringList{ "a/", ".b", ".c" };
        QTest::newRow("1 2 5 5") << "#1a|#2b|#5c|#5d|" << QStringList{ "a/", ".b/", "..c", "..d" };
        QTest::newRow("3 1 2") << "#3a|#1b|#2c|" << QStringList{ "a", "b/", ".c" };
        QTest::newRow("text first") << "un|#2a|deux|#1b|" << QStringList{ "sans titre/=un", ".a=deux", "b" };
        QTest::newRow("blank text, empty heading")
            << " |#1a| ||#1|un|" << QStringList{ "a", "sans titre=un" };
        QTest::newRow("huge style number") << "\\s4294967297 un|" << QStringList{ "sans titre=un" };
        QTest::newRow("nothing") << "" << QStringList();
    }
    void headings()
    {
        QFETCH(QString, text);
        for (int level = 1; level <= 9; ++level)
            text.replace('#' + QString::number(level), QString("\\outlinelevel%1 ").arg(level - 1));
        const QByteArray rtf = "{\\rtf1 " + text.replace('|', "\\par\\pard ").toLatin1() + '}';
        QTEST(contents(*ImportRtfDocument(m_base, file("titres.rtf", rtf))), "tree");
    }

    void aMemoComesInTwiceWithEachFileOnce()
    {
        const QString beside = picture("notes/Photo.bmp"), other = picture("autre/Photo.bmp");
        MemoContent memo{ {},
            { { 1, { "RACINE" } }, { 2, { "Œuvres π" } },
                sheet(3, "Un", "\n  branche morte \n\nl_image x\t{\\}", "C:\\IMAGES\\PHOTO.BMP"),
                sheet(3, "", "gardé", other), sheet(2, "Même", "", beside),
                sheet(2, "Perdue", "", "/nulle/part/Photo.bmp"), sheet(2, "Vide", " \n ", "-1"),
                sheet(2, "Abîmée", "", file("notes/vue [1].bmp", "BM")) } };
        memo.branches[2].item.son = "/nulle/part/pluie.wav";
        memo.branches[2].item.auteur = "Dupont";
        const QString path = file("notes/Voyage.MMO", writeMemo(memo));
        const QStringList once = { "Voyage.MMO/", ".Œuvres π/",
            "..Un=[Image Divers/Photo]\n[Son Divers/pluie]\n\n  branche morte \n\nl_image x\t{\\}",
            "..sans titre=[Image Divers/Photo_2]\ngardé", ".Même=[Image Divers/Photo]",
            ".Perdue=[Image Divers/Photo]", ".Vide", ".Abîmée=[Image Divers/vue (1)]" };

        const RecordId id = newDocument();
        const auto imported = ImporteAncienMemo(m_base, { id, path });
        QVERIFY2(imported, qPrintable(imported.reason()));
        QCOMPARE(imported->missingFiles, QStringList{ "/nulle/part/pluie.wav" });
        QCOMPARE(contents(id), once);
        QCOMPARE(citedPath(id, "Image Divers/Photo"), beside);
        QCOMPARE(citedPath(id, "Image Divers/Photo_2"), other);
        QVERIFY(m_base.themes().list(id, Domain::Son)->empty());

        QVERIFY(ImporteAncienMemo(m_base, { id, path }));
        QCOMPARE(contents(id), once + once);
        QCOMPARE(*m_base.elements(Domain::Image).countInDocument(id), 3);
    }

    void aMissingFileNeverCitesAnother()
    {
        const MemoContent memo{ {},
            { { 1, { "R" } }, sheet(2, "a", "", "/nulle/part/vue.gif"),
                sheet(2, "b", "", picture("ici/vue.bmp")), sheet(2, "c", "", "/nulle/part/vue.png") } };
        const RecordId id = newDocument();
        QVERIFY(ImporteAncienMemo(m_base, { id, file("M.MMO", writeMemo(memo)) }));
        QCOMPARE(contents(id),
            QStringList(
                { "M.MMO/", ".a=[Image Divers/vue]", ".b=[Image Divers/vue_2]", ".c=[Image Divers/vue_3]" }));
    }

    void aVeryDeepMemoKeepsEveryItem()
    {
        QByteArray memo;
        for (int level = 1; level <= 10'000; ++level)
            memo += "branche\nnom_branche n\nniveau_branche " + QByteArray::number(level) + '\n';
        const RecordId id = newDocument();
        QVERIFY(ImporteAncienMemo(m_base, { id, file("PUITS.MMO", memo) }));
        QCOMPARE(m_base.niveaux().tree(id)->size(), 10'000);
    }

    void badFilesChangeNothing()
    {
        const RecordId id = newDocument();
        const int documents = *m_base.documents().count();
        const QString paths[] = { m_base.folder.filePath("absent"), m_base.folder.path(), m_base.path(),
            file("vide", ""), file("lettre", "Chère amie,\n"), picture("image"),
            file("coupe", readFile(wordProcessorFile)->chopped(200)) };
        for (const QString &path : paths) {
            QVERIFY2(ImportRtfDocument(m_base, path).reason().contains('<' + path + '>'), qPrintable(path));
            QVERIFY2(ImporteAncienMemo(m_base, { id, path }).reason().contains('<' + path + '>'),
                qPrintable(path));
        }
        QCOMPARE(*m_base.documents().count(), documents);
        QCOMPARE(contents(id), QStringList());
    }

    void aFullDiskLeavesNothingOfAnImport()
    {
        const RecordId id = newDocument();
        const int documents = *m_base.documents().count();
        const QByteArray text = QByteArray("mot ").repeated(1'000'000);
        const QString rtf = file("long.rtf", "{\\rtf1 " + text + '}');
        const QString memo
            = file("LONG.MMO", writeMemo({ {}, { { 1, { "R" } }, sheet(2, "F", text, picture("p.bmp")) } }));
        {
            const qint64 size = QFileInfo(m_base.file).size();
            const FullDisk disk(size + 100'000);
            QVERIFY(!ImportRtfDocument(m_base, rtf));
            QCOMPARE(QFileInfo(m_base.file).size(), size); // the room is given back at once
            QVERIFY(!ImporteAncienMemo(m_base, { id, memo }));
            QCOMPARE(QFileInfo(m_base.file).size(), size);
        }
        m_base.reopen();
        QCOMPARE(*m_base.documents().count(), documents);
        QCOMPARE(contents(id), QStringList());
        QVERIFY(m_base.themes().list(id, Domain::Image)->empty());
        QCOMPARE(*m_base.elements(Domain::Image).countInDocument(id), 0);
    }

    void damagedFilesGiveAnErrorOrReadableUnits()
    {
        const QByteArray files[] = { *readFile(wordProcessorFile),
            writeMemo(
                { {}, { { 1, { "R" } }, { 2, { "N" } }, sheet(3, "F", "un\ndeux", picture("p.bmp")) } }) };
        QRandomGenerator random(7);
        for (int round = 0; round < 100; ++round) {
            QByteArray bytes = files[round % 2];
            for (int i = 0; i < 5; ++i)
                bytes[random.bounded(int(bytes.size()))] = char(random.bounded(256));
            const QString path = file("hasard", bytes);
            const RecordId id = newDocument();
            const auto fromRtf = ImportRtfDocument(m_base, path);
            std::ignore = ImporteAncienMemo(m_base, { id, path });
            const RecordId document = fromRtf ? *fromRtf : id;
            const auto tree = m_base.niveaux().tree(document);
            for (const Niveau &node : *tree)
                QVERIFY(!node.hasText || richTextOf(*m_base.niveaux().unit(document, node.id)));
        }
    }
};

QTEST_MAIN(TestDocumentImport)
#include "tst_documentimport.moc"
