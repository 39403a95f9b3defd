#include "common/core/files.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tabuser.h"

#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QSignalSpy>

using namespace tarnel;

// What the six tabs with themes share.
class TestThemes : public QObject
{
    Q_OBJECT

    std::unique_ptr<TabUser> p;
    const QString m_file = TEST_DATA "/media/pcm16.wav";

    static void allTabs()
    {
        QTest::addColumn<Domain>("domain");
        for (int tab = int(Domain::Bibliographie); tab < domainCount; ++tab)
            QTest::addRow("tab %d", tab) << Domain(tab);
    }

    Result<RecordId> store(Domain domain, const QString &label, const QString &text)
    {
        const RecordId document = p->document().id();
        const RecordId theme = p->base().themes().add(document, domain, label)->id;
        if (domain == Domain::Bibliographie)
            return p->base().references().add({ .document = document,
                .theme = theme,
                .reference = text,
                .titre = "Titre",
                .auteur = "Auteur" });
        if (domain == Domain::Glossaire)
            return p->base().termes().add(
                { .document = document, .theme = theme, .terme = text, .definition = "Sens de " + text });
        return p->base().media(domain).add(
            { .document = document, .theme = theme, .libelle = text, .path = m_file });
    }
    // As an import does: past the tab, which is told afterwards.
    RecordId import(Domain domain, const QString &theme, const QString &text)
    {
        const RecordId id = *store(domain, theme, text);
        emit p->document().elementsChanged(domain);
        return id;
    }
    void rewrite(Domain domain, RecordId id, const QString &description)
    {
        const auto change = [&](auto table, auto field) {
            auto element = *table.get(id);
            element.*field = description;
            QVERIFY(table.update(element));
        };
        if (domain == Domain::Bibliographie)
            change(p->base().references(), &ReferenceRecord::notes);
        else if (domain == Domain::Glossaire)
            change(p->base().termes(), &TermeRecord::definition);
        else
            change(p->base().media(domain), &MediaElement::info);
    }
    void rename(const std::optional<QString> &label)
    {
        p->host.inputs << label;
        QVERIFY(p->click("MenuEditionRenommer"));
    }
    void remove(Answer answer)
    {
        p->host.answers << answer;
        QVERIFY(p->command("effacer_liste"));
    }

private slots:
    void init() { p = std::make_unique<TabUser>(); }
    void cleanup() { p.reset(); }

    void renameAndDelete_data() { allTabs(); }
    void renameAndDelete()
    {
        QFETCH(Domain, domain);
        const RecordId first = p->document().id();
        import(domain, "Zone", "ailleurs");
        const RecordId second = p->newDocument("Autre");
        p->show(domain);
        p->click("MenuEditionRenommer");
        p->click("MenuEditionSupprimer");
        QCOMPARE(p->host.questions, QStringList());
        import(domain, "Divers", "a");
        import(domain, "Divers", "b");
        import(domain, "Mer", "c");

        p->select("b");
        for (const std::optional<QString> &refused : { std::optional<QString>(), { " " }, { "Mer " } })
            rename(refused);
        QCOMPARE(p->host.messages.size(), 2);
        QCOMPARE(p->lists(), "Divers of 2: a, [b] of 2");
        rename(" Zone ");
        QCOMPARE(p->lists(), "Zone of 2: a, [b] of 2");
        QCOMPARE(p->themeBox().currentIndex(), 1);

        p->themeBox().setEditText("Mer"); // typed, not chosen
        remove(Answer::No);
        QCOMPARE(p->host.questions.last(),
            "Confirmez-vous la supression du Thème :\nZone\nIl contient 2 éléments, qui seront supprimés "
            "avec lui.");
        QCOMPARE(p->listed().size(), 2);
        remove(Answer::Yes);
        QCOMPARE(p->lists(), "Mer of 1: c of 1");
        remove(Answer::Yes);
        QCOMPARE(p->lists(), " of 0:  of 0");
        QCOMPARE(*p->base().elements(domain).countInDocument(second), 0);
        QVERIFY(FileExists(m_file));
        p->show(first, domain);
        QCOMPARE(p->lists(), "Zone of 1: ailleurs of 1");
    }

    void aThemeTypedForAnEntryOutlivesTheOthers_data() { allTabs(); }
    void aThemeTypedForAnEntryOutlivesTheOthers()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        import(domain, "Terre", "b");
        p->control<QLineEdit>("Text(Titre|Terme)")->setText("typed");
        p->themeBox().setEditText("Neuf ");
        rename("Ciel");
        QCOMPARE(p->lists(), "Neuf of 2: a of 1");
        remove(Answer::Yes);
        QCOMPARE(p->lists(), "Neuf of 1: b of 1");
        remove(Answer::Yes);
        QCOMPARE(p->lists(), "Neuf of 0:  of 0");
    }

    void aThemeListedAgainShowsWhatTheBaseHas_data() { allTabs(); }
    void aThemeListedAgainShowsWhatTheBaseHas()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        const RecordId id = import(domain, "Mer", "a");
        import(domain, "Terre", "b");
        p->select("a");
        const auto lookAway = [&](const QString &changed) {
            p->chooseTheme("Terre");
            rewrite(domain, id, changed);
            p->chooseTheme("Mer");
            return p->control<QPlainTextEdit>("Text(Description|Definition|Information)")->toPlainText();
        };
        QCOMPARE(lookAway("changed"), "changed");
        p->control<QLineEdit>("Text(Titre|Terme)")->setText("typed");
        QCOMPARE(lookAway("changed again"), "changed");
    }

    void aClickOnTheSelectedElementDropsAWrongEdit_data() { allTabs(); }
    void aClickOnTheSelectedElementDropsAWrongEdit()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        p->select("a");
        auto *title = p->control<QLineEdit>("Text(Titre|Terme)");
        const QString stored = title->text();
        const auto clickAfterTyping = [&](const QString &typed) {
            title->setText(typed);
            p->themeBox().setEditText("Ciel");
            p->clickRow(p->list().objectName(), 0);
        };
        clickAfterTyping(stored);
        QCOMPARE(p->lists(), "Mer of 1: [a] of 1");
        QCOMPARE(p->host.questions, QStringList());
        p->host.answers = { Answer::No, Answer::Yes };
        clickAfterTyping("erreur");
        QCOMPARE(p->lists() + title->text(), "Ciel of 1: [a] of 1erreur");
        clickAfterTyping("erreur");
        QCOMPARE(p->lists() + title->text(), "Mer of 1: [a] of 1" + stored);
        QVERIFY(!p->tab().hasTypedChanges());
    }

    void aClickOnAnotherElementAsksForTypedChanges_data() { allTabs(); }
    void aClickOnAnotherElementAsksForTypedChanges()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        import(domain, "Mer", "b");
        p->select("a");
        auto *title = p->control<QLineEdit>("Text(Titre|Terme)");
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        title->setFocus();
        title->setText("typed");
        p->host.answers = { Answer::No, Answer::No, Answer::Yes };
        p->clickRow(p->list().objectName(), 1);
        QTest::keyClick(&p->list(), Qt::Key_End);
        QCOMPARE(p->lists() + title->text(), "Mer of 1: [a], b of 2typed");
        QCOMPARE(p->host.questions.size(), 2);
        QCOMPARE(QApplication::focusWidget(), title); // a letter in the list would choose again
        const QSignalSpy menus(&p->tab(), &ThemedTab::contextMenuRequested);
        const auto openMenuOn = [&](int row) { // as after a right click
            const QModelIndex element = p->list().model()->index(row, 0);
            emit p->list().customContextMenuRequested(p->list().visualRect(element).center());
        };
        openMenuOn(1);
        QCOMPARE(menus.size(), 0);
        openMenuOn(0);
        QCOMPARE(menus.size(), 1);
        QApplication::activePopupWidget()->close();
        p->clickRow(p->list().objectName(), 1);
        QCOMPARE(p->lists(), "Mer of 1: a, [b] of 2");
        QVERIFY(!p->tab().hasTypedChanges());
    }

    void theListHasTheFocusUntilAFieldHasHadIt_data() { allTabs(); }
    void theListHasTheFocusUntilAFieldHasHadIt()
    {
        QFETCH(Domain, domain);
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        p->show(domain);
        QCOMPARE(QApplication::focusWidget(), &p->list());
        for (QWidget *field : { static_cast<QWidget *>(&p->themeBox()), p->control("Text(Titre|Terme)") }) {
            field->setFocus();
            p->show(Domain::Zozi);
            p->show(domain);
            QCOMPARE(QApplication::focusWidget(), field);
        }

        import(domain, "Mer", "a");
        p->select("a");
        ThemedTab &tab = p->tab();
        const RecordId element = *tab.selectedElement();
        for (const Domain shown : { Domain::Zozi, domain }) { // where a reference to it was followed
            QVERIFY(p->command("nouvelle"));
            p->show(shown);
            tab.showUnlessTyping(element);
            p->show(domain);
            QCOMPARE(QApplication::focusWidget(), &p->list());
        }

        p->newDocument("Second");
        p->window().findChild<QTabBar *>()->setFocus(); // whose arrow keys lead to the tab
        p->show(domain);
        QWidget *field = p->control("Text(Titre|Terme)");
        field->setFocus();
        p->show(Domain::Zozi);
        p->show(domain);
        QCOMPARE(p->tab().focusWidget(), field);
    }

    void writingGoesOnAfterTheElementIsStored_data() { allTabs(); }
    void writingGoesOnAfterTheElementIsStored()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        p->select("a");
        const auto writeOn = [this](QWidget *field, const char *property) {
            field->setFocus();
            QTest::keyClick(field, Qt::Key_End);
            QTest::keyClicks(field, "b");
            p->host.answers = { Answer::Yes };
            p->command("modifier");
            QTest::keyClicks(field, "c");
            const QString text = field->property(property).toString();
            QTest::keyClick(field, Qt::Key_Z, Qt::ControlModifier); // takes back nothing that is stored
            return text.right(2) + field->property(property).toString().right(1);
        };
        QCOMPARE(writeOn(p->control<QPlainTextEdit>("Text"), "plainText"), "bcb");
        if (domain != Domain::Glossaire) // where "modifier" leaves the word as it is
            QCOMPARE(writeOn(p->control("TextTitre"), "text"), "bcb");
    }

    void aNewElementEndsTheSelection_data() { allTabs(); }
    void aNewElementEndsTheSelection()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        p->select("a");
        QVERIFY(p->command("nouvelle"));
        QCOMPARE(p->lists(), "Mer of 1: a of 1");
        QVERIFY(!p->command("modifier"));
    }

    void theElementBeingEditedStaysSelected()
    {
        p->show(Domain::Bibliographie);
        import(Domain::Bibliographie, "Ciel", "autre");
        import(Domain::Bibliographie, "Mer", "a");
        p->chooseTheme("Mer");
        p->select("a");
        p->control<QLineEdit>("TextTitre")->setText("typed");
        const QString edited = "Mer of 2: [a] of 1";
        QWidget *rows = p->list().viewport();
        QTest::mouseClick(rows, Qt::LeftButton, {}, rows->rect().bottomRight() - QPoint(5, 5));
        QCOMPARE(p->lists(), edited);
        const QPoint row = p->list().visualRect(p->list().model()->index(0, 0)).center();
        QTest::mouseClick(rows, Qt::LeftButton, Qt::ControlModifier, row);
        QCOMPARE(p->lists(), edited);
        QTest::keyClick(&p->list(), Qt::Key_Space, Qt::ControlModifier);
        QCOMPARE(p->lists(), edited);
        p->chooseTheme("Ciel");
        QCOMPARE(p->lists(), "Ciel of 2: autre of 1");
        p->chooseTheme("Mer");
        QCOMPARE(p->lists(), edited);
        p->host.answers = { Answer::Yes };
        QVERIFY(p->command("modifier"));
        QCOMPARE(p->base().references().get(*p->tab().selectedElement())->titre, "typed");
    }

    void clearingAsksForWhatIsTyped_data() { allTabs(); }
    void clearingAsksForWhatIsTyped()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        import(domain, "Mer", "a");
        p->select("a");
        auto *title = p->control<QLineEdit>("Text(Titre|Terme)");
        title->setText("typed");
        p->host.answers = { Answer::No, Answer::Yes };
        QVERIFY(p->click("MenuEditionInitialiser"));
        QCOMPARE(p->lists() + title->text(), "Mer of 1: [a] of 1typed");
        QVERIFY(p->command("nouvelle"));
        QCOMPARE(p->lists() + title->text(), "Mer of 1: a of 1");
        QVERIFY(p->command("nouvelle")); // nothing is lost
        QCOMPARE(p->host.questions.size(), 2);
    }

    void choosingAnElementPutsItsThemeBack()
    {
        p->show(Domain::Glossaire);
        import(Domain::Glossaire, "Mer", "a");
        import(Domain::Glossaire, "Mer", "b");
        p->select("a");
        p->themeBox().setEditText("Ciel");
        p->select("b");
        QCOMPARE(p->lists(), "Mer of 1: a, [b] of 2");
    }

    void aDuplicateThatIsGivenUpLeavesTheTypedTheme()
    {
        p->show(Domain::Glossaire);
        p->tab().showElement(import(Domain::Glossaire, "Mer", "quai"));
        p->control<QLineEdit>("TextTermeGlossaire")->setText("chat");
        p->themeBox().setEditText("Animaux");
        p->host.answers = { Answer::No };
        QVERIFY(p->click("MenuContexteDupliquer"));
        QCOMPARE(p->themeBox().currentText(), "Animaux");
    }

    void aPasteTakesTheCopiedTerm()
    {
        p->show(Domain::Glossaire);
        p->tab().showElement(import(Domain::Glossaire, "Mer", "quai"));
        p->host.inputs << "jetée";
        QVERIFY(p->click("MenuContexteDupliquer"));
        QCOMPARE(p->lists(), "Mer of 1: [jetée], quai of 2");
        p->show(p->newDocument("Autre"), Domain::Glossaire);
        auto *word = p->control<QLineEdit>("TextTermeGlossaire");
        word->setText("jetée");
        p->host.answers = { Answer::No, Answer::Yes };
        QVERIFY(p->click("MenuContexteColler"));
        QCOMPARE(p->lists() + word->text(), "Divers of 0:  of 0jetée");
        QVERIFY(p->click("MenuContexteColler"));
        QCOMPARE(p->lists(), "Divers of 1: [quai] of 1");
        QCOMPARE(p->base().termes().get(*p->tab().selectedElement())->definition, "Sens de quai");
    }

    void lettersAndTheRightButtonWorkInTheList()
    {
        p->show(Domain::Glossaire);
        import(Domain::Glossaire, "Mer", "cale");
        import(Domain::Glossaire, "Mer", "quai");
        QTest::keyClick(&p->list(), Qt::Key_Q);
        QCOMPARE(p->lists(), "Mer of 1: cale, [quai] of 2");

        auto *menu = p->find<QMenu>("MenuContexte");
        const auto rightClick = [&] {
            p->rightClick(*p->list().viewport(), p->list().visualRect(p->list().currentIndex()).center());
        };
        rightClick();
        QVERIFY(menu->isVisible() && !menu->defaultAction()); // there is nothing to paste
        menu->close();
        QVERIFY(p->click("MenuContexteCopier"));
        rightClick();
        QCOMPARE(menu->defaultAction(), p->find<QAction>("MenuContexteColler"));
    }

    void aReferenceIsNotPasted()
    {
        p->show(Domain::Bibliographie);
        p->tab().showElement(import(Domain::Bibliographie, "Mer", "[Auteur 98]"));
        QVERIFY(p->click("MenuContexteCopier") && p->click("MenuContexteColler"));
        QCOMPARE(p->host.messages, { "Fonctionnalité non disponible" });
        QCOMPARE(p->lists(), "Mer of 1: [[Auteur 98]] of 1");
    }

    void listsChangeOnlyAfterTheBase()
    {
        p->show(Domain::Son);
        import(Domain::Son, "Mer", "a");
        p->select("a");
        {
            const FullDisk full;
            rename("Océan");
            remove(Answer::Yes);
            p->host.answers << Answer::Yes;
            p->command("effacer");
        }
        QCOMPARE(p->host.errors.size(), 3);
        QCOMPARE(p->lists(), "Mer of 1: [a] of 1");
    }

    void aFailedReadSaysWhatWasBeingRead()
    {
        p->show(Domain::Son);
        import(Domain::Son, "Mer", "a");
        import(Domain::Son, "Terre", "b");
        p->base().closeWithoutBackup();
        p->select("a");
        QCOMPARE(p->lists(), "Mer of 2: a of 1");
        p->chooseTheme("Terre");
        QCOMPARE(p->host.errors.size(), 2);
        QVERIFY(p->host.errors[0].startsWith("Erreur lors de l'accès à un enregistrement Son\n"));
        QVERIFY(p->host.errors[1].startsWith(
            "Erreur lors de l'initialisation d'affichage de la liste des Sons\n"));
    }

    void anImportKeepsWhatIsTypedAndSelected()
    {
        p->show(Domain::Image);
        import(Domain::Image, "Mer", "a");
        p->select("a");
        QVERIFY(p->fill("TextTitre_0", "en cours") && p->fill("ListesThemes_3", "Nouveau"));
        import(Domain::Image, "Ciel", "b");
        import(Domain::Image, "Mer", "c");
        QCOMPARE(p->lists(), "Nouveau of 2: [a], c of 2");
        QCOMPARE(p->find<QLineEdit>("TextTitre_0")->text(), "en cours");
        p->chooseTheme("Mer");
        QCOMPARE(p->lists(), "Mer of 2: [a], c of 2");
    }

    void showsAnElementByItsNumber()
    {
        const RecordId foreign = import(Domain::Film, "Mer", "a");
        p->show(p->newDocument("Autre"), Domain::Film);
        import(Domain::Film, "Ciel", "a");
        const RecordId own = import(Domain::Film, "Mer", "a");
        QVERIFY(!p->tab().showElement(foreign) && !p->tab().showElement(999));
        QCOMPARE(p->lists(), "Ciel of 2: a of 1");
        QVERIFY(p->tab().showElement(own));
        QCOMPARE(p->lists(), "Mer of 2: [a] of 1");
        QVERIFY(p->find<QAction>("modifier")->isEnabled());
    }

    void oneChangeFillsNoListAnew()
    {
        p->show(Domain::Fichier);
        p->tab().showElement(import(Domain::Fichier, "Mer", "a"));
        const QSignalSpy resets(p->list().model(), &QAbstractItemModel::modelReset);
        p->host.answers = { Answer::Yes, Answer::Yes };
        p->fill("TextTitre_3", "b");
        p->command("ajouter");
        p->fill("TextTitre_3", "c");
        p->command("modifier");
        QCOMPARE(p->lists(), "Mer of 1: a, [c] of 2");
        p->command("effacer");
        QCOMPARE(resets.size(), 0);
    }

    void onlyADoubleClickInADescriptionIsTold()
    {
        p->show(Domain::Son);
        auto *field = p->find<QPlainTextEdit>("TextInformation_1");
        field->setPlainText("voir ceci");
        QTextCursor inside(field->document());
        inside.setPosition(7);
        const QPoint place = field->cursorRect(inside).center();
        QList<int> positions;
        connect(&p->tab(), &ThemedTab::descriptionDoubleClicked, this,
            [&](QPlainTextEdit *, int at) { positions << at; });
        const auto doubleClick = [&] {
            QTest::mouseClick(field->viewport(), Qt::LeftButton, {}, place);
            QTest::mouseDClick(field->viewport(), Qt::LeftButton, {}, place);
            QTest::mouseRelease(field->viewport(), Qt::LeftButton, {}, place);
        };
        const int time = QApplication::doubleClickInterval() + 50;
        doubleClick();
        QTest::mouseClick(field->viewport(), Qt::LeftButton, {}, place); // selects the whole line
        QTest::qWait(time);
        QCOMPARE(positions, QList<int>());
        doubleClick();
        QTest::qWait(time);
        QCOMPARE(positions, { 7 });
        for (const Qt::Key key : { Qt::Key_End, Qt::Key_C }) { // goes on behind the word, or replaces it
            doubleClick();
            QTest::keyClick(field, key);
            QTest::qWait(time);
            QCOMPARE(positions, { 7 });
        }
    }
};

QTEST_MAIN(TestThemes)
#include "tst_themes.moc"
