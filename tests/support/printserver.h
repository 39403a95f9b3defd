#pragma once

#include "common/core/files.h"

#include <QCheckBox>
#include <QDialog>
#include <QDir>
#include <QProcess>
#include <QRadioButton>
#include <QRegularExpression>
#include <QSpinBox>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <csignal>
#include <functional>
#include <sys/prctl.h>

// A print server of the test's own, with one printer whose paper is a PDF file. The programs find it instead
// of the machine's.
class PrintServer
{
public:
    PrintServer()
    {
        if (!missing().isEmpty())
            return;
        // Root's server runs its filters as another user, who must reach the jobs.
        QFile::setPermissions(m_folder.path(), QFile::Permissions(0x7055));
        qputenv("CUPS_SERVER", path("socket").toUtf8());
        m_server.setProcessChannelMode(QProcess::MergedChannels);
        m_server.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); }); // when the test crashes
        m_server.start(
            tool("cupsd"), { "-f", "-c", write("cupsd.conf", settings()), "-s", write("files", folders()) });
        const auto isReady = [this] { return run("lpstat", { "-r" }) == "scheduler is running\n"; };
        if (!QTest::qWaitFor(isReady, patience))
            QFAIL(("cupsd does not start: " + m_server.readAll()).constData());
        addDefaultPrinter("Papier");
    }
    ~PrintServer()
    {
        m_server.terminate();
        m_server.waitForFinished();
    }

    // The first program that it needs and that is not installed.
    static QString missing()
    {
        for (const char *name : { "cupsd", "lpadmin", "lpstat", "pdftotext" })
            if (tool(name).isEmpty())
                return name;
        return QFileInfo::exists("/usr/lib/cups/filter/pdftopdf") ? QString() : "pdftopdf";
    }

    // The pages that came out of the last job, each by the "1 / 3" at its foot. Waits for them.
    QStringList pages()
    {
        if (!isPrinted())
            return { "The job does not end" };
        QStringList feet;
        static const QRegularExpression foot("\\d+ / \\d+(?=\\s*\f)");
        const QString text = run("pdftotext", { path("paper"), "-" });
        for (const QRegularExpressionMatch &match : foot.globalMatch(text))
            feet += match.captured();
        return feet;
    }
    // From the edge of the paper to the first word of the last job, in millimetres. Waits for it.
    int leftMargin()
    {
        static const QRegularExpression word("<word xMin=\"([^\"]+)");
        const QString text = isPrinted() ? run("pdftotext", { "-bbox", path("paper"), "-" }) : QString();
        return qRound(word.match(text).captured(1).toDouble() * 25.4 / 72);
    }
    // One more, by the size of its paper and what it can print on, in points.
    void addPrinter(const QString &name, const QByteArray &paper, const QByteArray &area) const
    {
        const QString model
            = write("a.ppd", QByteArray(printer).replace("PAPER", paper).replace("AREA", area));
        run("lpadmin", { "-p", name, "-E", "-v", "file:" + path("paper"), "-P", model });
    }
    // Since it was started.
    qsizetype jobs() { return run("lpstat", { "-W", "all", "-o" }).count('\n'); }
    void refuseJobs() { run("cupsreject", { "Papier" }); }

    // The first two pages, twice, from back to front.
    static void orderPages(QDialog &dialog)
    {
        dialog.findChild<QRadioButton *>("printRange")->click();
        dialog.findChild<QSpinBox *>("from")->setValue(1);
        dialog.findChild<QSpinBox *>("to")->setValue(2);
        dialog.findChild<QSpinBox *>("copies")->setValue(2);
        dialog.findChild<QCheckBox *>("reverse")->click();
        dialog.accept();
    }

    // One order makes one job, with the pages, copies and order that orderPages() asked for. A refused job is
    // told among the errors of the program.
    void checkJobs(const std::function<void()> &print, const QStringList &errors)
    {
        print();
        QCOMPARE(pages(), QStringList({ "2 / 3", "1 / 3", "2 / 3", "1 / 3" }));
        QCOMPARE(jobs(), 1);
        QVERIFY(errors.isEmpty());

        addDefaultPrinter("Autre"); // the program stays with the printer of the first job
        refuseJobs();
        print();
        QVERIFY(errors.join('|').endsWith("L'imprimante n'a pas pris le document"));
        QCOMPARE(jobs(), 1);
    }

private:
    static constexpr int patience = 30000; // a loaded machine may starve it

    bool isPrinted()
    {
        return QTest::qWaitFor([this] { return run("lpstat", { "-o" }).isEmpty(); }, patience);
    }
    static QString tool(const QString &name)
    {
        const QString found = QStandardPaths::findExecutable(name);
        return found.isEmpty() ? QStandardPaths::findExecutable(name, { "/usr/sbin" }) : found;
    }
    QString path(const QString &name) const { return m_folder.filePath(name); }
    QString write(const QString &name, const QByteArray &text) const
    {
        return writeFile(path(name), text) ? path(name) : QString();
    }
    void addDefaultPrinter(const QString &name) const
    {
        addPrinter(name, "595 842", "0 0 595 842");
        run("lpadmin", { "-d", name });
    }
    QString run(const QString &name, const QStringList &arguments) const
    {
        QProcess process;
        process.start(tool(name), arguments);
        process.waitForFinished(patience);
        return QString::fromUtf8(process.readAllStandardOutput());
    }

    QByteArray settings() const
    {
        return "Listen " + path("socket").toUtf8()
            + "\nBrowsing No\nDefaultAuthType None\n<Location />\nAllow all\n</Location>\n"
              "<Policy default>\n<Limit All>\nAllow all\n</Limit>\n</Policy>\n";
    }
    QByteArray folders() const
    {
        QByteArray text = "FileDevice Yes\nServerBin /usr/lib/cups\n";
        for (const char *folder : { "ServerRoot", "StateDir", "CacheDir", "RequestRoot", "TempDir" }) {
            QDir().mkdir(path(folder));
            text += folder + (' ' + path(folder).toUtf8()) + '\n';
        }
        for (const char *file : { "Printcap", "AccessLog", "ErrorLog", "PageLog" })
            text += file + (' ' + path(file).toUtf8()) + '\n';
        return text;
    }
    static constexpr char printer[] = R"(*PPD-Adobe: "4.3"
*LanguageEncoding: ISOLatin1
*ModelName: "Papier"
*NickName: "Papier"
*cupsManualCopies: True
*cupsFilter2: "application/vnd.cups-pdf application/pdf 0 -"
*OpenUI *PageSize: PickOne
*DefaultPageSize: Feuille
*PageSize Feuille: "<</PageSize[PAPER]>>setpagedevice"
*CloseUI: *PageSize
*DefaultImageableArea: Feuille
*ImageableArea Feuille: "AREA"
*DefaultPaperDimension: Feuille
*PaperDimension Feuille: "PAPER"
)";

    QTemporaryDir m_folder;
    QProcess m_server;
};
