#include "common/core/files.h"
#include "tarnel/media/player/filmcontrol.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tabuser.h"

#include <QDesktopServices>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QStandardPaths>

using namespace tarnel;

class TestMediaTabs : public QObject
{
    Q_OBJECT

    std::unique_ptr<TabUser> p;
    QStringList m_opened;
    const QString m_bitmap = TEST_DATA "/media/windows24.bmp", m_wave = TEST_DATA "/media/pcm16.wav",
                  m_film = TEST_DATA "/media/redblue.avi";

    static void allKinds()
    {
        QTest::addColumn<Domain>("domain");
        QTest::addColumn<QString>("ofKind");
        QTest::newRow("Image") << Domain::Image << "de l'Image";
        QTest::newRow("Son") << Domain::Son << "du Son";
        QTest::newRow("Film") << Domain::Film << "du Film";
        QTest::newRow("Fichier") << Domain::Fichier << "du Fichier";
    }

    QLineEdit &box(const QString &name) { return *p->control<QLineEdit>(name); }
    QPlainTextEdit &description() { return *p->control<QPlainTextEdit>("TextInformation"); }
    void choose(const QString &path)
    {
        p->host.files << path;
        p->control<QAbstractButton>("CommandFichier")->click();
    }
    void type(const QString &theme, const QString &title, const QString &path)
    {
        p->themeBox().setEditText(theme);
        box("TextTitre").setText(title);
        box("TextFichier").setText(path);
    }
    void add(const QString &theme, const QString &title)
    {
        type(theme, title, m_wave);
        p->command("ajouter");
    }
    void answer(const QString &key, Answer answer)
    {
        p->host.answers << answer;
        QVERIFY(p->command(key));
    }
    QString said()
    {
        return (std::exchange(p->host.messages, {}) + std::exchange(p->host.errors, {})).join('|');
    }

    static QStringList valuesIn(const QWidget &frame)
    {
        QStringList values;
        for (QWidget *control : frame.findChildren<QWidget *>()) {
            const QVariant value = control->metaObject()->userProperty().read(control);
            if (value.isValid() && !control->objectName().isEmpty())
                values << control->objectName() + '=' + value.toString();
        }
        return values;
    }
    QStringList values() { return valuesIn(*p->control("ZoneSaisie")); }

    // Gives each control a value of its own, so that two which share a field are found out.
    static void changeEverything(QWidget &frame)
    {
        int number = 10;
        for (QLineEdit *box :
            frame.findChildren<QLineEdit *>(QRegularExpression("^(?!TextFichier)(Text|Mask|txt)")))
            if (!box->isReadOnly())
                box->setText(box->inputMask().isEmpty() ? box->objectName() + " l'été|\"%"
                                                        : QString::number(++number));
        for (QComboBox *box : frame.findChildren<QComboBox *>())
            if (box->isEditable())
                box->setEditText("autre " + box->objectName());
            else
                box->setCurrentIndex(box->objectName().endsWith("_0") ? 2 : 1);
        for (QAbstractButton *option :
            frame.findChildren<QAbstractButton *>(QRegularExpression("Stereo|22|32")))
            option->click();
        for (QPlainTextEdit *text : frame.findChildren<QPlainTextEdit *>())
            text->setPlainText("Deux\nlignes");
    }
    QStringList inSequenceForm(void (*act)(QWidget &) = [](QWidget &) {})
    {
        QStringList shown;
        p->inDialog([&](QDialog &dialog) {
            act(dialog);
            shown = valuesIn(dialog);
            QTest::keyClick(&dialog, Qt::Key_Escape);
        });
        p->control<QAbstractButton>("InfoFilmSupp")->click();
        return shown;
    }

    // The desktop's program for texts is this test.
    void openTextsHere()
    {
        const QString applications = p->path("data/applications/");
        QVERIFY(QDir().mkpath(applications));
        QVERIFY(writeFile(
            applications + "any.desktop", "[Desktop Entry]\nType=Application\nName=Tout\nExec=true %f\n"));
        QVERIFY(writeFile(applications + "mimeinfo.cache", "[MIME Cache]\ntext/plain=any.desktop;\n"));
        qputenv("XDG_DATA_HOME", p->path("data").toUtf8());
        QDesktopServices::setUrlHandler("file", this, "openUrl");
    }

public slots:
    void openUrl(const QUrl &url) { m_opened << url.toLocalFile(); }

private slots:
    void init() { p = std::make_unique<TabUser>(); }
    void cleanup()
    {
        const QString unexpected = said();
        p.reset();
        QCOMPARE(unexpected, "");
    }

    void aPastedLineEndIsABlank()
    {
        p->show(Domain::Son);
        add("Oiseaux", "Chant\ndu merle\n");
        QCOMPARE(box("TextTitre").text(), "Chant du merle");
    }

    void addModifyMoveDelete_data() { allKinds(); }
    void addModifyMoveDelete()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        QCOMPARE(p->lists(), "Divers of 0:  of 0");
        QVERIFY(!p->command("modifier") && !p->command("effacer"));
        add(" Mer ", " Port ");
        add("Mer", "Phare");
        QCOMPARE(p->lists(), "Mer of 1: Port, [Phare] of 2");

        p->select("Port");
        box("TextTitre").setText(" Quai ");
        answer("modifier", Answer::No);
        QVERIFY(p->host.questions.last().endsWith(" : Port ?"));
        QCOMPARE(p->lists(), "Mer of 1: [Port], Phare of 2");
        answer("modifier", Answer::Yes);
        QCOMPARE(p->lists(), "Mer of 1: [Quai], Phare of 2");
        QVERIFY(!p->tab().hasTypedChanges());

        p->themeBox().setEditText("Côte");
        answer("modifier", Answer::Yes);
        QCOMPARE(p->lists(), "Côte of 2: [Quai] of 1");
        p->chooseTheme("Mer");
        QCOMPARE(p->lists(), "Mer of 2: Phare of 1");

        p->select("Phare");
        answer("effacer", Answer::Cancel);
        QCOMPARE(p->lists(), "Mer of 2: [Phare] of 1");
        answer("effacer", Answer::Yes);
        QCOMPARE(p->lists(), "Mer of 2:  of 0");
        QCOMPARE(box("TextTitre").text(), "Phare");
        QVERIFY(!p->command("modifier"));
        QCOMPARE(*p->base().elements(domain).countInDocument(p->document().id()), 1);
    }

    void aRefusalChangesNothing_data() { allKinds(); }
    void aRefusalChangesNothing()
    {
        QFETCH(Domain, domain);
        QFETCH(QString, ofKind);
        p->show(domain);
        add("Mer", "Port");
        add("Mer", "port");
        const QStringList refused[] = {
            { "Neuf", " ", m_wave, "Vous devez saisir le libellé " + ofKind + " pour effectuer un ajout" },
            { " ", "Quai", m_wave, "Vous devez saisir le libellé du Thème pour effectuer un ajout" },
            { "Mer ", " Port", m_wave, "Ajout impossible, le libellé " + ofKind + " est déjà existant." },
            { "Neuf", "Quai", " ", "Le champ Fichier doit être renseigné" },
            { "Neuf", "Quai", "/parti", "Fichier inexistant : /parti" },
        };
        for (const QStringList &entry : refused) {
            type(entry[0], entry[1], entry[2]);
            const QStringList typed = values();
            p->command("ajouter");
            QCOMPARE(said(), entry[3]);
            answer("modifier", Answer::Yes);
            QCOMPARE(said(), entry[3]);
            QCOMPARE(values(), typed);
            QCOMPARE(p->lists(), entry[0] + " of 1: Port, [port] of 2");
        }
        QCOMPARE(p->base().themes().list(p->document().id(), domain)->size(), 1);
    }

    void everyFieldComesBack_data() { allKinds(); }
    void everyFieldComesBack()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        add("Divers", "Nu");
        const QStringList bare = values();
        changeEverything(*p->control("ZoneSaisie"));
        const QStringList sequence
            = domain == Domain::Film ? inSequenceForm(changeEverything) : QStringList();
        const QStringList typed = values();
        QVERIFY(p->tab().hasTypedChanges());
        p->show(Domain::Zozi);
        p->show(domain);
        p->command("ajouter");

        QVERIFY(p->restart(p->description));
        p->show(domain);
        p->select(p->listed().last());
        QCOMPARE(values(), typed);
        if (domain == Domain::Film)
            QCOMPARE(inSequenceForm(), sequence);
        p->select("Nu");
        QCOMPARE(values(), bare);
    }

    void whatIsStoredOfAnImage()
    {
        p->show(Domain::Image);
        p->themeBox().clearEditText();
        choose(m_bitmap);
        p->control<QComboBox>("ListeUniteImage_1")->setCurrentIndex(0);
        p->command("ajouter");
        QCOMPARE(p->lists(), "Divers of 1: [windows24] of 1");
        MediaElement image = *p->base().media(Domain::Image).get(*p->tab().selectedElement());
        QCOMPARE(QStringList({ image.largeur, image.hauteur, image.resolution, image.mode, image.couleurs }),
            QStringList({ "21|3", "13|0", "|-1", "", "16 Millions (24 bits)" }));

        image.largeur = "1|2|99";
        QVERIFY(p->base().media(Domain::Image).update(image));
        p->tab().showElement(image.id);
        QCOMPARE(box("TextLargeurImage").text(), "1|2");
        QCOMPARE(p->control<QComboBox>("ListeUniteImage_0")->currentIndex(), -1);

        QVERIFY(p->command("nouvelle"));
        QCOMPARE(p->lists(), "Divers of 1: windows24 of 1");
        QCOMPARE(box("TextTitre").text() + box("TextFichier").text() + box("TextHauteurImage").text()
                + box("MaskDate").text(),
            "");
        QCOMPARE(p->control<QComboBox>("ListeCouleurImage")->currentText(), "16 Millions (24 bits)");
    }

    void choosingAFileDestroysNoText()
    {
        p->show(Domain::Film);
        choose(m_film);
        QCOMPARE(box("MaskDureeFilm").text(), "00:00:03");
        QVERIFY(inSequenceForm().contains("MaskNbImage=04"));
        p->command("ajouter");
        const QString stored = description().toPlainText();
        QVERIFY(stored.startsWith("Type : AVI (MJPG)\nHauteur x Largeur : 120 x 320"));

        const QString damaged = p->path("abîmé.avi");
        QVERIFY(writeFile(damaged, readFile(m_film)->left(30)));
        choose(damaged);
        QCOMPARE(said(), "Les informations du film AVI sont illisibles\n" + damaged);
        choose(TEST_DATA "/media/redblue.mov");
        QCOMPARE(box("MaskDureeFilm").text(), "00:00:03");
        choose(m_film);
        choose(m_film);
        QCOMPARE(box("TextTitre").text(), "redblue");
        QCOMPARE(description().toPlainText(), stored);
    }

    void choosingAFileLeavesTheCaretWhereOneWrites()
    {
        p->show(Domain::Son);
        description().setPlainText("Un port");
        description().setFocus();
        description().moveCursor(QTextCursor::End);
        choose(m_wave);
        QTest::keyClicks(&description(), " calme");
        QCOMPARE(description().toPlainText(), "Un port calme\nDurée : 00:00:00");
        description().moveCursor(QTextCursor::End);
        description().insertPlainText("\nBleu");
        choose(m_wave);
        QTest::keyClicks(&description(), " vif");
        QCOMPARE(description().toPlainText(), "Un port calme\nBleu vif\nDurée : 00:00:00");
    }

    void theLastFileLeavesNoFacts_data()
    {
        QTest::addColumn<Domain>("domain");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("file");
        QTest::newRow("Image") << Domain::Image << m_bitmap << TEST_DATA "/media/photo.jpg";
        QTest::newRow("Son") << Domain::Son << m_wave << TEST_DATA "/media/photo.jpg"; // no WAVE file
        QTest::newRow("Film") << Domain::Film << m_film << TEST_DATA "/media/redblue.mov";
    }
    void theLastFileLeavesNoFacts()
    {
        QFETCH(Domain, domain);
        QFETCH(QString, before);
        QFETCH(QString, file);
        const auto shown
            = [&] { return values() + (domain == Domain::Film ? inSequenceForm() : QStringList()); };
        p->show(domain);
        p->command("nouvelle");
        choose(file);
        const QStringList alone = shown();
        for (const QString command : { "", "ajouter", "nouvelle" }) {
            p->show(p->newDocument("Autre " + command), domain);
            p->command("nouvelle");
            choose(before);
            QVERIFY(shown() != alone);
            choose(before);
            p->host.answers = { Answer::Yes };
            QVERIFY(command.isEmpty() || p->command(command));
            choose(file);
            QCOMPARE(shown(), alone);
        }
    }

    void aStoredElementKeepsAllButTheFormatOfItsFile()
    {
        p->show(Domain::Son);
        choose(m_wave);
        p->control<QAbstractButton>("Option22")->click();
        description().setPlainText("Un port\n" + description().toPlainText());
        p->command("ajouter");
        add("Divers", "Autre");
        p->select("pcm16");
        choose(TEST_DATA "/media/photo.jpg"); // no WAVE file
        answer("modifier", Answer::Yes);
        MediaElement sound = *p->base().media(Domain::Son).get(*p->tab().selectedElement());
        QCOMPARE(
            QStringList({ sound.libelle, sound.info, sound.format, sound.canal, sound.taux, sound.taille }),
            QStringList({ "pcm16", "Un port\nDurée : 00:00:00", "", " Stéréo", " 22 Khz", " 16 Bits" }));

        sound.path.clear(); // a base may hold elements without one
        QVERIFY(p->base().media(Domain::Son).update(sound));
        p->tab().showElement(sound.id);
        choose(m_wave);
        QCOMPARE(box("TextTitre").text() + description().toPlainText(), "pcm16Un port\nDurée : 00:00:00");
    }

    void theNextFileBringsItsTitle()
    {
        p->show(Domain::Image);
        choose(m_bitmap);
        p->command("ajouter");
        description().setPlainText("Un port");
        answer("modifier", Answer::Yes);
        choose(TEST_DATA "/media/photo.jpg");
        p->command("ajouter");
        QCOMPARE(p->lists(), "Divers of 1: windows24, [photo] of 2");

        box("TextTitre").setText("Port"); // the user's own is that of the stored element, too
        answer("modifier", Answer::Yes);
        choose(m_bitmap);
        QCOMPARE(box("TextTitre").text(), "windows24");
        choose(TEST_DATA "/media/photo.jpg"); // the element's own file
        QCOMPARE(box("TextTitre").text(), "Port");
        choose(m_bitmap);
        answer("modifier", Answer::Yes);
        QCOMPARE(p->lists(), "Divers of 1: windows24, [Port] of 2");
    }

    void modifyingKeepsTheTitleThatTextsCite_data()
    {
        // A file, a command, or what is typed as the title; after "+" behind it.
        QTest::addColumn<QStringList>("steps");
        QTest::addColumn<QString>("stored");
        const QString photo = TEST_DATA "/media/photo.jpg";
        QTest::newRow("another file") << QStringList{ photo } << "windows24";
        QTest::newRow("two more") << QStringList{ photo, m_wave } << "windows24";
        QTest::newRow("emptied before") << QStringList{ "", photo } << "windows24";
        QTest::newRow("left empty") << QStringList{ photo, "" } << "windows24";
        QTest::newRow("typed") << QStringList{ photo, "Port" } << "Port";
        QTest::newRow("typed before") << QStringList{ "Port", photo } << "Port";
        QTest::newRow("continued before") << QStringList{ "+ bleu", photo } << "windows24 bleu";
        QTest::newRow("the file's, for the element") << QStringList{ photo, "modifier", "photo" } << "photo";
    }
    void modifyingKeepsTheTitleThatTextsCite()
    {
        QFETCH(QStringList, steps);
        p->show(Domain::Image);
        choose(m_bitmap);
        p->command("ajouter");
        for (const QString &step : steps) {
            const bool isBehind = step.startsWith('+');
            if (step.contains('/')) {
                choose(step);
            } else if (step == "modifier") {
                answer(step, Answer::Yes);
            } else {
                isBehind ? box("TextTitre").end(false) : box("TextTitre").selectAll();
                QTest::keyClick(&box("TextTitre"), Qt::Key_Delete);
                QTest::keyClicks(&box("TextTitre"), step.sliced(isBehind));
            }
        }
        answer("modifier", Answer::Yes);
        QCOMPARE(said().isEmpty(), !steps.last().isEmpty());
        QTEST(p->base().media(Domain::Image).get(*p->tab().selectedElement())->libelle, "stored");
    }

    void aTitleThatWasGivenUpDoesNotComeBack()
    {
        p->show(Domain::Image);
        QTest::keyClicks(&box("TextTitre"), "Port");
        answer("nouvelle", Answer::Yes);
        choose(m_bitmap);
        QCOMPARE(box("TextTitre").text(), "windows24");
    }

    void whatWasTypedOverTheFactsStays()
    {
        p->show(Domain::Image);
        choose(m_bitmap);
        box("TextLargeurImage").setText("700");
        description().setPlainText("Un port");
        choose(TEST_DATA "/media/photo.jpg");
        QCOMPARE(box("TextLargeurImage").text() + box("TextHauteurImage").text(), "700");
        QCOMPARE(description().toPlainText(), "Un port");
    }

    void sequenceDetailsBelongToTheirOwnTab()
    {
        const RecordId first = p->document().id();
        p->show(Domain::Film);
        const QStringList fresh = inSequenceForm();
        const QStringList typed = inSequenceForm(changeEverything);
        p->show(Domain::Fichier);
        p->command("nouvelle");
        p->show(p->newDocument("Autre"), Domain::Film);
        QCOMPARE(inSequenceForm(), fresh);
        p->show(first, Domain::Film);
        QCOMPARE(inSequenceForm(), typed);
        inSequenceForm([](QWidget &dialog) {
            dialog.findChild<QAbstractButton *>("CheckSonFilm")->click();
            QVERIFY(!dialog.findChild<QWidget *>("Option44")->isEnabled());
        });
        QVERIFY(!p->control<QAbstractButton>("CheckSonFilm")->isChecked());
        answer("nouvelle", Answer::Yes);
        QCOMPARE(inSequenceForm(), fresh);
    }

    void imagesPerSecondAreTwoDigits()
    {
        p->show(Domain::Film);
        inSequenceForm([](QWidget &dialog) {
            auto *box = dialog.findChild<QLineEdit *>("MaskNbImage");
            box->setText("5");
            emit box->editingFinished();
            QCOMPARE(box->displayText(), "05");
        });
        add("Divers", "Lent");
        MediaElement film = *p->base().media(Domain::Film).get(*p->tab().selectedElement());
        QCOMPARE(film.image, "05");

        film.image = "5_";
        QVERIFY(p->base().media(Domain::Film).update(film));
        p->tab().showElement(film.id);
        QVERIFY(inSequenceForm().contains("MaskNbImage=05"));
        QVERIFY(!p->tab().hasTypedChanges());
        answer("modifier", Answer::Yes);
        QCOMPARE(p->base().media(Domain::Film).get(film.id)->image, "5");
    }

    void aDateBeginsAtItsStartWhereverTheClickFalls()
    {
        p->show(Domain::Film);
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        QLineEdit &date = box("MaskDateCreationFilm"); // shows today's
        const QPoint end(date.width() - 5, date.height() / 2);
        QTest::mouseClick(&date, Qt::LeftButton, {}, end);
        QTest::keyClicks(&date, "12052001");
        QCOMPARE(date.displayText(), "12/05/2001");
        box("TextTitre").setFocus();
        QTest::mouseClick(&date, Qt::LeftButton, {}, end); // a typed year can be corrected
        QVERIFY(date.cursorPosition() > 5);

        answer("nouvelle", Answer::Yes); // empties the date
        QTest::mouseClick(&date, Qt::LeftButton, {}, end);
        QTest::keyClicks(&date, "12052001");
        QCOMPARE(date.displayText(), "12/05/2001");

        date.clear();
        box("TextTitre").setFocus();
        QTest::mouseClick(&date, Qt::LeftButton, {}, end);
        QFocusEvent windowIsBack(QEvent::FocusIn, Qt::ActiveWindowFocusReason);
        QApplication::sendEvent(&date, &windowIsBack);
        QTest::mouseClick(&date, Qt::LeftButton, {}, end);
        QCOMPARE(date.cursorPosition(), 0);
        // The next one chooses the place.
        QTest::mouseClick(&date, Qt::LeftButton, {}, end);
        QVERIFY(date.cursorPosition() > 5);
        QTest::mouseDClick(&date, Qt::LeftButton, {}, end);
        QTest::mouseRelease(&date, Qt::LeftButton, {}, end);
        QCOMPARE(date.cursorPosition(), 0);

        QLineEdit &duration = box("MaskDureeFilm"); // shows 00:00:00
        QTest::mouseClick(&duration, Qt::LeftButton, {}, { duration.width() - 5, duration.height() / 2 });
        QTest::keyClicks(&duration, "013000");
        QCOMPARE(duration.displayText(), "01:30:00");

        inSequenceForm([](QWidget &dialog) {
            auto *images = dialog.findChild<QLineEdit *>("MaskNbImage"); // shows 12
            QTest::mouseClick(images, Qt::LeftButton, {}, { images->width() - 5, images->height() / 2 });
            QTest::keyClicks(images, "25");
            QCOMPARE(images->displayText(), "25");
        });
    }

    void aDateGoesOnAfterALookElsewhere()
    {
        p->show(Domain::Film);
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        const std::pair<QLineEdit &, QStringList> typed[] = {
            { box("MaskDateCreationFilm"), { "1203", "1998", "12/03/1998" } },
            { box("MaskDureeFilm"), { "01", "30", "01:30:00" } },
        };
        const std::function<void()> looks[] = {
            [&] {
                p->show(Domain::Zozi);
                p->show(Domain::Film);
            },
            [&] { inSequenceForm(); },
        };
        for (const auto &[box, texts] : typed) {
            for (const auto &lookElsewhere : looks) {
                box.setFocus();
                box.setCursorPosition(0);
                QTest::keyClicks(&box, texts[0]);
                lookElsewhere();
                QTest::keyClicks(p->mainWindow().focusWidget(), texts[1]);
                QCOMPARE(box.displayText(), texts[2]);
            }
        }
    }

    void theNextFilmsDateIsTypedFromItsStart()
    {
        p->show(Domain::Film);
        QLineEdit &date = box("MaskDateCreationFilm");
        date.setText("12/03/1998");
        date.setFocus();
        date.setCursorPosition(0);
        QTest::keyClicks(&date, "13");
        add("Divers", "Jeudi");
        QTest::keyClicks(&date, "14");
        QCOMPARE(date.displayText(), "14/03/1998");
    }

    void aClickBehindTypedDigitsContinuesThem()
    {
        p->show(Domain::Film);
        QLineEdit &date = box("MaskDateCreationFilm");
        const QPoint end(date.width() - 5, date.height() / 2);
        const QPoint inTheYear(date.fontMetrics().horizontalAdvance("05/12/__") + 4, end.y());
        bool isProposed = true; // today, first
        for (const QPoint &place : { inTheYear, inTheYear, end }) {
            if (!std::exchange(isProposed, false))
                date.clear();
            date.setCursorPosition(0);
            QTest::keyClicks(&date, "0512");
            QTest::mouseClick(&date, Qt::LeftButton, {}, place);
            QTest::keyClicks(&date, "1998");
            QCOMPARE(date.displayText(), "05/12/1998");
        }
    }

    void anElementWhoseFileIsAwayCanBeModified()
    {
        p->show(Domain::Film);
        const QString path = p->path("clé usb.avi");
        QVERIFY(QFile::copy(m_film, path));
        choose(path);
        p->command("ajouter");
        QVERIFY(QFile::remove(path));
        MediaElement film = *p->base().media(Domain::Film).get(*p->tab().selectedElement());
        film.date = "vers 1930"; // more than the mask can hold
        QVERIFY(p->base().media(Domain::Film).update(film));
        p->tab().showElement(film.id);

        box("TextTitre").setText(film.libelle = "Parti");
        answer("modifier", Answer::Yes);
        QVERIFY(*p->base().media(Domain::Film).get(film.id) == film);
    }

    void aFullDiskKeepsBaseAndFields()
    {
        p->show(Domain::Son);
        type("Neuf", "Pluie", m_wave);
        description().setPlainText(QString("goutte ").repeated(5000));
        const QStringList typed = values();
        {
            const FullDisk full;
            p->command("ajouter");
        }
        QCOMPARE(std::exchange(p->host.errors, {}).size(), 1);
        QCOMPARE(values(), typed);
        QCOMPARE(p->lists(), "Neuf of 0:  of 0");
        QVERIFY(p->base().themes().list(p->document().id(), Domain::Son)->empty());
        p->command("ajouter");
        QCOMPARE(p->lists(), "Neuf of 1: [Pluie] of 1");
    }

    void copyPasteDuplicate_data() { allKinds(); }
    void copyPasteDuplicate()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        QVERIFY(!p->click("MenuContexteCopier") && !p->click("MenuContexteColler"));
        changeEverything(*p->control("ZoneSaisie"));
        add("Mer", "Port");
        const QStringList original = values();
        const RecordId first = p->document().id();
        p->host.inputs = { "Quai", std::nullopt };
        QVERIFY(p->click("MenuContexteDupliquer"));
        QCOMPARE(p->lists(), "Mer of 1: Port, [Quai] of 2");
        QVERIFY(p->click("MenuContexteColler"));
        QCOMPARE(p->listed(), QStringList({ "Port", "Quai" }));

        const RecordId second = p->newDocument("Autre");
        p->show(domain == Domain::Son ? Domain::Film : Domain::Son);
        QVERIFY(!p->click("MenuContexteColler"));
        p->show(domain);
        QVERIFY(p->click("MenuContexteColler"));
        QCOMPARE(p->lists(), "Divers of 1: [Port] of 1");
        QCOMPARE(values(), original);
        QVERIFY(p->click("MenuContexteColler"));
        QVERIFY(said().startsWith("Ajout impossible"));

        p->show(first, domain);
        p->select("Port");
        answer("effacer", Answer::Yes);
        p->show(second, domain);
        QVERIFY(p->click("MenuContexteColler"));
        QCOMPARE(said(), QString("Accès impossible à la référence %1 copiée").arg(QTest::currentDataTag()));

        QVERIFY(p->click("MenuBaseFermer"));
        p->newBase("Seconde");
        p->show(domain);
        QVERIFY(!p->click("MenuContexteColler"));
    }

    void searchInTheTheme()
    {
        p->show(Domain::Image);
        p->click("MenuEditionRechercher");
        QCOMPARE(said(), "Recherche impossible aucune Image dans la base");
        add("Ciel", "Nuage");
        add("Mer", "L’Été");
        add("Mer", "Port");
        box("TextTitre").setText("Port de pêche");
        p->host.inputs = { "l'éTÉ", "l'éTÉ", "Nuage" };
        p->host.answers = { Answer::No, Answer::Yes };
        p->click("MenuEditionRechercher");
        QCOMPARE(box("TextTitre").text(), "Port de pêche");
        p->click("MenuEditionRechercher");
        QCOMPARE(box("TextTitre").text(), "L’Été");
        p->click("MenuEditionRechercher");
        QCOMPARE(said(), "Libellé non trouvé.");
        QCOMPARE(p->lists(), "Mer of 2: [L’Été], Port of 2");
    }

    void theButtonsReachTheDesktop()
    {
        openTextsHere();
        const QString path = p->path("l'été #1 à 100%.txt");
        QVERIFY(writeFile(path, QByteArray("Pas un film.\n").repeated(50)));

        for (const Domain domain : { Domain::Image, Domain::Son, Domain::Fichier, Domain::Film }) {
            p->show(domain);
            auto *button = p->control<QAbstractButton>("(VoirImage|EcouterSon|JouerClip|ExeFichier)");
            button->click();
            QCOMPARE(said(), "Le champ Fichier doit être renseigné");
            box("TextFichier").setText("/parti");
            button->click();
            QCOMPARE(said(), "Fichier physique inexistant : \n/parti");
            p->host.files << path;
            QVERIFY(p->command("ouvrir"));
            QCOMPARE(box("TextFichier").text(), "/parti");
            box("TextFichier").setText(path);
            button->click();
            QTRY_COMPARE_WITH_TIMEOUT(m_opened, QStringList({ path, path }), 20000);
            m_opened.clear();
        }
        QVERIFY(said().startsWith("Impossible d'afficher la Séquence")); // the player had the first try
    }

    void onlyAProgramItselfIsStarted()
    {
        openTextsHere();
        const QString made = p->path("made"), program = p->path("l'outil"), script = p->path("script");
        QVERIFY(QDir().mkdir(made));
        qputenv("TMPDIR", made.toUtf8()); // where mktemp makes a file, if it gets no argument
        QVERIFY(QFile::copy(QStandardPaths::findExecutable("mktemp"), program));
        QVERIFY(writeFile(script, "#!/bin/sh\nmktemp\n"));
        QVERIFY(QFile::setPermissions(script, QFile::permissions(program)));

        p->show(Domain::Fichier);
        auto *button = p->control<QAbstractButton>("ExeFichier");
        box("TextFichier").setText(script);
        button->click();
        QTRY_COMPARE(m_opened, QStringList(script));
        p->host.files << program;
        QVERIFY(p->command("ouvrir"));
        QVERIFY(said().startsWith("Lancement document : " + program));
        box("TextFichier").setText(program);
        button->click();
        QTRY_COMPARE(QDir(made).entryList(QDir::Files).size(), 1);

        QVERIFY(QFile::setPermissions(program, QFile::ReadOwner));
        button->click();
        QVERIFY(said().startsWith("Lancement document : " + program));
        qunsetenv("TMPDIR");
        m_opened.clear();
    }

    void cameraPlaysTheTabsOwnFile()
    {
        p->show(Domain::Image);
        QVERIFY(!p->command("camera"));
        p->show(Domain::Son);
        QVERIFY(p->command("camera"));
        QVERIFY(said().startsWith("Pour lancer l'affichage d'un Film,"));
        add("Mer", "Vague");
        QVERIFY(p->command("camera"));
        auto *film = p->find<FilmControl>("ControleurFilm");
        QVERIFY(p->click("MenuBaseFermer")); // while it loads
        QTRY_VERIFY_WITH_TIMEOUT(film->isLoaded(), 20000);
        QCOMPARE(film->path(), m_wave);
        film->window()->close();
    }

    void thePlayerOpensAChosenFilm()
    {
        QVERIFY(p->click("MenuAffichageVideo"));
        auto *film = p->find<FilmControl>("ControleurFilm");
        p->host.files = { "", m_film };
        QVERIFY(p->click("Lib_ActiveMovie/Ouvrir"));
        QCOMPARE(film->path(), "");
        QVERIFY(p->click("Lib_ActiveMovie/Ouvrir"));
        QTRY_VERIFY_WITH_TIMEOUT(film->isLoaded(), 20000);
        QCOMPARE(film->path(), m_film);
        QCOMPARE(film->window()->windowTitle(), "redblue.avi");
        film->window()->close();
    }

    void f1AsksForTheTabsOwnPage()
    {
        p->show(Domain::Son);
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        box("TextTitre").setFocus();
        QTest::keyClick(&box("TextTitre"), Qt::Key_F1);
        QVERIFY(said().endsWith("/Médias.html")); // the test's help folder has no pages
    }

    void tabKeyGoesFromTopToBottom_data() { allKinds(); }
    void tabKeyGoesFromTopToBottom()
    {
        QFETCH(Domain, domain);
        p->show(domain);
        p->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&p->mainWindow()));
        box("TextTitre").setFocus();
        bool sawKindField = false;
        for (int i = 0; i < 30 && QApplication::focusWidget() != &description(); ++i) {
            sawKindField |= p->control("KindFields")->isAncestorOf(QApplication::focusWidget());
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        }
        QVERIFY(sawKindField && description().hasFocus());
        QTest::keyClick(&description(), Qt::Key_Tab);
        QVERIFY(!p->control("ZoneSaisie")->isAncestorOf(QApplication::focusWidget()));
    }
};

QTEST_MAIN(TestMediaTabs)
#include "tst_mediatabs.moc"
