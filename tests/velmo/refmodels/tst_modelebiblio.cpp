#include "common/gui/application/application.h"
#include "tests/support/velmoprogram.h"

#include <QClipboard>
#include <QComboBox>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QTextBlock>

using namespace velmo;

// The editor as it comes up from the menu.
class tst_ModeleBiblio : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_program.reset(); }

    void opensOnTheFirstStoredModel();
    void wrapsBetweenTags();
    void aNewModel();
    void renamingCarriesOn();
    void unsavedTextStays();
    void onlyItsButtonStoresAnEmptyText();
    void tooLongStaysOpen();
    void removing();
    void theModelOfTheLastExportStays();
    void otherWindowsLeadToTheEditor();
    void closingKeepsAnotherProgramsModel();

private:
    void storeAndLoad(ModelesReference stored, const QString &first = {});
    void edit(const std::function<void()> &act);
    void choose(const QString &modele);
    QPlainTextEdit *texte() { return m_program->find<QPlainTextEdit>("TexteModele"); }
    QString current() { return m_program->find<QComboBox>("ListeModele")->currentText(); }
    const ModelesReference &modeles() { return m_program->session().modeles(); }
    TestHost &host() { return m_program->host; }

    std::unique_ptr<Program> m_program;
};

void tst_ModeleBiblio::init()
{
    m_program = std::make_unique<Program>();
    m_program->session().setActiveKind(Kind::Biblio);
    QCOMPARE(modeles().firstStored(), "Référence sur une ligne");
    storeAndLoad(modeles());
}

// As after a restart.
void tst_ModeleBiblio::storeAndLoad(ModelesReference stored, const QString &first)
{
    stored.store(host().settings());
    if (!first.isEmpty())
        host().settings().PutIniString("ModeleBiblio", "DefModele1", first);
    stored.load(host().settings());
    m_program->session().setModeles(stored);
}

// Opens the editor, works in it and closes it.
void tst_ModeleBiblio::edit(const std::function<void()> &act)
{
    bool wasOpen = false;
    m_program->inDialog([&](QDialog &dialog) {
        wasOpen = dialog.objectName() == "ModeleBiblio";
        act();
        if (dialog.isVisible())
            m_program->click("Fermer");
        if (dialog.isVisible()) { // it refused: let it go without saving
            texte()->clear();
            m_program->click("Fermer");
        }
    });
    QVERIFY(m_program->click("MenuBiblioModele"));
    QVERIFY(wasOpen);
}

void tst_ModeleBiblio::choose(const QString &modele)
{
    auto *list = m_program->find<QComboBox>("ListeModele");
    list->setCurrentIndex(list->findText(modele));
    emit list->activated(list->currentIndex());
}

void tst_ModeleBiblio::opensOnTheFirstStoredModel()
{
    storeAndLoad(modeles(), "Zèbre|<REF>");
    edit([&] {
        QCOMPARE(current(), "Zèbre");
        QCOMPARE(texte()->toPlainText(), "<REF>");
    });
}

void tst_ModeleBiblio::wrapsBetweenTags()
{
    edit([&] {
        const QString before = texte()->toPlainText();
        for (int step = 0; step < 30; ++step) { // each letter moves the places where lines end
            QTest::keyClick(texte(), 'x');
            texte()->window()->resize(450 + 7 * step, 500);
            texte()->grab();
            const QTextBlock block = texte()->document()->firstBlock();
            QVERIFY(block.layout()->lineCount() > 1);
            for (int line = 0; line < block.layout()->lineCount(); ++line) {
                const QTextLine laidOut = block.layout()->lineAt(line);
                const QString shown = block.text().mid(laidOut.textStart(), laidOut.textLength());
                QVERIFY2(shown.count('<') == shown.count('>') && shown.indexOf('<') <= shown.indexOf('>'),
                    qPrintable(shown));
                QVERIFY(laidOut.naturalTextWidth() <= texte()->viewport()->width());
            }
        }
        QCOMPARE(texte()->toPlainText(), QString(30, 'x') + before);
    });
}

void tst_ModeleBiblio::aNewModel()
{
    edit([&] {
        QCOMPARE(current(), "Modèle par défaut");
        texte()->clear();
        auto *items = m_program->find<QListWidget>("ListeItem");
        emit items->itemDoubleClicked(items->findItems("<REF>", Qt::MatchExactly).value(0));
        auto *styles = m_program->find<QListWidget>("ListeStyle");
        styles->setCurrentItem(styles->findItems("<VIRG>", Qt::MatchExactly).value(0));
        styles->setFocus();
        QTest::keyClick(styles, Qt::Key_Return);
        QApplication::clipboard()->setText("a\r\nb\nc");
        texte()->paste();
        QTest::keyClick(texte(), Qt::Key_Return, Qt::ShiftModifier);
        QCOMPARE(texte()->toPlainText(), "<REF><VIRG>a<CR>b<CR>c");

        host().inputs << std::nullopt << "A|B"
                      << "Référence sur une ligne"
                      << " Court ";
        host().answers << Answer::No;
        for (int attempt = 0; attempt < 3; ++attempt) {
            m_program->click("EnregistrerSous");
            QCOMPARE(texte()->toPlainText(), "<REF><VIRG>a<CR>b<CR>c");
            QCOMPARE(modeles().names().size(), 3);
        }
        QCOMPARE(host().questions.last(),
            "Le nom du modèle <Référence sur une ligne>  est déjà présent. Souhaitez-vous supprimez le "
            "modèle existant ?");
        m_program->click("EnregistrerSous");
        QCOMPARE(current(), "Court");
    });
    ModelesReference stored;
    stored.load(IniFile(host().settings().path()));
    QCOMPARE(stored.text("Court"), "<REF><VIRG>a<CR>b<CR>c");
    QCOMPARE(stored.names().size(), 4);
    QVERIFY(stored.text("Modèle par défaut")->startsWith("<GRAS><REF>"));
}

void tst_ModeleBiblio::renamingCarriesOn()
{
    QVERIFY(m_program->session().create(Kind::Biblio, m_program->path("essai.BIB")));
    BiblioDocument &biblio = *m_program->session().biblio();
    const RecordId id = *biblio.add({ .auteurs = "Un", .titre = "A", .modele = "Modèle par défaut" });
    edit([&] {
        QTest::keyClick(texte(), 'x');
        host().inputs << "Référence sur une ligne"
                      << "Le mien";
        m_program->click("Renommer");
        QCOMPARE(current(), "Modèle par défaut");
        m_program->click("Renommer");
        QCOMPARE(current(), "Le mien");
        QVERIFY(texte()->toPlainText().startsWith("x<GRAS>"));
    });
    QVERIFY(modeles().text("Le mien")->startsWith("x<GRAS>"));
    QCOMPARE(biblio.reference(id).modele, "Le mien");
    auto *chosen = m_program->find<QComboBox>("BiblioForm/ListeModele");
    QVERIFY(chosen->findText("Le mien") >= 0);
    QVERIFY(chosen->findText("Modèle par défaut") < 0);

    chosen->setCurrentText("Référence sur 3 caractères"); // for a reference that is not stored yet
    edit([&] {
        choose("Référence sur 3 caractères");
        host().inputs << "Trois";
        m_program->click("Renommer");
    });
    QCOMPARE(chosen->currentText(), "Trois");
}

void tst_ModeleBiblio::unsavedTextStays()
{
    const QString before = *modeles().text("Modèle par défaut");
    edit([&] {
        QTest::keyClick(texte(), 'x');
        host().answers << Answer::No << Answer::Yes;
        choose("Référence sur une ligne");
        QCOMPARE(current(), "Modèle par défaut");
        QCOMPARE(texte()->toPlainText(), "x" + before);
        choose("Référence sur une ligne");
        QCOMPARE(texte()->toPlainText(), *modeles().text("Référence sur une ligne"));
        QTest::keyClick(texte(), 'y'); // closing saves it
    });
    QCOMPARE(modeles().text("Modèle par défaut"), before);
    QVERIFY(modeles().text("Référence sur une ligne")->startsWith("y<"));
}

void tst_ModeleBiblio::onlyItsButtonStoresAnEmptyText()
{
    const QString before = *modeles().text("Modèle par défaut");
    edit([&] {
        texte()->setPlainText(" ");
        QTest::keyClick(texte(), Qt::Key_Escape);
    });
    QCOMPARE(modeles().text("Modèle par défaut"), before);
    edit([&] {
        texte()->clear();
        m_program->click("Enregistrer");
    });
    QCOMPARE(modeles().text("Modèle par défaut"), "");
}

void tst_ModeleBiblio::tooLongStaysOpen()
{
    edit([&] {
        QWidget *dialog = texte()->window();
        texte()->setPlainText(QString(257, 'x'));
        for (const QString button : { "Enregistrer", "EnregistrerSous", "Fermer" }) {
            m_program->click(button);
            QVERIFY(dialog->isVisible());
            QCOMPARE(texte()->toPlainText().size(), 257);
        }
        QCOMPARE(host().messages.size(), 3);
        QTest::keyClick(texte(), Qt::Key_Delete);
        QTest::keyClick(texte(), Qt::Key_Escape);
        QVERIFY(!dialog->isVisible());
    });
    QCOMPARE(modeles().text("Modèle par défaut"), QString(256, 'x'));
}

void tst_ModeleBiblio::removing()
{
    edit([&] {
        host().answers << Answer::No;
        m_program->click("Supprimer");
        QCOMPARE(modeles().names().size(), 3);
        host().answers << Answer::Yes << Answer::Yes << Answer::Yes;
        m_program->click("Supprimer");
        QCOMPARE(current(), "Référence sur 3 caractères");
        m_program->click("Supprimer");
        m_program->click("Supprimer"); // the last one: the default models come back
        QCOMPARE(modeles().names().size(), 3);
        QCOMPARE(current(), "Modèle par défaut");
    });
}

void tst_ModeleBiblio::theModelOfTheLastExportStays()
{
    const QString first = "Modèle par défaut", last = "Référence sur une ligne";
    Session &session = m_program->session();
    session.setOptions({ .indexExport = int(modeles().names().indexOf(last)) });
    const auto exported = [&] { return modeles().names().value(session.options().indexExport); };
    edit([&] {
        host().inputs << "Avant"
                      << "Mien";
        m_program->click("EnregistrerSous");
        QCOMPARE(exported(), last);
        choose(last);
        m_program->click("Renommer");
        QCOMPARE(exported(), "Mien");
        host().answers << Answer::Yes << Answer::Yes;
        choose("Avant");
        m_program->click("Supprimer");
        QCOMPARE(exported(), "Mien");
        choose("Mien");
        m_program->click("Supprimer");
        QCOMPARE(exported(), first);
    });
}

void tst_ModeleBiblio::otherWindowsLeadToTheEditor()
{
    QVERIFY(m_program->session().create(Kind::Biblio, m_program->path("essai.BIB")));
    m_program->session().biblio()->add({ .auteurs = "Un", .titre = "A" });
    m_program->inDialog([&](QDialog &) {
        m_program->inDialog([&](QDialog &) {
            host().inputs << "Court";
            QVERIFY(m_program->click("EnregistrerSous"));
        });
        QVERIFY(m_program->click("ExporterBibForm/Modele"));
        QVERIFY(m_program->rows("ExporterBibForm/ListeModele").contains("Court")); // at once
    });
    QVERIFY(m_program->click("MenuBaseExporter"));

    m_program->inDialog([&](QDialog &) {
        QVERIFY(m_program->click("OptBiblio"));
        m_program->inDialog(
            [&](QDialog &) { QVERIFY(m_program->rows("ModeleBiblio/ListeModele").contains("Court")); });
        QVERIFY(m_program->click("ModeleExport"));
    });
    QVERIFY(m_program->click("MenuOptionPreferences"));
    QVERIFY(m_program->allDialogsMet());
}

void tst_ModeleBiblio::closingKeepsAnotherProgramsModel()
{
    m_program->session().saveSettings();
    edit([&] {
        IniFile settings(host().settings().path());
        Session other(settings);
        ModelesReference changed = other.modeles();
        changed.set("Voisin", "<TITRE>");
        other.setModeles(changed);
        other.saveSettings();

        texte()->setPlainText("<REF>");
        host().inputs << "Court";
        m_program->click("EnregistrerSous");
    });
    ModelesReference stored;
    stored.load(IniFile(host().settings().path()));
    QCOMPARE(stored.text("Voisin"), "<TITRE>");
    QCOMPARE(stored.text("Court"), "<REF>");
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_ModeleBiblio test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_modelebiblio.moc"
