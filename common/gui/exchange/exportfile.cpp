#include "common/gui/exchange/exportfile.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/documents/exchange/helpproject.h"
#include "common/gui/dialogs/dialogs.h"

#include <QButtonGroup>
#include <QDialog>
#include <QLabel>
#include <QRadioButton>

FormatChoice::FormatChoice(QDialog &window, const ExportContext &context)
    : m_formats(new QButtonGroup(&window))
    , m_types(new QButtonGroup(&window))
{
    const auto button = [&](const QString &name) { return window.findChild<QRadioButton *>(name); };
    const std::pair<QString, FormatExport> formats[] = { { "OptionTXT", FormatExport::Texte },
        { "OptionRTF", FormatExport::Rtf }, { "OptionHTML", FormatExport::Html } };
    for (const auto &[name, format] : formats)
        if (QRadioButton *offered = button(name)) // not every window has every format
            m_formats->addButton(offered, int(format));
    if (QRadioButton *separated = button("OptionSPV"))
        m_formats->addButton(separated); // its id is negative, so the kept format stays
    m_types->addButton(button("OptionForeHelp"), int(TypeRtf::ForeHelp));
    m_types->addButton(button("OptionWord6"), int(TypeRtf::Word));
    m_types->addButton(button("OptionAideEdit"), int(TypeRtf::AideEdit));

    auto *applications = window.findChild<QWidget *>("EnteteRTF");
    auto *htmlOptions = window.findChild<QAbstractButton *>("OptHTML");
    const std::pair<QRadioButton *, QWidget *> dependents[]
        = { { button("OptionRTF"), applications }, { button("OptionHTML"), htmlOptions } };
    for (const auto &[format, dependent] : dependents) {
        dependent->setEnabled(format->isChecked());
        QObject::connect(format, &QRadioButton::toggled, dependent, &QWidget::setEnabled);
    }
    QObject::connect(htmlOptions, &QAbstractButton::clicked, &window,
        [&window, groups = context.htmlGroups] { editHtmlOptions(&window, groups); });

    // The last choice may be a format of another window: then this one's usual format is chosen.
    if (QAbstractButton *last = m_formats->button(int(context.lastFormat.format)))
        last->setChecked(true);
    if (QAbstractButton *last = m_types->button(int(context.lastFormat.typeRtf)))
        last->setChecked(true);
    m_formats->checkedButton()->setFocus(); // not the first one, which the space bar would choose
    QObject::connect(&window, &QDialog::finished, &window, [choice = *this, context, shown = format()] {
        const bool isChosen = choice.m_formats->checkedId() > 0 && choice.format() != shown;
        if (context.keepFormat)
            context.keepFormat({ isChosen ? choice.format() : context.lastFormat.format, choice.typeRtf() });
    });
}

FormatExport FormatChoice::format() const
{
    return FormatExport(m_formats->checkedId());
}

TypeRtf FormatChoice::typeRtf() const
{
    return TypeRtf(m_types->checkedId());
}

QString filterOf(FormatExport format)
{
    if (format == FormatExport::Html)
        return "Fichiers HTML (*.htm)|*.htm";
    return format == FormatExport::Rtf ? "Rich Text File (*.rtf)|*.rtf" : "Fichiers TXT (*.txt)|*.txt";
}

namespace
{

// Why an export cannot have this name, or nothing.
QString nameRefusal(
    const ExportContext &context, const QString &path, const QStringList &sideFiles, bool hasProject)
{
    for (const QString &written : QStringList(path) + sideFiles)
        for (const QString &open : context.openFiles)
            if (sameFile(open, written))
                return openFileRefusal(written);
    return hasProject ? helpFileNameRefusal(path) : QString();
}

// Empty when the user cancels.
QString askFile(const ExportContext &context, const ExportOrder &order)
{
    const bool hasProject = order.format == FormatExport::Rtf && order.typeRtf == TypeRtf::AideEdit;
    const auto sideFilesOf = hasProject ? helpSideFiles : order.sideFiles;
    const QString filter
        = order.filter.isEmpty() ? filterOf(order.format) + '|' + allFilesFilter : order.filter;
    QString proposed = context.folder.isEmpty() ? order.proposed : context.folder + '/' + order.proposed;
    for (;;) {
        const QString path = sGetDialogSaveFile(proposed, order.title, filter, exportExtension(order.format));
        if (path.isEmpty())
            return path;
        const QStringList sideFiles = sideFilesOf ? sideFilesOf(path) : QStringList();
        const QString refusal = nameRefusal(context, path, sideFiles, hasProject);
        const QString question = replacementQuestion(sideFiles);
        if (refusal.isEmpty() && (question.isEmpty() || confirmed(question, Answer::No)))
            return path;
        if (!refusal.isEmpty())
            InfoMessage(refusal);
        proposed = path; // the user names another one
    }
}

void showInPanel(const QDialog *window, const QString &text)
{
    if (QLabel *panel = window ? window->findChild<QLabel *>("PanelAide") : nullptr)
        panel->setText(text);
}

Result<ExportFiles> contentOf(const ExportOrder &order, const QString &path)
{
    try {
        return order.content(path);
    } catch (const std::exception &failure) { // a StoredText that cannot be read
        return Result<ExportFiles>::failed(QString::fromUtf8(failure.what()));
    }
}

} // namespace

bool exportFile(const ExportContext &context, const ExportOrder &order, QDialog *window)
{
    const QString path = askFile(context, order);
    if (path.isEmpty())
        return false;
    QString sentence = order.failureText;
    showInPanel(window, order.helpLine.isEmpty() ? order.busyText : order.helpLine);
    const Outcome written = whileWaiting(order.busyText, [&] {
        const Result<ExportFiles> files = contentOf(order, path);
        if (!files)
            return Outcome::failed(files.reason());
        if (!order.fileFailureText.isEmpty())
            sentence = order.fileFailureText;
        return writeExport(*files, order.format, order.writeFailureText);
    });
    showInPanel(window, {});
    if (!written) {
        ErrorReport(sentence.replace("%1", path), written.reason());
        return false;
    }
    if (context.exported)
        context.exported(order, path);
    if (window)
        window->accept();
    if (order.format == FormatExport::Html && confirmed(order.viewQuestion))
        OpenInWebBrowser(path);
    return true;
}
