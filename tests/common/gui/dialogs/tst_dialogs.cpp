#include "common/core/settings.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDialog>
#include <QDir>
#include <QFile>
#include <QFileDialog>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <fcntl.h>

namespace
{

// Does something with each dialog that comes up, until the guard ends.
class User
{
public:
    explicit User(std::function<void(QDialog &)> act)
    {
        m_poll.start(20);
        QObject::connect(&m_poll, &QTimer::timeout, &m_poll, [act] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            if (!dialog || dialog->property("met").toBool())
                return;
            dialog->setProperty("met", true);
            // Not from this timer itself: it stands still while the act opens a further dialog.
            QTimer::singleShot(0, dialog, [=] { act(*dialog); });
        });
    }

private:
    QTimer m_poll;
};

const char *MemoFilter = "Fichiers mémo (*.MMO)|*.MMO|Pages (*.htm)|*.htm;*.html|Tous les fichiers (*.*)|*.*";

} // namespace

class tst_Dialogs : public QObject
{
    Q_OBJECT

private slots:
    void fileNames_data();
    void fileNames();
    void filtersIgnoreLetterCase();
    void theProposedFileChoosesTheFilter();
    void aNewFileGetsTheSuffixOfTheChosenFilter();
    void aTypedPathOpensItsFile();
    void listingOpensNoFile();
    void input();
    void choice();

private:
    QTemporaryDir m_folder;
    IniFile m_settings{ m_folder.filePath("test.ini") };
    GuiHost m_host{ "Programme", "1.0.0", m_settings, m_folder.path() };
};

void tst_Dialogs::fileNames_data()
{
    QTest::addColumn<FileQuestion::Kind>("kind");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QMessageBox::StandardButton>("reply"); // to a message box that comes up
    QTest::addColumn<bool>("asked");
    QTest::addColumn<QString>("chosen");

    const auto no = QMessageBox::No, yes = QMessageBox::Yes;
    QTest::newRow("new name gets the suffix") << FileQuestion::Save << "Été" << no << false << "Été.MMO";
    QTest::newRow("own suffix stays") << FileQuestion::Save << "Été.txt" << no << false << "Été.txt";
    QTest::newRow("a dot is no suffix")
        << FileQuestion::Save << "M. Hugo 3.12" << no << false << "M. Hugo 3.12.MMO";
    QTest::newRow("quotes make no list of names")
        << FileQuestion::Save << "Le \"vrai\" pont" << no << false << "Le 'vrai' pont.MMO";
    QTest::newRow("replaces after a yes") << FileQuestion::Save << "NOTES" << yes << true << "notes.mmo";
    QTest::newRow("replaces in the home folder")
        << FileQuestion::Save << "~/NOTES" << yes << true << "notes.mmo";
    QTest::newRow("keeps after a no") << FileQuestion::Save << "notes" << no << true << "";
    QTest::newRow("begins after a yes") << FileQuestion::New << "Été" << yes << true << "Été.MMO";
    QTest::newRow("begins nothing after a no") << FileQuestion::New << "Été" << no << true << "";
    QTest::newRow("opens without suffix") << FileQuestion::Open << "Notes" << no << false << "notes.mmo";
    QTest::newRow("opens a file that has none")
        << FileQuestion::Open << "LISEZMOI" << no << false << "LISEZMOI";
    QTest::newRow("opens nothing that is missing") << FileQuestion::Open << "absent" << yes << true << "";
}

void tst_Dialogs::fileNames()
{
    QFETCH(const FileQuestion::Kind, kind);
    QFETCH(const QString, typed);
    QFETCH(const QMessageBox::StandardButton, reply);
    QFETCH(const QString, chosen);

    QTemporaryDir folder;
    const QByteArray home = qgetenv("HOME");
    const auto goHome = qScopeGuard([&] { qputenv("HOME", home); });
    qputenv("HOME", QFile::encodeName(folder.path()));
    for (const char *name : { "notes.mmo", "LISEZMOI" })
        QVERIFY(QFile(folder.filePath(name)).open(QIODevice::WriteOnly));

    bool asked = false;
    QTimer giveUp;
    const User user([&](QDialog &dialog) {
        if (auto *chooser = qobject_cast<QFileDialog *>(&dialog)) {
            connect(&giveUp, &QTimer::timeout, chooser, &QDialog::reject);
            giveUp.start(chosen.isEmpty() ? 1500 : 30000); // only a refused name leaves the chooser open
            auto *name = chooser->findChild<QLineEdit *>("fileNameEdit");
            name->setText(typed);
            QTest::keyClick(name, Qt::Key_Return);
        } else if (auto *box = qobject_cast<QMessageBox *>(&dialog)) {
            asked = true;
            QAbstractButton *button = box->button(reply);
            (button ? button : box->buttons().first())->click();
        }
    });
    const auto choose = kind == FileQuestion::Open ? sGetDialogOpenFile
        : kind == FileQuestion::Save               ? sGetDialogSaveFile
                                                   : sGetDialogNewFile;
    const QString path = choose(folder.path(), "Fichier", MemoFilter, ".MMO");
    QCOMPARE(path, chosen.isEmpty() ? QString() : folder.filePath(chosen));
    QTEST(asked, "asked");
}

void tst_Dialogs::filtersIgnoreLetterCase()
{
    QTemporaryDir folder;
    for (const char *name : { "a.mmo", "b.MMO", "c.Html", "SANS" })
        QVERIFY(QFile(folder.filePath(name)).open(QIODevice::WriteOnly));
    const QStringList expected{ "a.mmo b.MMO", "c.Html", "SANS a.mmo b.MMO c.Html" };
    QStringList shown;
    const User user([&](QDialog &dialog) {
        auto &chooser = dynamic_cast<QFileDialog &>(dialog);
        const auto *list = chooser.findChild<QListView *>("listView");
        const auto listed = [list] {
            QStringList names;
            for (int row = 0; row < list->model()->rowCount(list->rootIndex()); ++row)
                names << list->model()->index(row, 0, list->rootIndex()).data().toString();
            names.sort();
            return names.join(' ');
        };
        for (const QString &filter : chooser.nameFilters()) {
            chooser.selectNameFilter(filter);
            // The folder is read on another thread.
            std::ignore = QTest::qWaitFor([&] { return listed() == expected.value(shown.size()); });
            shown << listed();
        }
        dialog.reject();
    });
    QCOMPARE(sGetDialogOpenFile(folder.path(), "Fichier", MemoFilter, ".MMO"), "");
    QCOMPARE(shown, expected);
}

void tst_Dialogs::theProposedFileChoosesTheFilter()
{
    const QTemporaryDir folder;
    QStringList filters;
    const User user([&](QDialog &dialog) {
        filters << dynamic_cast<QFileDialog &>(dialog).selectedNameFilter().section(' ', 0, 0);
        dialog.reject();
    });
    for (const QString &proposed : { folder.path(), folder.filePath("notes.mmo"),
             folder.filePath("page.HTML"), folder.filePath("film.avi"), QString("*.mmo"), QString() })
        QCOMPARE(sGetDialogOpenFile(proposed, "Fichier", MemoFilter, ".MMO"), "");
    QCOMPARE(filters, QStringList({ "Fichiers", "Fichiers", "Pages", "Tous", "Fichiers", "Tous" }));
}

void tst_Dialogs::aNewFileGetsTheSuffixOfTheChosenFilter()
{
    const QTemporaryDir folder;
    const User user([&](QDialog &dialog) {
        QTest::keyClick(dialog.findChild<QComboBox *>("fileTypeCombo"), Qt::Key_Down);
        auto *name = dialog.findChild<QLineEdit *>("fileNameEdit");
        name->setText("Été");
        QTest::keyClick(name, Qt::Key_Return);
    });
    QCOMPARE(sGetDialogSaveFile(folder.path(), "Fichier", MemoFilter, ".MMO"), folder.filePath("Été.htm"));
}

// While it is typed Qt selects the folders on its way in the list.
void tst_Dialogs::aTypedPathOpensItsFile()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("Cours/notes.MMO");
    QVERIFY(QDir(folder.path()).mkdir("Cours") && QFile(path).open(QIODevice::WriteOnly));
    const User user([&](QDialog &dialog) {
        auto *list = dialog.findChild<QListView *>("listView");
        QTRY_COMPARE(list->model()->rowCount(list->rootIndex()), 1);
        auto *name = dialog.findChild<QLineEdit *>("fileNameEdit");
        name->setText(path);
        list->setCurrentIndex(list->model()->index(0, 0, list->rootIndex()));
        QTest::keyClick(name, Qt::Key_Return);
        QTimer::singleShot(1000, &dialog, &QDialog::reject);
    });
    QCOMPARE(sGetDialogOpenFile(folder.path(), "Fichier", MemoFilter, ".MMO"), path);
}

void tst_Dialogs::listingOpensNoFile()
{
    const QTemporaryDir folder;
    QFile base(folder.filePath("Herbier.bdd"));
    QVERIFY(base.open(QIODevice::ReadWrite) && base.write("chiffré") > 0 && base.flush());
    struct flock lock {
        .l_type = F_WRLCK, .l_whence = SEEK_SET
    };
    QCOMPARE(fcntl(base.handle(), F_SETLK, &lock), 0); // any handle that is closed would drop it
    bool listed = false;
    const User user([&](QDialog &dialog) {
        const auto *list = dialog.findChild<QListView *>("listView");
        listed = QTest::qWaitFor([&] { return list->model()->rowCount(list->rootIndex()) == 1; });
        dialog.reject();
    });
    sGetDialogOpenFile(folder.path(), "Ouvrir", "Tous les fichiers (*.*)|*.*");
    QVERIFY(listed);
    QCOMPARE(fcntl(base.handle(), F_OFD_GETLK, &lock), 0); // this kind of query sees our own lock
    QCOMPARE(lock.l_type, F_WRLCK);
}

void tst_Dialogs::input()
{
    const auto typeAnd = [](Qt::Key key) {
        return [=](QDialog &dialog) {
            QTest::keyClicks(QApplication::focusWidget(), "neuf"); // replaces the text proposed
            QTest::keyClick(&dialog, key);
        };
    };
    {
        const User user(typeAnd(Qt::Key_Return));
        QCOMPARE(GetDialogSaisie("Nom :", "vieux"), "neuf");
    }
    const User user(typeAnd(Qt::Key_Escape));
    QVERIFY(!GetDialogSaisie("Nom :", "vieux"));
}

void tst_Dialogs::choice()
{
    const QStringList options{ "Un", "Deux", "Trois" };
    {
        const User user([](QDialog &dialog) { QTest::keyClick(&dialog, Qt::Key_Return); });
        QCOMPARE(iGetDialogSelect("?", options, 2), 2);
    }
    {
        const User user([](QDialog &dialog) {
            dialog.findChild<QAbstractButton *>("SelOptions_1")->click();
            QVERIFY(!dialog.findChild<QWidget *>("SelOptions_2")->isVisible());
            dialog.findChild<QAbstractButton *>("Oui")->click();
        });
        QCOMPARE(iGetDialogSelect("?", options.first(2)), 1);
    }
    const User user([](QDialog &dialog) { QTest::keyClick(&dialog, Qt::Key_Escape); });
    QVERIFY(!iGetDialogSelect("?", options));
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_Dialogs test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_dialogs.moc"
