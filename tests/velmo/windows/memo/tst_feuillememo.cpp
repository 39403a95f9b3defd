#include "tests/support/velmoprogram.h"

#include "common/core/dates.h"
#include "common/core/files.h"
#include "common/core/text.h"
#include "common/core/unattended.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QListView>
#include <QPlainTextEdit>
#include <QPrinterInfo>
#include <QTextBlock>
#include <QTreeView>

using namespace velmo;

// The editor and the viewer of a sheet.
class TestFeuilleMemo : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    const MemoItem &sheet() { return program->session().memo()->root()->child(0)->item(); }

    void selectSheet()
    {
        auto *tree = program->find<QTreeView>("ArbreMemo");
        tree->setCurrentIndex(tree->model()->index(0, 0, tree->model()->index(0, 0)));
    }

    // Opens the editor on the selected sheet.
    void edit(const std::function<void(QDialog &)> &act)
    {
        program->inDialog(act);
        QVERIFY(program->click("TexteFeuille"));
        QVERIFY(program->allDialogsMet());
    }

    void terminate()
    {
        setUnattended(true);
        program->session().saveUnattended();
        setUnattended(false);
    }

    QString text(const QString &name)
    {
        if (auto *line = program->find<QLineEdit>(name))
            return line->text();
        return editorText(*program->find<QPlainTextEdit>(name)->document());
    }

    void write(const QString &file, const QByteArray &bytes)
    {
        QVERIFY(writeFile(program->path(file), bytes));
    }

    // A double click on a word of a field, as a mouse does it.
    void doubleClick(const QString &name, const QString &word)
    {
        QWidget *target = program->find(name);
        QPoint place;
        if (auto *area = qobject_cast<QPlainTextEdit *>(target)) {
            const QTextCursor found = area->document()->find(word);
            QVERIFY(!found.isNull());
            QTextCursor inside(area->document());
            inside.setPosition(found.selectionStart() + 1);
            place = area->cursorRect(inside).center();
            target = area->viewport();
        } else {
            auto *line = static_cast<QLineEdit *>(target);
            line->setCursorPosition(int(line->text().indexOf(word)) + 1);
            place = line->inputMethodQuery(Qt::ImCursorRectangle).toRectF().center().toPoint();
        }
        QTest::mouseDClick(target, Qt::LeftButton, {}, place);
        QTest::mouseRelease(target, Qt::LeftButton, {}, place);
        QApplication::processEvents();
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        Options options;
        options.confirmClosing = false;
        program->session().setOptions(options);
        QVERIFY(program->session().create(Kind::Memo, program->path("NOTES.MMO")));
        MemoDocument &memo = *program->session().memo();
        memo.add(memo.root(),
            { "Lettre", true, {}, "Martin et Dupont", "[Dupont 98], [Martin 90]", "", "", "",
                "Un arbre\u00a0: le chêne\n\tou le hêtre" });
        QApplication::processEvents();
        selectSheet();
    }
    void cleanup() { program.reset(); }

    // --- The editor

    void onlyAnnulerDropsTheText_data()
    {
        QTest::addColumn<QString>("way");
        QTest::addColumn<bool>("keeps");
        QTest::newRow("the button") << "Fermer" << true;
        QTest::newRow("Esc on a button") << "Esc" << true;
        QTest::newRow("the frame's button") << "X" << true;
        QTest::newRow("cancelled") << "Annuler" << false;
    }
    void onlyAnnulerDropsTheText()
    {
        QFETCH(const QString, way);
        QFETCH(const bool, keeps);
        edit([&](QDialog &editor) {
            QVERIFY(program->fill("TextMemo", "Autre texte"));
            QTest::keyClick(program->find("TextMemo"), Qt::Key_Escape);
            QVERIFY(editor.isVisible());
            if (way == "X")
                editor.close();
            else if (way == "Esc") {
                QTest::keyClick(program->find("TextMemo"), Qt::Key_Tab, Qt::ControlModifier);
                QTest::keyClick(&editor, Qt::Key_Escape);
            } else
                QVERIFY(program->click("TextFeuilleMemo/" + way));
        });
        QVERIFY(sheet().texte.text() != "Autre texte");
        QCOMPARE(program->window().window(Kind::Memo)->hasPendingEntry(), keeps);
        edit([&](QDialog &) {
            QCOMPARE(text("TextMemo"), keeps ? "Autre texte" : "Un arbre\u00a0: le chêne\n\tou le hêtre");
            QVERIFY(program->click("TextFeuilleMemo/Modifier"));
        });
        QVERIFY(!program->window().window(Kind::Memo)->hasPendingEntry());
        QCOMPARE(sheet().texte.text() == "Autre texte", keeps);
    }

    void aTerminatedProgramSavesTheTextInTheEditor_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("kind");
        QTest::addColumn<QString>("saved");
        QTest::newRow("of a sheet") << "Lettre"
                                    << "OptionFeuille"
                                    << "Lettre";
        QTest::newRow("of a new one") << "Autre"
                                      << "OptionFeuille"
                                      << "Lettre Autre";
        QTest::newRow("of one whose name was emptied") << ""
                                                       << "OptionFeuille"
                                                       << "Lettre";
        QTest::newRow("of one that was given up for a node") << "Autre"
                                                             << "OptionNoeud"
                                                             << "Lettre Autre";
    }
    void aTerminatedProgramSavesTheTextInTheEditor()
    {
        QFETCH(QString, name);
        QFETCH(QString, kind);
        QVERIFY(program->fill("NomFeuille", name));
        edit([&](QDialog &editor) {
            QVERIFY(program->fill("TextMemo", "Autre texte"));
            if (kind == "OptionFeuille")
                terminate();
            editor.reject();
        });
        if (kind == "OptionNoeud") {
            QVERIFY(program->click(kind));
            terminate();
        }
        QVERIFY(program->fileText("NOTES.MMO").contains("Autre texte"));
        QStringList names;
        for (int i = 0; i < program->session().memo()->root()->childCount(); ++i)
            names << program->session().memo()->root()->child(i)->item().nom;
        QTEST(names.join(' '), "saved");
    }

    void aTerminatedProgramNamesTheSheetThatHasAText()
    {
        auto *tree = program->find<QTreeView>("ArbreMemo");
        tree->setCurrentIndex(tree->model()->index(0, 0));
        QVERIFY(program->click("OptionFeuille"));
        edit([&](QDialog &editor) {
            QVERIFY(program->fill("TextMemo", "Autre texte"));
            terminate();
            editor.reject();
        });
        const QString saved = program->fileText("NOTES.MMO");
        QVERIFY(saved.contains("Autre texte") && saved.contains("sans titre"));
    }

    // Two quick clicks, handled in one go. The main event loop runs the second one.
    void theMemoClosesAfterItsEditorHasReturned()
    {
        program->inDialog([&](QDialog &editor) {
            QVERIFY(program->fill("TextMemo", "Autre texte"));
            editor.reject();
            QVERIFY(program->click("MenuBaseFermer"));
        });
        program->host.answers = { Answer::Yes };
        QEventLoop programLoop;
        connect(&program->session(), &Session::closed, &programLoop, &QEventLoop::quit);
        QTimer::singleShot(5000, &programLoop, &QEventLoop::quit);
        QTimer::singleShot(0, this, [&] { program->click("TexteFeuille"); });
        programLoop.exec();
        QVERIFY(!program->session().memo());
        QVERIFY(readFile(program->path("NOTES.MMO"))->contains("Autre texte"));
    }

    void aFileIsOneStepForUndo_data()
    {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("loaded");
        const QString before = "Un arbre\u00a0: le chêne\n\tou le hêtre";
        QTest::newRow("text") << "a.txt" << QByteArray("\xc9t\xe9\r\nHiver\r\n") << "Été\nHiver";
        QTest::newRow("RTF") << "a.final.RTF" << QByteArray("{\\rtf1\\ansi \\'c9t\\'e9\\par Hiver}")
                             << "Été\nHiver";
        QTest::newRow("empty") << "vide.txt" << QByteArray() << before;
        QTest::newRow("no RTF at all") << "faux.rtf" << QByteArray("Bonjour") << before;
        QTest::newRow("a picture") << "faux.txt" << QByteArray("\xff\xd8\xff\xe0\0\x10JFIF", 10) << before;
        QTest::newRow("UTF-16") << "a.txt" << QByteArray("\xff\xfe\xc9\0t\0\xe9\0", 8) << "Été";
    }
    void aFileIsOneStepForUndo()
    {
        QFETCH(const QString, file);
        QFETCH(const QByteArray, bytes);
        QFETCH(const QString, loaded);
        write(file, bytes);
        write("a.txt.bak", "autre");
        const QStringList files = QDir(program->host.folder.path()).entryList(QDir::Files);
        program->host.files = { program->path(file), "" };
        program->host.answers = { Answer::No, Answer::Yes, Answer::Yes };
        edit([&](QDialog &editor) {
            const QString before = text("TextMemo");
            QVERIFY(program->click("Charger")); // refused
            QCOMPARE(text("TextMemo"), before);
            QCOMPARE(program->host.enterAnswers, Answer::No);
            QVERIFY(program->click("Charger"));
            QCOMPARE(text("TextMemo"), loaded);
            QCOMPARE(program->host.errors.size(), file.startsWith("faux") ? 1 : 0);
            if (loaded != before) {
                QTest::keyClick(program->find("TextMemo"), Qt::Key_Z, Qt::ControlModifier);
                QCOMPARE(text("TextMemo"), before);
            }
            QVERIFY(program->click("Charger")); // cancelled
            QCOMPARE(text("TextMemo"), before);
            editor.close();
        });
        QCOMPARE(QDir(program->host.folder.path()).entryList(QDir::Files), files);
        QVERIFY(!program->window().window(Kind::Memo)->hasPendingEntry());
    }

    void ctrlTabLeavesTheTextBesideOtherDocuments()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("A.BIB")));
        QVERIFY(program->click("OptionMemo"));
        edit([this](QDialog &editor) {
            QTest::keyClick(program->find("TextMemo"), Qt::Key_Tab, Qt::ControlModifier);
            QCOMPARE(editor.focusWidget()->objectName(), "Modifier");
        });
    }

    void dateTimeAndLinkedFiles()
    {
        program->host.files = { program->path("mer.bmp"), "" };
        edit([&](QDialog &editor) {
            auto *area = program->find<QPlainTextEdit>("TextMemo");
            QVERIFY(program->fill("TextMemo", "abc"));
            QTextCursor selection = area->textCursor();
            selection.setPosition(1, QTextCursor::KeepAnchor);
            area->setTextCursor(selection);
            QVERIFY(program->click("LaDate"));
            QCOMPARE(text("TextMemo"), "a " + sDateDuJour() + " bc"); // what was selected stays
            QVERIFY(program->click("lHeure"));
            const QRegularExpression time("/\\d{4}  ([01]\\d|2[0-3]):[0-5]\\d bc$");
            QVERIFY2(text("TextMemo").contains(time), qPrintable(text("TextMemo")));

            QVERIFY(program->click("FichierImage"));
            QVERIFY(program->click("FichierImage")); // cancelled
            QCOMPARE(text("T_Image"), program->path("mer.bmp"));
            QCOMPARE(program->host.fileQuestions.last().proposed, program->path("mer.bmp"));
            QVERIFY(program->click("VoirImage"));
            QCOMPARE(
                program->host.messages, { "Le fichier <" + program->path("mer.bmp") + "> est inexistant" });
            editor.close();
        });
    }

    void referencesOfTheOpenBibliography()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("REFS.BIB")));
        BiblioDocument &biblio = *program->session().biblio();
        biblio.add({ .theme = "Voile", .reference = "[Petit 01]", .auteurs = "Petit", .titre = "Le vent" });
        edit([&](QDialog &editor) {
            QCOMPARE(program->find<QComboBox>("TextFeuilleMemo/ListeTheme")->currentText(), "Voile");
            auto *list = program->find<QListView>("TextFeuilleMemo/ListeReference");
            const QModelIndex first = list->model()->index(0, 0);
            QCOMPARE(first.data(), "[Petit 01]   Le vent");
            for (int i = 0; i < 2; ++i)
                QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualRect(first).center());
            QCOMPARE(text("TextFeuilleMemo/TextReference"), "[Dupont 98], [Martin 90] [Petit 01] [Petit 01]");
            editor.close();
        });
    }

    void aLargeThemeIsListedAfterTheEditorHasOpened()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("A.BIB")));
        std::vector<ReferenceBiblio> references{ { .theme = "Art", .reference = "[Seul]", .titre = "t" } };
        for (int i = 16000; i >= 10000; --i)
            references.push_back({ .theme = "Mer", .reference = QString("[%1]").arg(i), .titre = "t" });
        program->session().biblio()->replaceAll(references);
        edit([&](QDialog &) {
            const QAbstractItemModel *list
                = program->find<QListView>("TextFeuilleMemo/ListeReference")->model();
            QTRY_COMPARE(list->rowCount(), 6001);
            QCOMPARE(list->index(0, 0).data(), "[10000]   t");
            auto *themes = program->find<QComboBox>("TextFeuilleMemo/ListeTheme");
            for (const char *theme : { "Art", "Mer", "Art" }) // the late result is not for this one
                themes->setCurrentText(theme);
            QTest::qWait(300);
            QCOMPARE(list->rowCount(), 1);
        });
    }

    // --- The viewer

    void aDoubleClickTakesAWholeName()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("A.BIB")));
        program->session().biblio()->add({ .auteurs = "Lévi-Strauss", .titre = "Tropiques" });
        program->session().biblio()->add({ .auteurs = "Strauss", .titre = "Valses" });
        QVERIFY(program->click("OptionMemo"));
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        program->find<QLineEdit>("ConsultFeuilleMemo/TextAuteur")->setText("Lévi-Strauss");
        doubleClick("ConsultFeuilleMemo/TextAuteur", "Strauss");
        QVERIFY(text("DefinitionMot").contains("Tropiques"));
        QVERIFY(!text("DefinitionMot").contains("Valses"));
    }

    void theButtonLooksUpWhatIsSelectedInALine()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("A.BIB")));
        program->session().biblio()->add({ .auteurs = "Martin", .titre = "Tropiques" });
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        auto *author = program->find<QLineEdit>("ConsultFeuilleMemo/TextAuteur");
        author->setFocus();
        QTRY_VERIFY(author->hasFocus());
        author->setSelection(0, 6);
        QTest::mouseClick(program->find("CheckPrecis"), Qt::LeftButton);
        QTest::mouseClick(program->find("ConsultFeuilleMemo/chercher"), Qt::LeftButton);
        QVERIFY(text("DefinitionMot").contains("Tropiques"));
    }

    void lookingUpWhatIsClicked_data()
    {
        QTest::addColumn<QString>("field");
        QTest::addColumn<QString>("word");
        QTest::addColumn<bool>("precis");
        QTest::addColumn<QStringList>("found"); // titles and definitions that show; none: a message instead
        QTest::newRow("author") << "TextAuteur"
                                << "Dupont" << false << QStringList({ "Les vagues", "Le sel" });
        QTest::newRow("exact author") << "TextAuteur"
                                      << "Dupont" << true << QStringList("Les vagues");
        QTest::newRow("key") << "TextReference"
                             << "Dupont" << false << QStringList("Les vagues");
        QTest::newRow("exact key") << "TextReference"
                                   << "98" << true << QStringList("Les vagues");
        QTest::newRow("missing key") << "TextReference"
                                     << "Martin" << true << QStringList();
        QTest::newRow("word") << "TextMemo"
                              << "arbre" << false << QStringList({ "Grande plante", "Il en a les fruits" });
        QTest::newRow("exact word") << "TextMemo"
                                    << "arbre" << true << QStringList("Grande plante");
    }
    void lookingUpWhatIsClicked()
    {
        QFETCH(const QString, field);
        QFETCH(const QString, word);
        QFETCH(const bool, precis);
        QFETCH(const QStringList, found);
        QVERIFY(program->session().create(Kind::Biblio, program->path("REFS.BIB")));
        BiblioDocument &biblio = *program->session().biblio();
        biblio.add(
            { .theme = "Mer", .reference = "[Dupont 98]", .auteurs = "Dupont", .titre = "Les vagues" });
        biblio.add(
            { .theme = "Mer", .reference = "[Durand 97]", .auteurs = "Durand, Dupont", .titre = "Le sel" });
        QVERIFY(program->session().create(Kind::Glossaire, program->path("MOTS.GLO")));
        program->session().glossaire()->add({ "arbre", "Grande plante", "Divers" });
        program->session().glossaire()->add({ "arbre fruitier", "Il en a les fruits", "Divers" });
        selectSheet();
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);

        program->find<QCheckBox>("CheckPrecis")->setChecked(precis);
        doubleClick("ConsultFeuilleMemo/" + field, word);
        const QString shown = text("DefinitionMot");
        for (const QString &expected : found)
            QVERIFY2(shown.contains(expected), qPrintable(shown));
        const QStringList all{ "Les vagues", "Le sel", "Grande plante", "Il en a les fruits" };
        for (const QString &other : all)
            QVERIFY2(found.contains(other) || !shown.contains(other), qPrintable(shown));
        QCOMPARE(program->host.messages.size(), found.isEmpty() ? 1 : 0);
        // A key is also shown where the reference stands.
        if (field == "TextReference" && !found.isEmpty())
            QCOMPARE(program->find<QLineEdit>("BiblioForm/TextTitre")->text(), "Les vagues");
    }

    void aReferenceNotShownLeavesTheKeyboardInTheMemo()
    {
        QVERIFY(program->session().create(Kind::Biblio, program->path("REFS.BIB")));
        program->session().biblio()->add(
            { .theme = "Mer", .reference = "[Dupont 98]", .auteurs = "Dupont", .titre = "Les vagues" });
        program->find("BiblioForm/TextTitre")->setFocus();
        QTest::keyClicks(program->find("BiblioForm/TextTitre"), "Le sel");
        QWidget *tree = program->find("ArbreMemo");
        tree->setFocus();
        selectSheet();
        QTest::keyClick(tree, Qt::Key_Space);
        program->host.answers = { Answer::No };
        doubleClick("ConsultFeuilleMemo/TextReference", "Dupont");
        QVERIFY(program->host.answers.isEmpty());
        QCOMPARE(tree->window()->focusWidget(), tree);
    }

    void theViewerPrintsWhatItShows()
    {
        if (!QPrinterInfo::availablePrinterNames().isEmpty())
            QSKIP("this machine has a printer");
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        QVERIFY(program->fill("ConsultFeuilleMemo/TextMemo", QString("Une ligne\n").repeated(100)));
        program->host.files = { "", program->path("feuille.pdf") };
        QVERIFY(program->click("ConsultFeuilleMemo/Imprimer")); // and cancels
        QVERIFY(!FileExists(program->path("feuille.pdf")));
        QVERIFY(program->click("ConsultFeuilleMemo/Imprimer"));
        QCOMPARE(readFile(program->path("feuille.pdf"))->count("/Type /Page\n"), 2);
        QVERIFY(program->click("ConsultFeuilleMemo/Fermer"));

        MemoDocument &memo = *program->session().memo();
        memo.add(memo.root(), { "A vide", true }); // the first in the tree
        selectSheet();
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        QVERIFY(!program->find("ConsultFeuilleMemo/Imprimer")->isEnabled());
    }

    void theViewerShowsTheTextThatWasSearched()
    {
        program->host.inputs = { "HÊTRE" };
        QVERIFY(program->click("MenuMemoChercher"));
        selectSheet();
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        auto *area = program->find<QPlainTextEdit>("ConsultFeuilleMemo/TextMemo");
        QCOMPARE(area->textCursor().selectedText(), "hêtre");
        QVERIFY(program->fill("ConsultFeuilleMemo/TextMemo", "Griffonnage"));
        QVERIFY(program->click("ConsultFeuilleMemo/Fermer"));
        QVERIFY(!program->window().window(Kind::Memo)->hasPendingEntry());
        QVERIFY(!program->session().memo()->root()->child(0)->item().texte.text().contains("Griff"));
    }
};

QTEST_MAIN(TestFeuilleMemo)
#include "tst_feuillememo.moc"
