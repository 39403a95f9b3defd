// The repositories against the engine's bare statements on a twin of the same base.

#include "bench/ratio.h"
#include "common/core/files.h"
#include "tarnel/core/tree/treemodel.h"
#include "tests/support/testbase.h"

#include <QRandomGenerator>
#include <malloc.h>
#include <sqlcipher/sqlite3.h>
#include <unistd.h>

using namespace tarnel;

namespace
{

const QByteArray unit
    = "{\\rtf1 " + QByteArray("Un texte avec {\\b du gras} et un \\'e9t\\'e9.\\par ").repeated(105) + '}';

std::vector<NewNiveau> outlineOf(int count)
{
    std::vector<NewNiveau> outline;
    for (int i = 0; i < count; ++i)
        outline.push_back({ "Node " + QString::number(i), NodeKind::Feuille, unit, i % 100 == 0 ? 0 : 1 });
    return outline;
}

class Engine
{
public:
    explicit Engine(const QString &path)
    {
        sqlite3_open(qUtf8Printable(path), &m_engine);
        run("PRAGMA key = '" + testPassword.toUtf8() + "'");
        run("PRAGMA locking_mode = EXCLUSIVE");
        run("BEGIN EXCLUSIVE");
        run("COMMIT");
    }
    ~Engine()
    {
        for (sqlite3_stmt *statement : std::as_const(m_prepared))
            sqlite3_finalize(statement);
        sqlite3_close(m_engine);
    }

    // Binds texts, and touches every column of every row.
    void run(const QByteArray &sql, const QByteArrayList &values = {})
    {
        sqlite3_stmt *&statement = m_prepared[sql];
        if (!statement)
            sqlite3_prepare_v2(m_engine, sql.constData(), -1, &statement, nullptr);
        for (int i = 0; i < values.size(); ++i)
            sqlite3_bind_text(statement, i + 1, values[i].constData(), int(values[i].size()), SQLITE_STATIC);
        while (sqlite3_step(statement) == SQLITE_ROW) {
            for (int column = 0; column < sqlite3_column_count(statement); ++column)
                benchmark::DoNotOptimize(sqlite3_column_text(statement, column));
        }
        if (!statement || sqlite3_reset(statement) != SQLITE_OK)
            qFatal("%s: %s", sql.constData(), sqlite3_errmsg(m_engine));
    }

private:
    sqlite3 *m_engine = nullptr;
    QHash<QByteArray, sqlite3_stmt *> m_prepared;
};

struct Twins {
    explicit Twins(int nodes)
        : nodes(nodes)
    {
        must(base.transaction([&] {
            must(base.niveaux().addOutline(1, noNode, outlineOf(nodes)));
            for (const Domain domain : { Domain::Bibliographie, Domain::Glossaire, Domain::Image })
                must(base.themes().add(1, domain, defaultTheme));
            for (int i = 0; i < nodes / 5; ++i) {
                const QString name = "nom " + QString::number(i);
                must(base.references().add({ .document = 1, .theme = 1, .reference = name, .auteur = name }));
                must(base.termes().add({ .document = 1, .theme = 2, .terme = name, .definition = name }));
                must(base.media(Domain::Image)
                         .add({ .document = 1, .theme = 3, .libelle = name, .path = base.file }));
            }
            return Outcome::done();
        }));
        must(base.copyTo(twin));
        bare.emplace(twin);
    }

    // A number below `count` that stays the same for two calls: ours and the bare one.
    int pick(int count)
    {
        if ((m_calls++ & 1) == 0)
            m_picked = QRandomGenerator::global()->bounded(count);
        return m_picked;
    }
    int node() { return 1 + pick(nodes); }
    QByteArray name() { return "nom " + QByteArray::number(pick(nodes / 5)); }

    const int nodes;
    TestBase base;
    const QString twin = base.folder.filePath("twin.bdd");
    std::optional<Engine> bare;

private:
    int m_calls = 0, m_picked = 0;
};

Twins &twinsOf(const benchmark::State &state)
{
    static std::map<int, Twins> made;
    const int nodes = int(state.range(0));
    return made.try_emplace(nodes, nodes).first->second;
}

void opening(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { t.base.reopen(); }, [&] { t.bare.emplace(t.twin); });
}

void readTree(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.niveaux().tree(1)); },
        [&] {
            t.bare->run("SELECT IdentifiantNiveau, IdPere, Titre, TypeNiveau FROM ListeNiveau"
                        " WHERE IdentifiantDocument = 1 ORDER BY IdPere, PositionFils");
        });
}

void readUnit(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.niveaux().unit(1, t.node())); },
        [&] {
            t.bare->run("SELECT Donnees FROM ListeNiveau WHERE IdentifiantNiveau = ?",
                { QByteArray::number(t.node()) });
        });
}

void storeUnit(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.niveaux().storeUnit(1, t.node(), unit)); },
        [&] {
            t.bare->run(
                "UPDATE ListeNiveau SET Donnees = ?, TypeNiveau = 'Feuille' WHERE IdentifiantNiveau = ?",
                { unit, QByteArray::number(t.node()) });
        });
}

void findLabel(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.choices(Choice::Auteur).find(QString::fromUtf8(t.name()))); },
        [&] { t.bare->run("SELECT Identifiant FROM ListeAuteur WHERE Recherche = ?", { t.name() }); });
}

void findTheme(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.themes().find(1, Domain::Image, defaultTheme)); },
        [&] {
            t.bare->run(
                "SELECT Identifiant FROM ListeSujet WHERE IdentifiantDocument = 1 AND [Type Sujet] = 30"
                " AND Libelle = ?",
                { defaultTheme.toUtf8() });
        });
}

void findTerme(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.termes().find(2, QString::fromUtf8(t.name()))); },
        [&] {
            t.bare->run("SELECT IdentifiantTerme FROM Terme WHERE Sujet = 2 AND Terme = ?", { t.name() });
        });
}

void findImage(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state, [&] { must(t.base.media(Domain::Image).findInDocument(1, QString::fromUtf8(t.name()))); },
        [&] {
            t.bare->run("SELECT Identifiant, Sujet, Libelle FROM Image WHERE IdentifiantDocument = 1 AND "
                        "Recherche = ?",
                { t.name() });
        });
}

void addTerme(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    compareWith(
        state,
        [&] {
            must(t.base.termes().add({ .document = 1, .theme = 2, .terme = QString::fromUtf8(t.name()) }));
        },
        [&] {
            t.bare->run(
                "INSERT INTO Terme (IdentifiantDocument, Sujet, Terme, Recherche) VALUES (1, 2, ?1, ?1)",
                { t.name() });
        });
}

// Most of it checks the backup. A base of 60 MB, which is that of 10,000 nodes, closes within a second.
void closing(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    const QString copy = t.base.folder.filePath("copy");
    // Like the backup, it keeps the former copy until the new one is on the disk.
    const auto plainCopy = [&] {
        QFile file(copy + ".new");
        if (!QFile::copy(t.base.file, file.fileName()) || !file.open(QIODevice::ReadWrite))
            qFatal("No copy");
        fsync(file.handle());
        QFile::remove(copy);
        file.rename(copy);
    };
    // The first copies also pay for memory that the system's cache has never used.
    for (int turn = 0; turn < 3; ++turn) {
        must(t.base.copyTo(backupName(t.base.file, true)));
        plainCopy();
    }
    compareWith(
        state, [&] { must(t.base.close()); }, plainCopy,
        [&] {
            t.base.reopen();
            must(t.base.niveaux().rename(1, 1, "Changed")); // else its backup would be up to date
        });
    t.base.reopen();
}

// The peak of the whole process, its libraries included, over opening, reading the tree and closing.
void memory(benchmark::State &state)
{
    Twins &t = twinsOf(state);
    for (auto _ : state) {
        t.base.closeWithoutBackup();
        malloc_trim(0);
        QFile peak("/proc/self/clear_refs");
        if (!peak.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || peak.write("5") != 1)
            return state.SkipWithError("The peak cannot be reset");
        t.base.reopen();
        TreeModel tree(t.base, 1);
        must(tree.load());
        must(t.base.niveaux().rename(1, 1, "Changed"));
        must(t.base.close());
    }
    const QByteArray status = must(readFile("/proc/self/status"));
    state.counters["peak_MB"] = std::atof(status.constData() + status.indexOf("VmHWM:") + 6) / 1024;
    t.base.reopen();
}

void addNodes(benchmark::State &state)
{
    const auto outline = outlineOf(int(state.range(0)));
    TestBase base, twin;
    twin.closeWithoutBackup();
    Engine bare(twin.file);
    const auto bareInserts = [&] {
        bare.run("BEGIN");
        for (const NewNiveau &node : outline) {
            bare.run("INSERT INTO ListeNiveau (IdentifiantDocument, IdPere, PositionFils, TypeNiveau, Titre,"
                     " CheminNiveau, IdentifiantStyle, Donnees) VALUES (1, 0, 1, 'Feuille', ?1, ?1, 1, ?2)",
                { node.titre.toUtf8(), node.rtf });
        }
        bare.run("COMMIT");
    };
    compareWith(
        state, [&] { must(base.niveaux().addOutline(1, noNode, outline)); }, bareInserts);
}

void sizes(benchmark::internal::Benchmark *measurement)
{
    measurement->Arg(1'000)->Arg(10'000)->Arg(100'000)->UseManualTime()->MinTime(0.2)->Unit(
        benchmark::kMillisecond);
}

} // namespace

BENCHMARK(opening)->Apply(sizes);
BENCHMARK(readTree)->Apply(sizes);
BENCHMARK(readUnit)->Apply(sizes);
BENCHMARK(storeUnit)->Apply(sizes);
BENCHMARK(findLabel)->Apply(sizes);
BENCHMARK(findTheme)->Apply(sizes);
BENCHMARK(findTerme)->Apply(sizes);
BENCHMARK(findImage)->Apply(sizes);
BENCHMARK(addTerme)->Apply(sizes);
BENCHMARK(closing)->Arg(10'000)->Arg(100'000)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(memory)->Arg(100'000)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(addNodes)->Arg(10'000)->Iterations(2)->UseManualTime()->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
