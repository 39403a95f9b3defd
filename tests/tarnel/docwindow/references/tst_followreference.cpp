#include "tarnel/core/text/textquery.h"
#include "tarnel/media/player/filmcontrol.h"
#include "tarnel/shared/themedtab.h"
#include "tests/support/doubleclick.h"
#include "tests/support/showntext.h"
#include "tests/support/storedreferences.h"
#include "tests/support/tarnelprogram.h"

#include <QClipboard>
#include <QLineEdit>
#include <QPlainTextEdit>

using namespace tarnel;

class TestFollowReference : public QObject
{
    Q_OBJECT

    std::unique_ptr<Composer> program;
    RecordId here = 0; // the Document in front, whose title begins with the id of another
    RecordId voyages = 0;

    RecordId themeOf(RecordId document, Domain domain, const QString &label)
    {
        return must(program->base().themes().add(document, domain, label)).id;
    }

    RecordId addMedia(RecordId document, Domain domain, const QString &theme, const QString &title)
    {
        const QString file = domain == Domain::Film ? "redblue.avi" : "windows24.bmp";
        return must(program->base().media(domain).add({ .document = document,
            .theme = themeOf(document, domain, theme),
            .libelle = title,
            .path = TEST_DATA "/media/" + file }));
    }

    void addTerm(const QString &subject, const QString &word, const QString &definition)
    {
        must(program->base().termes().add({ .document = here,
            .theme = themeOf(here, Domain::Glossaire, subject),
            .terme = word,
            .definition = definition }));
    }

    void changeOptions(const std::function<void(Options &)> &change)
    {
        Options options = program->session().options();
        change(options);
        program->session().setOptions(options);
    }

    void follow(const QString &text, const QString &piece)
    {
        program->workspace().OuvreFenetreDocument(here)->showDomain(Domain::Zozi);
        program->selectNode(program->addNode("Texte", text));
        doubleClickOn(program->window().editor(), piece);
    }

    QString selection() { return program->workspace().windowOf(here)->editor().textCursor().selectedText(); }
    QString field(const QString &name) { return program->window().findChild<QLineEdit *>(name)->text(); }

    // Document, tab and element that are in front.
    QString shown()
    {
        const auto *tab = program->window().currentTab();
        if (!tab || !tab->selectedElement())
            return {};
        const ListedElement element
            = *must(program->base().elements(tab->domain()).listed(*tab->selectedElement()));
        return program->document().title() + '|' + program->window().tabCaption(tab->domain()) + '|'
            + must(program->base().themes().label(element.theme)) + '|' + element.text;
    }

    QString boldText()
    {
        QString text;
        const RichText paragraphs = shownTextOf(program->document().text());
        for (const RtfRun &run : paragraphs.front().runs)
            text += run.look.bold ? run.text : QString();
        return text;
    }

private slots:
    void init()
    {
        program = std::make_unique<Composer>();
        program->newBase("Notes", "Voyages");
        voyages = program->document().id();
        here = program->newDocument("1 jour : ici");
        changeOptions([](Options &options) { options.foundTextInViewer = false; });
        addMedia(here, Domain::Image, "Autres", "Carte");
        addMedia(here, Domain::Image, "Paysages", "Étang");
        addMedia(here, Domain::Image, "L’an 1900", "Plan de l’Étoile");
        addMedia(here, Domain::Image, "Paysages", "Rue de l’Eau");
        addMedia(here, Domain::Image, "Cartes d'hier", "Rue de l'Eau");
        addMedia(here, Domain::Fichier, "Divers", "Plan 12:30");
        addMedia(here, Domain::Son, "Divers", "Pluie");
        addMedia(voyages, Domain::Film, "Divers", "Départ");
        addTerm("Nature", "arbrisseau", "Petit.");
        addTerm("Nature", "arbre", "Grand.");
        addTerm("Botanique", "ARBRISSEAU", "Crié.");
        addTerm("Marine", "arbre à cames", "Tourne.");
        must(program->base().references().add({ .document = here,
            .theme = themeOf(here, Domain::Bibliographie, "Sons"),
            .reference = "[Masson 98]",
            .titre = "Bruits",
            .pays = "Paris",
            .annee = "1998",
            .auteur = "Masson, A.",
            .edition = "Seuil" }));
        addReference(program->base(), here,
            { .themeLabel = "Cours",
                .reference = "[L'Hermite 98]",
                .titre = "Cours",
                .annee = "1998",
                .auteur = "L'Hermite" });
        for (int domain = 1; domain < domainCount; ++domain)
            emit program->document().elementsChanged(Domain(domain));
        program->host.messages.clear();
    }
    void cleanup()
    {
        QCOMPARE(program->host.errors, QStringList());
        program.reset();
    }

    void doubleClicks_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("clicked");
        QTest::addColumn<QString>("selected");
        QTest::addColumn<QString>("shown");
        QTest::addColumn<QString>("message");
        const QString etang = "1 jour : ici|IMAGE|Paysages|Étang";
        QTest::newRow("image") << "Voir [Image Paysages/Étang]."
                               << "Image"
                               << "Image Paysages/Étang" << etang << "";
        QTest::newRow("any theme") << "[ et [image Étang]"
                                   << "Étang"
                                   << "image Étang" << etang << "";
        QTest::newRow("sound") << "[Son Divers/Pluie]"
                               << "]"
                               << "Son Divers/Pluie"
                               << "1 jour : ici|SON|Divers|Pluie"
                               << "";
        QTest::newRow("file") << "[Fichier Divers/Plan 12:30]"
                              << "12"
                              << "Fichier Divers/Plan 12:30"
                              << "1 jour : ici|FICHIER|Divers|Plan 12:30"
                              << "";
        QTest::newRow("open Document") << "[Film 1 Autre nom/Divers/Départ]"
                                       << "Départ"
                                       << "Film 1 Autre nom/Divers/Départ"
                                       << "Voyages|FILM|Divers|Départ"
                                       << "";
        QTest::newRow("not there, but here") << "[Image 1/Paysages/Étang]"
                                             << "Étang"
                                             << "Image 1/Paysages/Étang" << etang << "";
        QTest::newRow("missing Document")
            << "[Film 77/Divers/Départ]"
            << "Départ"
            << "Film 77/Divers/Départ"
            << ""
            << "La référence du Film sélectionné n'a pas été trouvée dans le document n°77";
        QTest::newRow("other theme") << "[Image Autres/Étang]"
                                     << "Étang"
                                     << "Image Autres/Étang"
                                     << ""
                                     << "La référence de l'Image sélectionnée n'a pas été trouvée.";
        QTest::newRow("renamed theme") << "[Image Lacs/Étang]"
                                       << "Étang"
                                       << "Image Lacs/Étang" << etang << "";
        const QString etoile = "1 jour : ici|IMAGE|L’an 1900|Plan de l’Étoile";
        QTest::newRow("typographic apostrophes, theme first")
            << "[Image Cartes d’hier/Rue de l’Eau]"
            << "Eau"
            << "Image Cartes d’hier/Rue de l’Eau"
            << "1 jour : ici|IMAGE|Cartes d'hier|Rue de l'Eau"
            << "";
        QTest::newRow("apostrophes of the keyboard") << "[Image L'an 1900/Plan de l'Étoile]"
                                                     << "Étoile"
                                                     << "Image L'an 1900/Plan de l'Étoile" << etoile << "";
        QTest::newRow("apostrophe, any theme") << "[Image Plan de l'Étoile]"
                                               << "Étoile"
                                               << "Image Plan de l'Étoile" << etoile << "";
        QTest::newRow("key with an apostrophe") << "[L’Hermite 98]"
                                                << "Hermite"
                                                << "L’Hermite 98"
                                                << ""
                                                << "[L'Hermite 98] : \n    L'Hermite,\n    Cours,\n1998.";
        QTest::newRow("key") << "selon [Masson 98]"
                             << "98"
                             << "Masson 98"
                             << ""
                             << "[Masson 98] : \n    Masson, A.,\n    Bruits,\n    Seuil, Paris, 1998.";
        QTest::newRow("unknown key") << "[arbre]"
                                     << "arbre"
                                     << "arbre"
                                     << ""
                                     << "";
        QTest::newRow("word") << "[a] «l’Arbre»/haie [b]"
                              << "Arbre"
                              << "Arbre"
                              << ""
                              << "Nature/arbre : \n\nGrand.";
        QTest::newRow("letter case") << "arbrisseau"
                                     << "arbrisseau"
                                     << "arbrisseau"
                                     << ""
                                     << "Nature/arbrisseau : \n\nPetit.";
        QTest::newRow("part of a term") << "une bre"
                                        << "bre"
                                        << "bre"
                                        << ""
                                        << "Marine/arbre à cames : \n\nTourne.";
        QTest::newRow("unknown word") << "[Son Pluie] et/ou [Son Pluie]"
                                      << "ou"
                                      << "ou"
                                      << ""
                                      << "";
    }
    void doubleClicks()
    {
        QFETCH(QString, text);
        QFETCH(QString, clicked);
        follow(text, clicked);
        QTEST(selection(), "selected");
        QTEST(shown(), "shown");
        QTEST(program->host.messages.join('|'), "message");
        QCOMPARE(program->workspace().windows().size(), 2);
        // Back from what it has shown, one does not type over a reference.
        QFETCH(QString, selected);
        const bool hasLed = !shown().isEmpty() || !program->host.messages.isEmpty();
        EditionForm &citing = *program->workspace().windowOf(here);
        QTest::keyClick(&citing.editor(), Qt::Key_X);
        QCOMPARE(citing.document().text().isModified(), !hasLed || !text.contains('[' + selected + ']'));
        QTest::keyClick(&citing.editor(), Qt::Key_End);
        QTest::keyClick(&citing.editor(), Qt::Key_X);
        QVERIFY(citing.document().text().isModified());
    }

    void aFollowedCitationCanBeFormatted()
    {
        follow("Voir [Image Étang].", "Étang");
        program->window().showDomain(Domain::Zozi);
        QVERIFY(program->click("gras") && program->click("centrer"));
        QCOMPARE(boldText(), "Image Étang");
        for (int step = 0; step < 2; ++step) {
            QTest::keyClick(&program->window().editor(), Qt::Key_Z, Qt::ControlModifier);
            QTest::keyClicks(&program->window().editor(), "x");
            QCOMPARE(selection(), "Image Étang");
        }
        QCOMPARE(boldText(), "");
        QCOMPARE(program->unitText(), "Voir [Image Étang].");
    }

    void aClosedDocumentOpensOnlyForItsElement()
    {
        QVERIFY(program->workspace().FermeFenetreEdition(*program->workspace().windowOf(voyages)));
        follow("[Film 1/Divers/Retour]", "Retour");
        QVERIFY(!program->workspace().windowOf(voyages));
        follow("[Film 1/Divers/Départ]", "Départ");
        QCOMPARE(shown(), "Voyages|FILM|Divers|Départ");
    }

    void aTimeWindsTheFilmAndLeavesTheTab()
    {
        follow("[Film 1/Divers/Départ 00:00:02]", "00:02");
        auto *player = program->find<FilmControl>("ControleurFilm");
        QVERIFY(player);
        QTRY_VERIFY_WITH_TIMEOUT(player->isLoaded(), 20'000);
        QTRY_COMPARE(player->position(), 2);
        QCOMPARE(program->document().id(), voyages);
        QCOMPARE(program->window().domain(), Domain::Zozi);
        player->window()->close();
    }

    // Whoever comes back from the film goes on in the Document that he was writing in.
    void afterAFilmTheOtherDocumentTakesNoText_data()
    {
        QTest::addColumn<Domain>("tab");
        QTest::newRow("text") << Domain::Zozi;
        QTest::newRow("description") << Domain::Son;
    }
    void afterAFilmTheOtherDocumentTakesNoText()
    {
        QFETCH(Domain, tab);
        EditionForm &other = *program->workspace().OuvreFenetreDocument(voyages);
        program->selectNode(program->addNode("Texte", "Une phrase"));
        const auto writeIn = [&](const QString &letters) {
            QTest::keyClicks(other.window()->focusWidget(), letters);
            return program->unitText();
        };
        other.editor().setFocus();
        other.editor().moveCursor(QTextCursor::End);
        if (tab != Domain::Zozi) {
            other.showDomain(tab);
            other.tab(tab)->findChild<QPlainTextEdit *>()->setFocus();
        }
        follow("[Film 1/Divers/Départ 00:00:02]", "00:02");
        auto *player = program->find<FilmControl>("ControleurFilm");
        QVERIFY(player);
        player->window()->close();
        QCOMPARE(&program->window(), &other);
        QCOMPARE(writeIn("x"), "Une phrase");
        QVERIFY(!other.currentTab() || !other.currentTab()->hasTypedChanges());
        if (tab == Domain::Zozi) {
            QTest::keyClick(&other.editor(), Qt::Key_Left);
            QCOMPARE(writeIn("x"), "Une phrasxe");
        }
    }

    void descriptionsFollowToo()
    {
        for (const auto &[domain, name] : { std::pair(Domain::Son, "TextInformation_1"),
                 std::pair(Domain::Bibliographie, "TextDescriptionBiblio") }) {
            program->window().showDomain(domain);
            auto *description = program->window().findChild<QPlainTextEdit *>(name);
            QVERIFY(description);
            description->setPlainText("Voir [Image Paysages/Étang]");
            doubleClickOn(*description, "Paysages");
            QTRY_COMPARE(shown(), "1 jour : ici|IMAGE|Paysages|Étang");
        }
        QVERIFY(program->window().editor().takesText());
    }

    void keyAndTermAreSelectedUnlessTheirTabHoldsTyping()
    {
        follow("arbre", "arbre");
        QCOMPARE(field("TextTermeGlossaire"), "arbre");
        follow("[Masson 98]", "Masson");
        QCOMPARE(field("TextTitreBiblio"), "Bruits");

        program->window().findChild<QLineEdit *>("TextTermeGlossaire")->insert(" mort");
        program->window().findChild<QLineEdit *>("TextTitreBiblio")->insert(" sourds");
        const QStringList typed{ field("TextTermeGlossaire"), field("TextTitreBiblio") };
        follow("arbrisseau", "arbrisseau");
        follow("[Masson 98]", "Masson");
        QCOMPARE(program->host.messages.size(), 4);
        QCOMPARE(QStringList({ field("TextTermeGlossaire"), field("TextTitreBiblio") }), typed);
    }

    void aCitationShowsEachWorkOfItsKeyOnce()
    {
        for (const auto &[theme, title] :
            { std::pair("Voix", "Deux"), std::pair("Airs", "Un"), std::pair("Chants", "Un") })
            addReference(program->base(), here,
                { .themeLabel = theme,
                    .reference = "[Roux 01]",
                    .titre = title,
                    .annee = "2001",
                    .auteur = "Roux" });
        follow("[Roux 01]", "Roux");
        QCOMPARE(program->host.messages,
            { "[Roux 01] : \n    Roux,\n    Un,\n2001.\n\t\n[Roux 01] : \n    Roux,\n    Deux,\n2001." });
        QCOMPARE(field("TextTitreBiblio"), "Un");
    }

    void aWordShowsAllItsMeanings()
    {
        addTerm("Cuisine", "sas", "Passoire fine");
        addTerm("Canaux", "sas", "Bassin d'une écluse");
        addTerm("Canaux", "sas à poissons", "Passage");
        follow("le sas", "sas");
        QCOMPARE(program->host.messages,
            { "Canaux/sas : \n\nBassin d'une écluse\n\t\nCuisine/sas : \n\nPassoire fine" });
    }

    // The notebook gives it one when a second work of that author and year comes in.
    void aKeyIsFoundThatHasGotALetterSince()
    {
        for (const auto &[key, title] :
            { std::pair("[Creuse 95a]", "Un"), std::pair("[Creuse 95b]", "Deux") })
            addReference(program->base(), here, { .themeLabel = "Sons", .reference = key, .titre = title });
        follow("[Creuse 95]", "Creuse");
        follow("[Creuse 95c]", "Creuse");
        follow("[Masson 98]", "Masson");
        QCOMPARE(program->host.messages.size(), 2);
        QCOMPARE(program->host.messages[0], "[Creuse 95a] : \n    ,\n    Un.");
        QVERIFY(program->host.messages[1].startsWith("[Masson 98]"));
    }

    void aWordIsLookedUpWhole_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("clicked");
        QTest::addColumn<QString>("found");
        QTest::newRow("compound") << "un maréchal-ferrant"
                                  << "maréchal"
                                  << "maréchal-ferrant";
        QTest::newRow("compound that is no term") << "le maréchal-duc"
                                                  << "duc"
                                                  << "duc";
        QTest::newRow("apostrophe inside") << "C'est aujourd’hui."
                                           << "hui"
                                           << "aujourd'hui";
        QTest::newRow("typographic apostrophe in the glossary") << "une presqu'île"
                                                                << "île"
                                                                << "presqu’île";
        QTest::newRow("elided article") << "de l’art"
                                        << "l"
                                        << "art";
        QTest::newRow("elided word that is no term") << "lorsqu'il pleut"
                                                     << "lorsqu"
                                                     << "";
        QTest::newRow("name with its particle") << "et d'Artagnan"
                                                << "Artagnan"
                                                << "d’Artagnan";
    }
    void aWordIsLookedUpWhole()
    {
        for (const char *term : { "maréchal-expert", "maréchal-ferrant", "duc", "hui", "aujourd'hui", "île",
                 "presqu’île", "art", "l", "Artagnan", "d’Artagnan", "ville" })
            addTerm("Mots", term, {});
        QFETCH(QString, text);
        QFETCH(QString, clicked);
        follow(text, clicked);
        QTEST(program->host.messages.join('|').section('/', 1).section(" :", 0, 0), "found");
    }

    void aMediaReferenceAsksBeforeItReplacesWhatIsTyped()
    {
        follow("[Image Autres/Carte]", "Carte");
        auto *description = program->window().tab(Domain::Image)->findChild<QPlainTextEdit *>();
        QVERIFY(description);
        description->insertPlainText("Relevé de 1912");
        program->host.questions.clear();
        follow("[Image Carte]", "Carte");
        QCOMPARE(program->host.questions, QStringList());

        program->host.answers << Answer::No;
        follow("[Image Paysages/Étang]", "Étang");
        QCOMPARE(program->host.questions,
            { "Votre saisie n'est pas enregistrée et sera perdue.\n"
              "Souhaitez-vous tout de même afficher l'Image : Étang ?" });
        QCOMPARE(description->toPlainText(), "Relevé de 1912");
        QCOMPARE(shown(), "1 jour : ici|IMAGE|Autres|Carte");

        program->host.answers << Answer::Yes;
        follow("[Image Paysages/Étang]", "Étang");
        QCOMPARE(shown(), "1 jour : ici|IMAGE|Paysages|Étang");
    }

    void theViewerLeavesTheClipboardAlone()
    {
        changeOptions([](Options &options) { options.foundTextInViewer = true; });
        QApplication::clipboard()->setText("Coupé ailleurs");
        follow("arbre", "arbre");
        auto *viewer = program->find<QPlainTextEdit>("ZoneData");
        QVERIFY(viewer && viewer->isVisible());
        QCOMPARE(viewer->toPlainText(), "Nature/arbre : \n\nGrand.");
        QCOMPARE(QApplication::clipboard()->text(), "Coupé ailleurs");
        viewer->window()->close();
    }

    void theStyleComesWithThePreferenceAndWithEachUnit()
    {
        const RecordId other = program->addNode("Autre", "[Film a] [Masson 98]");
        program->selectNode(program->addNode("Texte", "Voir [Son b]"));
        QTest::keyClicks(&program->window().editor(), "Oui ");
        QVERIFY(program->document().SaveTextUnit());
        QCOMPARE(boldText(), "");
        changeOptions([](Options &options) {
            options.styleReferences = options.referenceStyle.gras = true;
            options.styleBrackets = false;
        });
        QCOMPARE(boldText(), "Son b");
        QCOMPARE(program->window().editor().textCursor().position(), 4);
        QVERIFY(!program->document().text().isModified());

        program->selectNode(other);
        QCOMPARE(boldText(), "Film a");
        QVERIFY(!program->document().text().isModified());
        QVERIFY(!program->document().text().isUndoAvailable());
    }

    void textTypedBesideAReferenceHasItsOwnFormat()
    {
        changeOptions([](Options &options) { options.styleReferences = options.referenceStyle.gras = true; });
        RichTextEdit &editor = program->window().editor();
        for (const QString text : { "Voir [Son b]", "[Son b]", "[Son b][Film c] !" }) {
            program->selectNode(program->addNode("Texte", text));
            const QString references = boldText();
            for (const int place : { int(text.indexOf(']')) + 1, int(text.indexOf('[')) }) {
                QTextCursor caret = editor.textCursor();
                caret.setPosition(place);
                editor.setTextCursor(caret);
                QTest::keyClicks(&editor, "xy");
                QCOMPARE(boldText(), references);
            }
        }
        QTextCursor inside = editor.textCursor();
        inside.setPosition(editor.toPlainText().indexOf("b]"));
        inside.movePosition(QTextCursor::Right, QTextCursor::KeepAnchor, 2);
        editor.setTextCursor(inside);
        QTest::keyClicks(&editor, "Pluie]");
        QVERIFY(boldText().contains("[Son Pluie]"));
        inside.setPosition(editor.toPlainText().indexOf("Pluie"));
        editor.setTextCursor(inside);
        QTest::keyClicks(&editor, "z");
        QVERIFY(boldText().contains("[Son zPluie]"));
    }

    void textWrittenOverAReferenceHasItsOwnFormat()
    {
        changeOptions([](Options &options) { options.styleReferences = options.referenceStyle.gras = true; });
        RichTextEdit &editor = program->window().editor();
        QGuiApplication::clipboard()->setText("xy");
        const std::pair<QString, std::function<void()>> ways[] = {
            { "xy", [&] { QTest::keyClicks(&editor, "xy"); } },
            { "\tx", [&] { QTest::keyClicks(&editor, "\tx"); } },
            { "\nx",
                [&] {
                    QTest::keyClick(&editor, Qt::Key_Return, Qt::ShiftModifier);
                    QTest::keyClicks(&editor, "x");
                } },
            { "xy", [&] { editor.paste(); } },
            { "xy", [&] { replaceAll(program->document().text(), { "[Son b]" }, "xy"); } },
        };
        for (const QString text : { "Voir [Son b] !", "[Son b] !", "[Son b]" }) {
            program->selectNode(program->addNode("Texte", text));
            const int begin = int(text.indexOf('[')), end = int(text.indexOf(']')) + 1;
            for (const auto &[anchor, place] : { std::pair(begin, end), std::pair(end, begin) }) {
                for (const auto &[written, write] : ways) {
                    QTextCursor selection = editor.textCursor();
                    selection.setPosition(anchor);
                    selection.setPosition(place, QTextCursor::KeepAnchor);
                    editor.setTextCursor(selection);
                    write();
                    QCOMPARE(editor.toPlainText(), QString(text).replace("[Son b]", written));
                    QCOMPARE(boldText(), QString());
                    editor.undo();
                    QCOMPARE(editor.toPlainText(), text);
                    QCOMPARE(boldText(), "[Son b]");
                }
            }
        }
    }

    void aReplacedPhraseKeepsTheStyleOfReferencesAlone()
    {
        changeOptions([](Options &options) { options.styleReferences = options.referenceStyle.gras = true; });
        for (const auto &[replacement, bold] :
            { std::pair("x et", ""), std::pair("[Film c] ou", "[Film c]"), std::pair("", "") }) {
            program->selectNode(program->addNode("Texte", "Voir [Son b] et [note]"));
            QCOMPARE(replaceAll(program->document().text(), { "[Son b] et" }, replacement), 1);
            QCOMPARE(program->unitText(), QString("Voir %1 [note]").arg(replacement));
            QCOMPARE(boldText(), QString(bold));
            program->window().editor().undo();
            QCOMPARE(program->unitText(), "Voir [Son b] et [note]");
        }
    }

    void statisticsCountWhatIsTyped()
    {
        program->selectNode(program->addNode("Texte", "cd\ne"));
        QTest::keyClicks(&program->window().editor(), "ab  ");
        QVERIFY(program->click("MenuUniteTextuelleStat"));
        QCOMPARE(program->host.messages,
            { "Statistiques sur l'unité textuelle courante : \n\n\tNombre de mots : 3\n\tNombre de "
              "caractères : 7\n"
              "\tNombre de caractères séparateurs : 2" });
    }
};

QTEST_MAIN(TestFollowReference)
#include "tst_followreference.moc"
