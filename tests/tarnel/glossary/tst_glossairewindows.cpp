#include "tarnel/core/glossary/termesearch.h"
#include "tests/support/glossaryuser.h"

using namespace tarnel;

// The glossary's search, export and print windows, over two Documents.
class GlossaireWindows : public QObject
{
    Q_OBJECT

    std::unique_ptr<GlossaryUser> user;
    RecordId m_first = 0, m_second = 0;

    RecordView &results() { return *user->find<RecordView>("ListeMot"); }
    QString found()
    {
        QStringList labels;
        for (int row = 0; row < results().count(); ++row)
            labels << results().model()->index(row, 0).data().toString();
        return labels.join(" | ");
    }
    QString shown() { return user->find<QPlainTextEdit>("TextDefinition")->toPlainText(); }
    void choose(int row) { results().setCurrentIndex(results().model()->index(row, 0)); }
    void listEverything()
    {
        QVERIFY(user->click("MenuEditionRechercher"));
        user->host.answers = { Answer::Yes };
        QVERIFY(user->click("ChercherGlossaire/Rechercher"));
    }
    QByteArray written(const QString &name) { return must(readFile(user->path(name))); }
    // In the export or print window.
    void pick(const QString &sujet, int row)
    {
        user->find<QComboBox>("ListeThemeGlossaire")->setCurrentText(sujet);
        auto *list = user->find<RecordView>("ListeGlossaire");
        list->selectionModel()->select(list->model()->index(row, 0), QItemSelectionModel::Select);
    }

private slots:
    void init()
    {
        user = std::make_unique<GlossaryUser>();
        m_first = user->document().id();
        user->add("Zoologie", "a:b", "Deux points", "Latin");
        user->add("Botanique", "Sépale", "Pièce du calice", "Français");
        user->add("Botanique", "étamine", QString("mot ").repeated(20) + "{fin}\n\n<100%>");
        m_second = user->newDocument("Autre");
        user->show(Domain::Glossaire);
        user->add("Botanique", "Sépale", "Celui de l'autre", "Français");
        user->show(m_first, Domain::Glossaire);
    }
    void cleanup()
    {
        QCOMPARE(user->host.errors, QStringList());
        user.reset();
    }

    void criteria_data()
    {
        QTest::addColumn<QStringList>("criteria"); // subject, word, definition, language
        QTest::addColumn<QString>("expected");
        const auto row = [](const char *name, QStringList criteria, QString expected) {
            QTest::newRow(name) << criteria << expected;
        };
        row("the whole base", { "Tous...", " SÉP ", "", "" }, "Sépale : Botanique | Sépale : Botanique");
        row("a subject is the active Document's", { "Botanique", "sép", "", "" }, "Sépale : Botanique");
        row("language", { "", "", "", "Latin" }, "a:b : Zoologie");
        row("all must hold", { "", "a", "pièce", "Latin" }, "");
        row("no wildcards", { "", "", "%", "" }, "étamine : Botanique");
        row("no criterion", { "", "", "", "" }, "");
    }
    void criteria()
    {
        QFETCH(QStringList, criteria);
        QFETCH(QString, expected);
        QVERIFY(user->click("MenuEditionRechercher"));
        const QStringList checks{ "CheckSujet", "CheckMot", "CheckDefinition", "CheckLangue" };
        for (int i = 0; i < checks.size(); ++i)
            user->find<QCheckBox>("ChercherGlossaire/" + checks[i])->setChecked(!criteria[i].isEmpty());
        user->find<QComboBox>("LesSujets")->setCurrentText(criteria[0]);
        user->fill("TextMot", criteria[1]);
        user->fill("TextDef", criteria[2]);
        user->find<QComboBox>("LesLangues")->setCurrentText(criteria[3]);
        QVERIFY(user->click("ChercherGlossaire/Rechercher"));
        QCOMPARE(found(), expected);
        QCOMPARE(user->host.messages.size(), expected.isEmpty() ? 1 : 0);
    }

    void aClickShowsThatVeryTerm()
    {
        listEverything();
        QCOMPARE(found(), "a:b : Zoologie | étamine : Botanique | Sépale : Botanique | Sépale : Botanique");
        QVERIFY(!user->click("ChercherGlossaire/Imprimer"));
        choose(0);
        QCOMPARE(shown(), "Deux points");
        QCOMPARE(user->lists(), "Zoologie of 2: [a:b] of 1");
        user->chooseTheme("Botanique");
        user->clickRow(results(), 0);
        QCOMPARE(user->lists(), "Zoologie of 2: [a:b] of 1");
        choose(3);
        QCOMPARE(shown(), "Celui de l'autre");
        QCOMPARE(user->lists(), "Zoologie of 2: [a:b] of 1");
        user->definition().setPlainText("En cours de frappe");
        choose(2);
        QCOMPARE(shown(), "Pièce du calice");
        QCOMPARE(user->definition().toPlainText(), "En cours de frappe");

        QCOMPARE(
            must(printedTermes(user->base(), { results().records()[0], results().records()[3] }, "\n\n")),
            "a:b : Zoologie\nDeux points\n\nSépale : Botanique\nCelui de l'autre\n\n");
        user->host.answers = { Answer::Yes };
        user->host.files = { user->path("termes.pdf") };
        QVERIFY(user->click("ChercherGlossaire/Imprimer"));
        QVERIFY(written("termes.pdf").startsWith("%PDF"));

        user->host.answers = { Answer::No };
        QVERIFY(user->click("ChercherGlossaire/Rechercher"));
        QCOMPARE(found() + shown(), "");
        QCOMPARE(user->host.messages, QStringList());
    }

    void resultsFollowTheBase()
    {
        listEverything();
        auto *sujets = user->find<QComboBox>("LesSujets");
        choose(2);
        user->type("Anatomie", "", "Changée");
        user->answer("modifier", Answer::Yes);
        QCOMPARE(shown(), "Changée");
        user->host.inputs = { QString("Corps") };
        user->command("renommer_liste");
        QCOMPARE(found(), "a:b : Zoologie | étamine : Botanique | Sépale : Botanique | Sépale : Corps");
        sujets->setCurrentText("Corps");
        user->answer("effacer", Answer::Yes);
        QCOMPARE(found(), "a:b : Zoologie | étamine : Botanique | Sépale : Botanique");
        QCOMPARE(shown(), "");
        QVERIFY(!user->click("ChercherGlossaire/Imprimer"));

        QCOMPARE(sujets->count(), 4);
        QCOMPARE(sujets->currentText(), "Corps");
        user->show(m_second, Domain::Glossaire);
        QCOMPARE(sujets->count(), 2);
        QCOMPARE(sujets->currentText(), "Tous...");
        choose(2);
        user->host.answers = { Answer::Yes };
        QVERIFY(user->click("MenuDocumentSupprimer"));
        QCOMPARE(found(), "a:b : Zoologie | étamine : Botanique");
        QCOMPARE(shown(), "");

        user->host.answers = { Answer::Yes };
        QVERIFY(user->click("MenuBaseFermer"));
        QVERIFY(!user->find("ListeMot"));
    }

    void anEmptyGlossaryCannotBeSearched()
    {
        user->newDocument("Vide");
        user->show(Domain::Glossaire);
        QVERIFY(user->click("MenuEditionRechercher"));
        QCOMPARE(user->host.messages, QStringList("Recherche impossible aucun Terme dans la base"));
        QVERIFY(!user->find("ListeMot"));
    }

    void exportsTheActiveDocumentAsText()
    {
        user->host.files = { user->session().databasePath(), user->description, user->path("tout.txt") };
        user->inDialog([this](QDialog &) {
            QVERIFY(user->find<QAbstractButton>("OptionHTML")->isChecked());
            QVERIFY(user->click("OptionTXT") && user->click("Exporter"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
        QCOMPARE(user->host.fileQuestions.value(0).proposed, "Fichier.txt");
        QCOMPARE(std::exchange(user->host.messages, {}).size(), 2);
        const QString wrapped = QString("mot ").repeated(17) + "mot\nmot mot {fin}\n\n<100%>\n";
        QCOMPARE(written("tout.txt"),
            encodeText("\nBOTANIQUE\n\nétamine\n" + wrapped
                + "\nSépale\nPièce du calice\n\n\nZOOLOGIE\n\na:b\nDeux points\n\n"));

        user->host.files = { user->path("un.txt") };
        user->inDialog([this](QDialog &) { // opens on text this time
            QVERIFY(user->click("UnSujet") && user->click("Exporter"));
            QCOMPARE(user->host.messages, QStringList("Vous devez sélectionner le(s) terme(s) à exporter."));
            pick("Botanique", 0);
            QVERIFY(user->click("Exporter"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
        QCOMPARE(user->host.fileQuestions.last().proposed, "Botaniqu.txt");
        QCOMPARE(written("un.txt"), encodeText("\nBOTANIQUE\n\nétamine\n\t" + wrapped + '\n'));
    }

    void theHtmlOptionsAreThoseWithAnEffect()
    {
        user->inDialog([this](QDialog &) {
            user->inDialog([this](QDialog &) {
                QVERIFY(user->find("CheckImage")->isVisible());
                for (const char *option : { "CheckCR", "OptionTag_0", "CheckRef", "RefHTML" })
                    QVERIFY2(user->find(option)->isHidden(), option);
            });
            QVERIFY(user->click("OptHTML"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
    }

    void definitionsArriveAsTyped_data()
    {
        QTest::addColumn<QStringList>("options");
        QTest::addColumn<QByteArray>("expected");
        QTest::newRow("HTML") << QStringList{ "OptionHTML" }
                              << QByteArray("<UL>\r\n1. l'un<BR>\r\n2. a&lt;{b}\r\n</UL>");
        QTest::newRow("RTF") << QStringList{ "OptionRTF", "OptionWord6" }
                             << QByteArray(R"(\pard 1. l'un\par 2. a<\{b\} \par\par)");
    }
    void definitionsArriveAsTyped()
    {
        QFETCH(QStringList, options);
        QFETCH(QByteArray, expected);
        user->add("Zoologie", "sens", "1. l'un\n2. a<{b}");
        user->host.files = { user->path("tout.doc") };
        user->host.answers = { Answer::No }; // to looking at the page
        user->inDialog([&](QDialog &) {
            for (const QString &option : options)
                QVERIFY(user->click(option));
            QVERIFY(user->click("Exporter"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
        QVERIFY2(written("tout.doc").contains(expected), written("tout.doc").constData());
    }

    void exportsAHelpProjectBesideItsTopics()
    {
        QVERIFY(QDir(user->path({})).mkdir("Mes.Docs"));
        const QString stem = user->path("Mes.Docs/gloss");
        user->host.files = { user->path("absent/gloss.rtf"), stem + ".rtf" };
        user->inDialog([this](QDialog &) {
            QVERIFY(user->click("OptionRTF") && user->click("OptionAideEdit") && user->click("Exporter"));
            QVERIFY(user->host.errors.takeLast().startsWith(
                "Erreur de récupération des données, exportation impossible\n"));
            QVERIFY(user->click("Exporter"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
        QCOMPARE(written("Mes.Docs/gloss.lst"), "Glossaire\r\nBOTANIQUE\r\nZOOLOGIE\r\n");
        QCOMPARE(written("Mes.Docs/gloss.hpj"),
            encodeText("[OPTIONS]\nERRORLOG=" + stem + ".log\nCONTENTS=Glossaire\n\n[FILES]\n" + stem
                + ".rtf\n\n[MAP]\nBOTANIQUE 1\nZOOLOGIE 2\n\n[WINDOWS]\nmain=,,0,,(192,192,192)\n\n"));
        QVERIFY(written("Mes.Docs/gloss.rtf").contains("\\{fin\\}"));
    }

    // A word processor refuses a file that ends inside a group.
    void topicsForForeHelpCloseTheirGroups()
    {
        user->host.files = { user->path("gloss.rtf") };
        user->inDialog([this](QDialog &) {
            QVERIFY(user->click("OptionRTF") && user->click("OptionForeHelp") && user->click("Exporter"));
        });
        QVERIFY(user->click("MenuDomaineExporterGlossaire"));
        const QByteArray rtf = written("gloss.rtf");
        QVERIFY(rtf.contains("Banner Base"));
        QCOMPARE(rtf.count('}'), rtf.count('{'));
    }

    void printsOnPaperOrIntoAFile()
    {
        user->chooseTheme("Zoologie");
        user->host.files = { user->path("tout.pdf"), user->path("un.txt") };
        user->inDialog([this](QDialog &) {
            QVERIFY(user->click("Imprimer"));
            QVERIFY(user->click("UnMot") && user->click("VersFichier"));
            QCOMPARE(user->find<QComboBox>("ListeThemeGlossaire")->currentText(), "Zoologie");
            pick("Botanique", 1);
            QVERIFY(user->click("Imprimer"));
        });
        QVERIFY(user->click("MenuDomaineImprimerGlossaire"));
        QVERIFY(written("tout.pdf").startsWith("%PDF"));
        QCOMPARE(written("un.txt"), encodeText("Sépale\nPièce du calice\n \n"));
    }
};

QTEST_MAIN(GlossaireWindows)
#include "tst_glossairewindows.moc"
