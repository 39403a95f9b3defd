#include "common/core/settings.h"
#include "common/core/table.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"
#include "common/gui/application/waitwindow.h"
#include "common/gui/devices/prtpreview.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/windows/colourpicker.h"
#include "common/gui/windows/gridliste.h"
#include "common/gui/windows/htmloptions.h"
#include "common/gui/windows/systeminfowindow.h"
#include "common/gui/windows/voirdata.h"

#include <QAction>
#include <QComboBox>
#include <QDir>
#include <QGroupBox>
#include <QLabel>
#include <QPrintDialog>
#include <QPrinter>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <functional>

using Open = std::function<void()>;

// Every window of the library as a user gets it: in French, and with nothing cut off.
class TestWindows : public QObject
{
    Q_OBJECT

private slots:
    void window_data();
    void window();

private:
    QTemporaryDir m_folder;
    IniFile m_settings{ m_folder.filePath("Programme.ini") };
    GuiHost m_host{ "Programme", "1.0.0", m_settings, m_folder.path() };
};

namespace
{

QWidget *frontWindow()
{
    if (QWidget *modal = QApplication::activeModalWidget())
        return modal;
    for (QWidget *widget : QApplication::topLevelWidgets())
        if (widget->isVisible())
            return widget;
    return nullptr;
}

// What a label or a button shows of itself, against what its text takes.
QStringList cutOff(const QWidget *window)
{
    QStringList cut;
    for (const QWidget *widget : window->findChildren<QWidget *>()) {
        const auto *label = qobject_cast<const QLabel *>(widget);
        const QString text
            = widget->property(qobject_cast<const QGroupBox *>(widget) ? "title" : "text").toString();
        const bool speaks = label || widget->inherits("QAbstractButton") || widget->inherits("QGroupBox");
        if (!speaks || !widget->isVisible() || text.isEmpty())
            continue;
        const QSize needed = label && label->wordWrap() ? QSize(0, label->heightForWidth(label->width()))
                                                        : widget->minimumSizeHint();
        const QSize shown = widget->visibleRegion().boundingRect().size();
        if (shown.width() < needed.width() || shown.height() < needed.height())
            cut += QString("%1 \"%2\"").arg(widget->objectName(), text);
    }
    return cut;
}

QStringList englishTexts(const QWidget *window)
{
    QStringList texts{ window->windowTitle() };
    for (const QObject *object : window->findChildren<QObject *>()) {
        for (const char *name :
            { "text", "title", "toolTip", "statusTip", "placeholderText", "accessibleName" })
            texts += object->property(name).toString();
        if (const auto *list = qobject_cast<const QComboBox *>(object))
            for (int i = 0; i < list->count(); ++i)
                texts += list->itemText(i);
    }
    static const QRegularExpression english("\\b(the|of|and|to|is|this|cancel|close|open|save|print|yes|help|"
                                            "apply|file|files|folder|look|name|date|"
                                            "size|next|previous|first|last|show|fit|zoom in|zoom out|page "
                                            "setup|search|color|off|side|printing|"
                                            "pages? from|value|advanced|settings|default)\\b",
        QRegularExpression::CaseInsensitiveOption);
    texts = texts.filter(english);
    texts.removeIf([](const QString &text) { return QDir::isAbsolutePath(text); }); // folders have any name
    return texts;
}

} // namespace

void TestWindows::window_data()
{
    static const Table table{ { "Clé", "Titre" }, { { "[Hugo 62]", "Les Misérables" } } };
    static const QString question = "Souhaitez-vous imprimer tous les résultats de la recherche ?";
    const QList<std::pair<const char *, Open>> windows{
        { "message", [] { InfoMessage("Impression impossible."); } },
        { "question", [] { AskQuestion(question); } },
        { "input", [] { GetDialogSaisie("Nouveau nom :", "Été"); } },
        { "choice",
            [] {
                iGetDialogSelect(question, { "CSV", "PRN", "TXT" });
            } },
        { "file to open", [] { sGetDialogOpenFile(); } },
        { "file to save",
            [] { sGetDialogSaveFile("a.txt", "Enregistrer", "Fichiers TXT (*.txt)|*.txt", ".txt"); } },
        { "waiting",
            [] {
                WaitWindow wait(nullptr);
                wait.say("Sauvegarde de la base Zozi, patientez s.v.p...");
                QCoreApplication::processEvents();
            } },
        { "text", [] { showTextWindow("Un texte."); } },
        { "lines",
            [] {
                ListeInfos({ "b", "a" }, nullptr).exec();
            } },
        { "colour", [] { sGetDialogRGBbyString("#3080C0"); } },
        { "HTML options", [] { editHtmlOptions(nullptr); } },
        { "HTML options with frames",
            [] { editHtmlOptions(nullptr, HtmlGroup::Frames | HtmlGroup::ImagePrefix); } },
        { "table", [] { chooseInTable(table, "Références de la bibliographie"); } },
        { "system", [] { showSystemInfo(); } },
        { "preview", [] { PrtPreview().DisplayGrid(table); } },
        { "printer",
            [] {
                QPrinter printer;
                QPrintDialog(&printer).exec();
            } },
    };
    QTest::addColumn<Open>("open");
    for (const auto &[name, open] : windows)
        QTest::newRow(name) << open;
}

void TestWindows::window()
{
    QFETCH(Open, open);
    bool seen = false;
    QStringList cut, english;
    QTimer::singleShot(0, this, [&] {
        QWidget *window = frontWindow();
        if (!window)
            return;
        for (const QSize size : { window->size(), QSize(1, 1), QSize(1000, 700) }) {
            window->resize(size);
            QTest::qWait(10);
            cut += cutOff(window);
        }
        english = englishTexts(window);
        seen = true;
        window->close();
    });
    open();
    QTRY_VERIFY(seen);
    QCOMPARE(cut.join("\n"), QString());
    QCOMPARE(english.join("\n"), QString());
}

int main(int argc, char **argv)
{
    Application application(argc, argv);
    TestWindows test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_windows.moc"
