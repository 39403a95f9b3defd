#include "common/gui/application/application.h"
#include "common/gui/widgets/recordview.h"
#include "tests/support/velmoprogram.h"
#include "velmo/windows/bibliography/biblioform.h"

#include <QClipboard>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QWheelEvent>

using namespace velmo;

class tst_BiblioForm : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_program.reset(); }

    void aDayWithReferences();
    void nothingTypedIsDropped();
    void deletingAsksAboutWhatWasTyped_data();
    void deletingAsksAboutWhatWasTyped();
    void aTypedThemeServesTheNextReferenceToo();
    void aDoubleClickAddsOnce();
    void anotherThemeKeepsTheFields();
    void aTypedThemeStays_data();
    void aTypedThemeStays();
    void whatWasGivenUpIsNoNewReference();
    void theWheelChangesNoModel();
    void closingAppliesWhatWasTyped();
    void closingNeverOverwritesAnotherWork();
    void refusalsChangeNothing();
    void keyStaysWithItsSource();
    void aPastedLineEndIsABlank();
    void whatAFileBringsStays();
    void descriptionIsLimitedForTyping();
    void typedTextKeepsItsLetters();
    void authorsAreProposed();
    void keywordsHaveALineOfTheirOwn();
    void themeCommands();
    void copies();
    void doubleClickDefines();
    void whatWasLookedUpTakesNoText();

private:
    void open(const QByteArray &references);
    void add(const QString &author, const QString &title, const QString &year);
    void choose(const QString &entry);
    void chooseTheme(const QString &theme);
    QStringList listed();
    QString text(const QString &field);
    BiblioDocument &biblio() { return *m_program->session().biblio(); }
    TestHost &host() { return m_program->host; }

    std::unique_ptr<Program> m_program;
};

void tst_BiblioForm::init()
{
    m_program = std::make_unique<Program>();
    m_program->session().setActiveKind(Kind::Biblio);
}

void tst_BiblioForm::open(const QByteArray &references)
{
    QFile file(m_program->path("essai.BIB"));
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(references);
    file.close();
    QVERIFY(m_program->session().open(Kind::Biblio, file.fileName()));
}

void tst_BiblioForm::add(const QString &author, const QString &title, const QString &year)
{
    QVERIFY(m_program->fill("TextAuteur", author));
    QVERIFY(m_program->fill("TextTitre", title));
    QVERIFY(m_program->fill("MaskedAnnee", year));
    QVERIFY(m_program->click("AjoutBiblio"));
}

void tst_BiblioForm::choose(const QString &entry)
{
    auto *list = m_program->find<RecordView>("ListBibliographique");
    const int row = int(listed().indexOf(entry));
    QVERIFY2(row >= 0, qPrintable(listed().join("; ")));
    const QRect place = list->visualRect(list->model()->index(row, 0));
    QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, place.center());
    QApplication::processEvents();
}

void tst_BiblioForm::chooseTheme(const QString &theme)
{
    auto *box = m_program->find<QComboBox>("ListeTheme");
    box->setCurrentIndex(box->findText(theme));
    emit box->activated(box->currentIndex());
}

QStringList tst_BiblioForm::listed()
{
    const auto *model = m_program->find<RecordView>("ListBibliographique")->model();
    QStringList entries;
    for (int row = 0; row < model->rowCount(); ++row)
        entries << model->index(row, 0).data().toString();
    return entries;
}

QString tst_BiblioForm::text(const QString &field)
{
    if (const auto *box = m_program->find<QComboBox>(field))
        return box->currentText();
    if (const auto *edit = m_program->find<QLineEdit>(field))
        return edit->text();
    if (const auto *label = m_program->find<QLabel>(field))
        return label->text();
    return m_program->find<QPlainTextEdit>(field)->toPlainText();
}

void tst_BiblioForm::aDayWithReferences()
{
    host().files << m_program->path("jour.BIB");
    QVERIFY(m_program->click("MenuBaseNouvelle"));
    QCOMPARE(text("ListeTheme"), "Divers");

    add("Dupont, Jean", "Histoire de la mer", "1998");
    QCOMPARE(listed(), { "[Dupont 98]   Histoire de la mer" });
    QCOMPARE(text("TextAuteur"), "");
    add("Dupont, Jean", "Été", "1998");
    QCOMPARE(listed(), QStringList({ "[Dupont 98a]   Histoire de la mer", "[Dupont 98b]   Été" }));
    QVERIFY(m_program->fill("ListeTheme", "Océans"));
    add("Martin", "Vagues", "2003");
    QCOMPARE(text("ListeTheme"), "Océans");
    QCOMPARE(text("NombreTheme") + text("NombreRef"), "21");

    // Another theme typed over its own moves a reference there; the one that stays alone keeps its letter.
    chooseTheme("Divers");
    choose("[Dupont 98b]   Été");
    QVERIFY(m_program->fill("ListeTheme", "Océans"));
    QVERIFY(m_program->fill("TextTitre", "Étés"));
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(listed(), QStringList({ "[Dupont 98b]   Étés", "[Martin 03]   Vagues" }));

    QVERIFY(m_program->click("MenuBaseSauver"));
    choose("[Martin 03]   Vagues");
    host().answers << Answer::Yes;
    QTest::keyClick(m_program->find("ListBibliographique"), Qt::Key_Delete);
    QCOMPARE(host().questions.last(),
        "Confirmez-vous la suppression  de la référence <[Martin 03]> du thème <Océans> ?");
    QCOMPARE(listed(), { "[Dupont 98b]   Étés" });
    QCOMPARE(text("NombreRef"), "1");
    QCOMPARE(text("Msg"), ""); // the deletion is not saved

    QVERIFY(m_program->click("MenuBaseSauver"));
    Options options = m_program->session().options();
    options.reopenLastFiles = true;
    m_program->session().setOptions(options);
    QVERIFY(m_program->restart());
    QCOMPARE(text("ListeTheme"), "Océans");
    QCOMPARE(listed(), { "[Dupont 98b]   Étés" });
    QCOMPARE(host().errors, {});
}

const QByteArray deuxThemes = "une_ref_bibliographie\nle_sujet Art\nla_reference [Un 01]\nl_auteur Un\n"
                              "le_titre A\nl_annee 2001\n"
                              "une_ref_bibliographie\nle_sujet Art\nla_reference [Deux 02]\nl_auteur Deux\n"
                              "le_titre B\nl_annee 2002\n"
                              "une_ref_bibliographie\nle_sujet Mer\nla_reference [Un 01]\nl_auteur Un\n"
                              "le_titre C\nl_annee 2001\n";

void tst_BiblioForm::nothingTypedIsDropped()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextTitre", "Autre"));
    for (const Answer answer : { Answer::No, Answer::Cancel }) {
        host().answers << answer << answer;
        choose("[Deux 02]   B");
        QCOMPARE(text("TextTitre"), "Autre");
        QVERIFY(host().questions.last().startsWith("Attention vous sélectionnez d'une nouvelle référence"));
        chooseTheme("Mer");
        QCOMPARE(text("ListeTheme"), "Art");
        QCOMPARE(host().questions.last(),
            "La saisie en cours n'a pas été validée. Souhaitez-vous tout de même continuer ?");
    }
    QCOMPARE(host().questions.size(), 4);
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(listed(), QStringList({ "[Deux 02]   B", "[Un 01]   Autre" }));

    QVERIFY(m_program->fill("TextTitre", "Perdu"));
    host().answers << Answer::Yes;
    choose("[Deux 02]   B");
    QCOMPARE(text("TextTitre"), "B");
    choose("[Un 01]   Autre"); // nothing typed, no question
    choose("[Un 01]   Autre");
    QCOMPARE(host().questions.size(), 5);

    // The selected one shows again what is stored.
    QVERIFY(m_program->fill("TextTitre", "Faute") && m_program->fill("ListeTheme", "Faute"));
    host().answers << Answer::No << Answer::Yes;
    choose("[Un 01]   Autre");
    QCOMPARE(text("TextTitre") + text("ListeTheme"), "FauteFaute");
    choose("[Un 01]   Autre");
    QCOMPARE(text("TextTitre") + text("ListeTheme"), "AutreArt");
    QCOMPARE(host().questions.size(), 7);

    // A new reference follows into the theme that is chosen for it.
    QVERIFY(m_program->click("MenuBiblioNouvelleRef"));
    QVERIFY(m_program->fill("TextAuteur", "Deux"));
    QVERIFY(m_program->fill("TextTitre", "D"));
    QVERIFY(m_program->fill("MaskedAnnee", "2002"));
    QVERIFY(m_program->fill("TextVolume", "3"));
    QCOMPARE(text("TextRef"), "[Deux 02b]");
    chooseTheme("Mer");
    QCOMPARE(text("TextRef"), "[Deux 02]");
    QVERIFY(m_program->click("AjoutBiblio"));
    QCOMPARE(listed(), QStringList({ "[Deux 02]   D", "[Un 01]   C" }));
    QCOMPARE(host().questions.size(), 7);
}

void tst_BiblioForm::aTypedThemeServesTheNextReferenceToo()
{
    open("une_ref_bibliographie\nle_sujet Art\nl_auteur Un\nle_titre A\n");
    QVERIFY(m_program->fill("ListeTheme", "Mer"));
    QVERIFY(m_program->click("MenuBiblioNouvelleRef"));
    QVERIFY(m_program->fill("TextAuteur", "Deux") && m_program->fill("TextTitre", "B"));
    QVERIFY(m_program->click("AjoutBiblio"));
    QCOMPARE(biblio().themes(), QStringList({ "Art", "Mer" }));
}

void tst_BiblioForm::aDoubleClickAddsOnce()
{
    open({});
    QVERIFY(m_program->fill("TextTitre", "Les Misérables"));
    auto *button = m_program->find<QAbstractButton>("AjoutBiblio");
    QTest::mouseClick(button, Qt::LeftButton);
    QCOMPARE(host().messages, { "Vous devez saisir le nom de l'auteur ou le nom de la norme." });
    host().messages.clear();
    QTest::keyClicks(QApplication::focusWidget(), "Hugo");
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    QCOMPARE(listed().size(), 1);
    QCOMPARE(host().messages, QStringList()); // that the next entry is empty
    QTest::keyClicks(QApplication::focusWidget(), "Victor Hugo");
    QCOMPARE(text("TextAuteur"), "Victor Hugo");
}

void tst_BiblioForm::deletingAsksAboutWhatWasTyped_data()
{
    QTest::addColumn<QString>("command");
    QTest::newRow("a reference") << "SupprimeBiblio";
    QTest::newRow("a theme") << "MenuBiblioSupprimeTheme";
}

void tst_BiblioForm::deletingAsksAboutWhatWasTyped()
{
    QFETCH(const QString, command);
    open(deuxThemes);
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextTitre", "Nouveau"));
    host().answers << Answer::No << Answer::Yes << Answer::No << Answer::Yes << Answer::Yes;
    QVERIFY(m_program->click(command));
    QCOMPARE(host().questions.size(), 1);
    QVERIFY(m_program->click(command)); // the entry may go, the record shall stay: both do
    QCOMPARE(host().questions.size(), 3);
    QCOMPARE(text("TextTitre"), "Nouveau");
    QCOMPARE(biblio().count(), 3);
    QVERIFY(m_program->click(command));
    QCOMPARE(text("TextTitre"), "");
    QVERIFY(!biblio().find("[Un 01]", "Art"));
}

void tst_BiblioForm::aTypedThemeStays_data()
{
    QTest::addColumn<QString>("chosen");
    QTest::addColumn<QString>("command");
    QTest::newRow("a new reference, another theme renamed") << ""
                                                            << "MenuBiblioRenommeTheme";
    QTest::newRow("a new reference, another theme deleted") << ""
                                                            << "MenuBiblioSupprimeTheme";
    QTest::newRow("a new reference, a bibliography inserted") << ""
                                                              << "";
    QTest::newRow("a stored reference, its theme renamed") << "[Un 01]   A"
                                                           << "MenuBiblioRenommeTheme";
}

void tst_BiblioForm::aTypedThemeStays()
{
    QFETCH(const QString, chosen);
    QFETCH(const QString, command);
    open(deuxThemes);
    if (!chosen.isEmpty())
        choose(chosen);
    QVERIFY(m_program->fill("ListeTheme", "Romans"));
    host().inputs << "Peinture";
    host().answers << Answer::Yes;
    QVERIFY(command.isEmpty() ? bool(biblio().insert(m_program->path("essai.BIB"), {}))
                              : m_program->click(command));
    QCOMPARE(text("ListeTheme"), "Romans");
    QVERIFY(m_program->fill("TextAuteur", "Trois"));
    QVERIFY(m_program->fill("TextTitre", "Z"));
    QVERIFY(m_program->click(chosen.isEmpty() ? "AjoutBiblio" : "ModifBiblio"));
    QCOMPARE(biblio().referenceCount("Romans"), 1);
}

void tst_BiblioForm::whatWasGivenUpIsNoNewReference()
{
    open(deuxThemes + "une_ref_bibliographie\nle_sujet Mer\nla_reference [Un 02]\nl_auteur Un\nle_titre D\n");
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("MaskedAnnee", "2002") && m_program->fill("TextTitre", "Perdu"));
    QCOMPARE(text("TextRef"), "[Un 02]");
    host().answers << Answer::Yes << Answer::Yes; // to the new theme, and to closing
    chooseTheme("Mer");
    QCOMPARE(text("TextRef"), "[Un 02b]"); // the other one is taken there
    QVERIFY(m_program->session().close(Kind::Biblio));
    QCOMPARE(host().questions.last(), "Confirmez-vous la fermeture de la Base ?");
}

void tst_BiblioForm::theWheelChangesNoModel()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    const QString modele = text("ListeModele");
    QWidget *titre = m_program->find("TextTitre");
    titre->setFocus();
    for (const int way : { -120, 120 }) {
        QWheelEvent turn({ 5, 5 }, { 5, 5 }, {}, { 0, way }, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&turn); // the mouse's own also moves the focus
        qApp->notify(m_program->find("ListeModele"), &turn);
        QCOMPARE(text("ListeModele"), modele);
        QCOMPARE(QApplication::focusWidget(), titre); // where the next letters go
    }
}

void tst_BiblioForm::anotherThemeKeepsTheFields()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    chooseTheme("Mer");
    QCOMPARE(listed(), { "[Un 01]   C" });
    QCOMPARE(text("TextTitre") + text("ListeTheme"), "AMer");
    QVERIFY(!m_program->click("ModifBiblio") && !m_program->click("SupprimeBiblio"));
    QVERIFY(!m_program->window().window(Kind::Biblio)->hasPendingEntry());
    QVERIFY(m_program->click("AjoutBiblio"));
    QCOMPARE(listed(), QStringList({ "[Un 01a]   C", "[Un 01b]   A" }));
    chooseTheme("Art");
    QCOMPARE(listed(), QStringList({ "[Deux 02]   B", "[Un 01]   A" })); // nothing has moved
    QCOMPARE(host().questions, {});

    choose("[Deux 02]   B");
    chooseTheme("Mer");
    QVERIFY(m_program->fill("TextVolume", "3"));
    choose("[Un 01a]   C");
    QCOMPARE(host().questions.size(), 1);
    QCOMPARE(text("TextTitre") + text("TextVolume"), "B3");
}

void tst_BiblioForm::closingAppliesWhatWasTyped()
{
    open(deuxThemes);
    Options options = m_program->session().options();
    options.confirmClosing = false;
    m_program->session().setOptions(options);
    const QString path = m_program->session().biblio()->path();
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextTitre", ""));
    host().answers << Answer::Yes;
    QVERIFY(!m_program->session().close(Kind::Biblio)); // no title: refused, and still open
    QCOMPARE(host().messages, { "Vous devez saisir obligatoirement le titre de la référence." });
    QVERIFY(m_program->fill("TextTitre", "Changé"));
    host().answers << Answer::Yes;
    QVERIFY(m_program->session().close(Kind::Biblio));

    QVERIFY(m_program->session().open(Kind::Biblio, path));
    chooseTheme("Mer");
    QVERIFY(m_program->session().close(Kind::Biblio));
    QVERIFY(m_program->session().open(Kind::Biblio, path));
    QCOMPARE(text("ListeTheme"), "Mer");
    QCOMPARE(listed(), { "[Un 01]   C" });
    chooseTheme("Art");
    QCOMPARE(listed(), QStringList({ "[Deux 02]   B", "[Un 01a]   A", "[Un 01b]   Changé" }));
}

void tst_BiblioForm::closingNeverOverwritesAnotherWork()
{
    const QString path = m_program->path("essai.BIB");
    QVERIFY(m_program->session().create(Kind::Biblio, path));
    add("Hugo", "Odes", "1822");
    for (const QString field : { "TextPays", "TextAuteur", "TextTitre" }) {
        choose(listed().filter("[Hugo").first());
        QVERIFY(m_program->fill(field, "Autre"));
        host().answers = { Answer::Yes, Answer::Yes }; // close, save
        QVERIFY(m_program->session().close(Kind::Biblio));
        QVERIFY(m_program->session().open(Kind::Biblio, path));
    }
    QStringList works;
    biblio().forEach([&](RecordId, const ReferenceBiblio &one) {
        works << one.auteurs + ' ' + one.titre + ' ' + one.pays;
    });
    QCOMPARE(works, QStringList({ "Hugo Odes Autre", "Autre Odes Autre", "Hugo Autre Autre" }));
}

void tst_BiblioForm::refusalsChangeNothing()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextAuteur", ""));
    for (const QString button : { "AjoutBiblio", "ModifBiblio" }) {
        QVERIFY(m_program->click(button));
        QCOMPARE(host().messages.takeLast(), "Vous devez saisir le nom de l'auteur ou le nom de la norme.");
    }
    host().answers << Answer::No;
    QVERIFY(m_program->click("SupprimeBiblio"));
    QCOMPARE(text("TextTitre"), "A");
    QVERIFY(!biblio().isModified());
    QCOMPARE(biblio().count(), 3);

    // A key that another reference has gives way to one that is free; its own is no clash.
    QVERIFY(m_program->fill("TextAuteur", "Un"));
    QVERIFY(m_program->fill("TextRef", "[Deux 02]"));
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(listed(), QStringList({ "[Deux 02]   B", "[Un 01]   A" }));
}

void tst_BiblioForm::keyStaysWithItsSource()
{
    open("une_ref_bibliographie\nle_sujet Art\nla_reference [Mon livre]\nl_auteur Un\nle_titre A\nl_annee "
         "2001\n");
    choose("[Mon livre]   A");
    for (const QString field : { "TextAuteur", "TextNorme", "MaskedAnnee", "TextTitre" })
        m_program->find(field)->setFocus();
    QCOMPARE(text("TextRef"), "[Mon livre]");
    for (const QString key : { "[Mon autre livre]", "[Mon livre]" }) { // as just typed, and as stored
        QVERIFY(m_program->fill("TextRef", key));
        QVERIFY(m_program->fill("TextAuteur", text("TextAuteur").toUpper() + " ; Deux, Arlette"));
        m_program->find("TextTitre")->setFocus();
        QCOMPARE(text("TextRef"), key);
    }
    QVERIFY(m_program->fill("MaskedAnnee", "2005"));
    QTest::keyClick(m_program->find("MaskedAnnee"), Qt::Key_Return);
    QCOMPARE(text("TextRef"), "[UN 05]");
    QVERIFY(m_program->find("TextRef")->hasFocus());
    for (const QString author : { "farge", "Farge" }) { // a key that nothing cites yet is corrected with it
        QVERIFY(m_program->fill("TextAuteur", author));
        m_program->find("TextTitre")->setFocus();
        QCOMPARE(text("TextRef"), "[" + author + " 05]");
    }
}

void tst_BiblioForm::aPastedLineEndIsABlank()
{
    open({});
    m_program->find<QComboBox>("TextAuteur")->setEditText("Dupont\n");
    QVERIFY(m_program->fill("MaskedAnnee", "1998"));
    QVERIFY(m_program->fill("TextTitre", "L'eau"));
    QVERIFY(m_program->click("AjoutBiblio"));
    QCOMPARE(listed(), QStringList("[Dupont 98]   L'eau"));
}

void tst_BiblioForm::whatAFileBringsStays()
{
    const QString description = QString(300, 'x') + "fin";
    open("une_ref_bibliographie\nle_sujet Art\nla_reference [Un 01]\nl_auteur Un\nle_titre A\n"
         "l_annee 2001-2003\nModele_applicable Ailleurs\nla_description "
        + description.toUtf8() + "\n");
    choose("[Un 01]   A");
    QCOMPARE(text("TextDescription"), description);
    QTest::keyClick(m_program->find("MaskedAnnee"), Qt::Key_Return); // goes on, whatever the year
    QVERIFY(m_program->find("TextRef")->hasFocus());
    QVERIFY(m_program->fill("TextTitre", "B"));
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(host().messages, {});
    biblio().forEach([&](RecordId, const ReferenceBiblio &reference) {
        QCOMPARE(reference.titre, "B");
        QCOMPARE(reference.reference, "[Un 01]");
        QCOMPARE(reference.annee, "2001-2003");
        QCOMPARE(reference.modele, "Ailleurs");
        QCOMPARE(reference.description, description);
    });
}

void tst_BiblioForm::descriptionIsLimitedForTyping()
{
    open(deuxThemes);
    auto *field = m_program->find<QPlainTextEdit>("TextDescription");
    QApplication::clipboard()->setText(QString(254, 'a') + "bcd");
    field->paste();
    QCOMPARE(text("TextDescription"), QString(254, 'a') + "b");
    // What is typed in the middle does not push the end out.
    field->moveCursor(QTextCursor::Start);
    QTest::keyClick(field, 'z');
    QCOMPARE(text("TextDescription"), QString(254, 'a') + "b");
    QCOMPARE(host().messages.size(), 2);
    QCOMPARE(host().messages.last(),
        "Nombre de caractères maximum atteint, insertion d'un nouveau caractère impossible.");
    for (int step = 0; step < 10; ++step)
        QTest::keyClick(field, Qt::Key_Z, Qt::ControlModifier);
    QCOMPARE(text("TextDescription"), "");
    QCOMPARE(host().messages.size(), 2);
}

// Qt's own choice box would complete it to the entry "Un".
void tst_BiblioForm::typedTextKeepsItsLetters()
{
    open(deuxThemes);
    auto *authors = m_program->find<QComboBox>("TextAuteur");
    authors->showPopup();
    authors->hidePopup();
    QCOMPARE(authors->count(), 2);
    QVERIFY(m_program->fill("TextAuteur", "U"));
    m_program->find("TextTitre")->setFocus();
    QCOMPARE(text("TextAuteur"), "U");
}

void tst_BiblioForm::authorsAreProposed()
{
    open("une_ref_bibliographie\nl_auteur Zola\nle_titre Nana\n");
    add("Éluard", "Liberté", "1942");
    const auto proposed = [this](bool fromTheFile) {
        m_program->session().setOptions({ .fillChoiceLists = fromTheFile });
        auto *box = m_program->find<QComboBox>("TextAuteur");
        QTest::keyClick(box, Qt::Key_Down);
        QStringList entries;
        for (int row = 0; row < box->count(); ++row)
            entries << box->itemText(row);
        return entries.join(' ');
    };
    QCOMPARE(proposed(false), "Éluard");
    QCOMPARE(proposed(true), "Éluard Zola");
}

void tst_BiblioForm::keywordsHaveALineOfTheirOwn()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    host().inputs << "mer, vent" << std::nullopt; // the second is cancelled
    QVERIFY(m_program->click("SaisieMotsCles") && m_program->click("SaisieMotsCles"));
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(biblio().reference(*biblio().find("[Un 01]", "Art")).motsCles, "mer, vent");
}

void tst_BiblioForm::themeCommands()
{
    open(deuxThemes);
    host().inputs << "  ";
    QVERIFY(m_program->click("MenuBiblioRenommeTheme"));
    QCOMPARE(host().messages.size(), 1);
    host().inputs << "Mer"
                  << "Mer";
    host().answers << Answer::No << Answer::Yes;
    QVERIFY(m_program->click("MenuBiblioRenommeTheme"));
    QCOMPARE(biblio().themes(), QStringList({ "Art", "Mer" }));
    QCOMPARE(host().enterAnswers, Answer::No);
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextVolume", "7"));
    QVERIFY(m_program->click("MenuBiblioRenommeTheme"));
    QCOMPARE(text("ListeTheme"), "Mer");
    QCOMPARE(listed().size(), 3);
    // What was being typed is still there, and goes to the same reference.
    QVERIFY(m_program->click("ModifBiblio"));
    QCOMPARE(text("TextTitre") + text("TextVolume"), "A7");
    QCOMPARE(biblio().count(), 3);

    host().answers << Answer::Yes;
    QVERIFY(m_program->click("MenuBiblioSupprimeTheme"));
    QCOMPARE(host().questions.last(),
        "Confirmez-vous la suppression  du Thème <Mer> avec toutes ces références associées ?");
    QVERIFY(biblio().isEmpty());
    QCOMPARE(text("ListeTheme") + text("TextTitre"), "");
    QVERIFY(!m_program->click("MenuBiblioSupprimeTheme"));
    add("Trois", "Après", "");
    QCOMPARE(listed(), { "[Trois]   Après" });
}

void tst_BiblioForm::copies()
{
    open(deuxThemes);
    QVERIFY(!m_program->click("MenuBiblioCopierRefSans"));
    choose("[Un 01]   A");
    QVERIFY(m_program->fill("TextPage", "12"));
    QVERIFY(m_program->click("MenuBiblioCopierRefSans"));
    QCOMPARE(QApplication::clipboard()->text(), "[Un 01]\nUn\nA\n12\n2001");
    QVERIFY(m_program->click("MenuBiblioCopierRefAvec"));
    QVERIFY(QApplication::clipboard()->text().startsWith("[Un 01]"));
    QCOMPARE(m_program->find<QPlainTextEdit>("Lib_VoirData/ZoneData")->toPlainText(),
        QApplication::clipboard()->text());
}

void tst_BiblioForm::doubleClickDefines()
{
    open(deuxThemes);
    auto *field = m_program->find<QPlainTextEdit>("TextDescription");
    field->setPlainText("marée basse");
    const auto doubleClick = [&] {
        const QPoint word = field->cursorRect(QTextCursor(field->document())).center() + QPoint(8, 0);
        QTest::mouseDClick(field->viewport(), Qt::LeftButton, {}, word);
        QApplication::processEvents();
        const qsizetype before = host().messages.size();
        QTest::mouseRelease(field->viewport(), Qt::LeftButton, {}, word);
        QApplication::processEvents();
        return host().messages.size() - before;
    };
    QCOMPARE(doubleClick(), 1); // not while the button is down: the field would go on selecting
    QCOMPARE(host().messages, { "Aucun Glossaire n'est chargé pour une recherche de définition." });
    QVERIFY(m_program->session().create(Kind::Glossaire, m_program->path("essai.GLO")));
    m_program->session().glossaire()->add({ "Marée", QString("Va et vient"), "Mer" });
    doubleClick();
    QVERIFY(m_program->find<QPlainTextEdit>("Lib_VoirData/ZoneData")->toPlainText().contains("Va et vient"));
}

void tst_BiblioForm::whatWasLookedUpTakesNoText()
{
    open(deuxThemes);
    choose("[Un 01]   A");
    m_program->find("TextDescription")->setFocus();
    QVERIFY(m_program->session().create(Kind::Memo, m_program->path("essai.MMO")));
    const QWidget *front = m_program->window().focusWidget();
    QVERIFY(front && m_program->find("MemoForm")->isAncestorOf(front));
    emit m_program->find<DocumentWindow>("MemoForm")->referenceFound(*biblio().find("[Deux 02]", "Art"));
    QCOMPARE(text("TextTitre"), "B");
    QCOMPARE(m_program->window().focusWidget(), front);
    m_program->session().setActiveKind(Kind::Biblio);
    QCOMPARE(m_program->window().focusWidget(), m_program->find("ListBibliographique"));

    // From a window of its own, as the viewer of a sheet is. Whichever way the user then comes back.
    auto *area = m_program->find<QMdiArea>("Documents");
    QMdiSubWindow *frame = area->activeSubWindow();
    const std::function<void()> ways[] = { [&] { frame->setFocus(Qt::MouseFocusReason); },
        [&] { area->activateNextSubWindow(); }, [&] { area->setActiveSubWindow(frame); } };
    QWidget viewer;
    for (const auto &comeBack : ways) {
        choose("[Un 01]   A");
        m_program->find("TextDescription")->setFocus();
        QVERIFY(m_program->click("OptionMemo"));
        viewer.show();
        viewer.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&viewer));
        emit m_program->find<DocumentWindow>("MemoForm")->referenceFound(*biblio().find("[Deux 02]", "Art"));
        viewer.hide();
        m_program->window().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&m_program->window()));
        comeBack();
        QCOMPARE(QApplication::focusWidget(), m_program->find("ListBibliographique"));
    }

    choose("[Un 01]   A");
    m_program->find("TextDescription")->setFocus();
    frame->showMinimized();
    emit m_program->find<DocumentWindow>("MemoForm")->referenceFound(*biblio().find("[Deux 02]", "Art"));
    frame->showNormal();
    QCOMPARE(QApplication::focusWidget(), m_program->find("ListBibliographique"));
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_BiblioForm test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_biblioform.moc"
