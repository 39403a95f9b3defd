#include "common/documents/records/storedtext.h"

#include <QtTest>
#include <csignal>
#include <sys/resource.h>

// Texts that a careless store would cut, trim or alter.
static QStringList difficultTexts()
{
    return { "court", "  blancs  ", "-50", "-1", "\n", QString(QChar(0xD800)) + 'x',
        QString(QChar(0)) + "nul", QChar(0xFEFF) + QString("marque"), "😀 œ →", QString(30001, 'a'),
        QString(3000000, QChar(0x20AC)) };
}

class TestStoredText : public QObject
{
    Q_OBJECT

private:
    TextStore &store = TextStore::instance();
    std::vector<StoredText> m_texts;

    void fill(TextStore::Mode mode)
    {
        store.setMode(mode);
        m_texts.clear();
        for (const QString &text : difficultTexts()) {
            m_texts.push_back(text);
            store.keep(m_texts.back());
        }
    }
    void compare()
    {
        for (size_t i = 0; i < m_texts.size(); ++i)
            QVERIFY2(m_texts[i].text() == difficultTexts()[qsizetype(i)], qPrintable(QString::number(i)));
    }

private slots:
    void initTestCase() { QCOMPARE(store.mode(), TextStore::Mode::Memory); }

    void keepsEveryTextWhileTheModeChanges()
    {
        for (const auto first : { TextStore::Mode::File, TextStore::Mode::Memory }) {
            fill(first);
            compare();
            const std::vector<StoredText> copies = m_texts;
            for (const auto mode :
                { TextStore::Mode::Memory, TextStore::Mode::File, TextStore::Mode::File }) {
                store.setMode(mode);
                compare();
                QVERIFY(m_texts == copies);
            }
            m_texts[0] = "autre"; // not taken in yet
            QCOMPARE(copies[0].text(), QString("court"));
        }
    }

    // The file is compacted, and the texts that are left survive it.
    void keepsTextsWhenOthersGo()
    {
        fill(TextStore::Mode::File);
        for (int i = 0; i < 20; ++i) {
            const StoredText passing(QString(4000000, QChar('a' + i)));
            store.keep(passing);
            compare();
            QVERIFY(passing.text() == QString(4000000, QChar('a' + i)));
        }
    }

    void keepsInMemoryWhatTheDiskRefuses()
    {
        m_texts.clear();
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{ 100000, before.rlim_max };
        setrlimit(RLIMIT_FSIZE, &small);
        fill(TextStore::Mode::File);
        compare();
        setrlimit(RLIMIT_FSIZE, &before);
        compare();
        store.setMode(TextStore::Mode::File);
        compare();
    }

    // A text that is small enough for a write buffer meets the full disk; later there is space again.
    void aFullDiskLeavesNoTraceInLaterTexts()
    {
        m_texts.clear();
        store.setMode(TextStore::Mode::File);
        QStringList expected;
        const auto keep = [&](const QString &text) {
            expected << text;
            store.keep(m_texts.emplace_back(text));
        };
        const auto kept = [&] {
            QStringList texts;
            for (const StoredText &text : m_texts)
                texts << text.text();
            return texts;
        };
        keep("avant");
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{ 100, before.rlim_max };
        setrlimit(RLIMIT_FSIZE, &small);
        keep(QString(500, 'x'));
        QStringList whileFull;
        try {
            whileFull = kept();
        } catch (const std::runtime_error &) {
            // Told below: the test's own output needs the limit lifted.
        }
        setrlimit(RLIMIT_FSIZE, &before);
        QCOMPARE(whileFull, expected);
        keep("après");
        QCOMPARE(kept(), expected);
    }
};

QTEST_GUILESS_MAIN(TestStoredText)
#include "tst_storedtext.moc"
