#include "velmo/exchange/exportfile.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/documents/exchange/helpproject.h"
#include "common/gui/dialogs.h"
#include "common/gui/windows/htmloptions.h"

#include <QButtonGroup>
#include <QDialog>
#include <QFileInfo>
#include <QRadioButton>

namespace velmo
{

FormatChoice::FormatChoice(QDialog &window)
    : m_formats(new QButtonGroup(&window))
    , m_types(new QButtonGroup(&window))
{
    const auto button = [&](const QString &name) { return window.findChild<QRadioButton *>(name); };
    m_formats->addButton(button("OptionTXT"), int(FormatExport::Texte));
    m_formats->addButton(button("OptionRTF"), int(FormatExport::Rtf));
    m_formats->addButton(button("OptionHTML"), int(FormatExport::Html));
    if (QRadioButton *separated = button("OptionSPV"))
        m_formats->addButton(separated); // its number is no option's, so the stored format stays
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
    QObject::connect(
        htmlOptions, &QAbstractButton::clicked, &window, [&window] { editHtmlOptions(&window); });
}

void FormatChoice::select(const Options &options)
{
    m_formats->button(options.formatExport)->setChecked(true);
    m_types->button(options.typeRtf)->setChecked(true);
}

void FormatChoice::store(Options &options) const
{
    if (m_formats->checkedId() > 0)
        options.formatExport = m_formats->checkedId();
    options.typeRtf = m_types->checkedId();
}

FormatExport FormatChoice::format() const
{
    return FormatExport(m_formats->checkedId());
}

TypeRtf FormatChoice::typeRtf() const
{
    return TypeRtf(m_types->checkedId());
}

namespace
{

QString filterOf(FormatExport format)
{
    const QString all = "|Tous les fichiers (*.*)|*.*";
    switch (format) {
    case FormatExport::Texte:
        return "Fichiers TXT (*.txt)|*.txt" + all;
    case FormatExport::Rtf:
        return "Rich Text File (*.rtf)|*.rtf" + all;
    case FormatExport::Html:
        break;
    }
    return "Fichiers HTML (*.htm)|*.htm" + all;
}

// Why an export cannot have this name, or nothing.
QString refusNom(const Session &session, const QString &path, bool hasProject)
{
    for (const Kind kind : allKinds)
        if (const Document *open = session.document(kind); open && sameFile(open->path(), path))
            return openFileRefusal(path);
    return hasProject ? helpFileNameRefusal(path) : QString();
}

// Empty when the user steps back.
QString askFile(const Session &session, const ExportOrder &order, const QString &folder)
{
    const bool hasProject = order.format == FormatExport::Rtf && order.typeRtf == TypeRtf::AideEdit;
    QString proposed = folder + '/' + order.proposed;
    for (;;) {
        const QString path = sGetDialogSaveFile(
            proposed, order.title, filterOf(order.format), exportExtension(order.format));
        if (path.isEmpty())
            return path;
        const QString refusal = refusNom(session, path, hasProject);
        const QString question = hasProject ? helpFilesQuestion(path) : QString();
        if (refusal.isEmpty() && (question.isEmpty() || confirmed(question)))
            return path;
        if (!refusal.isEmpty())
            InfoMessage(refusal);
        proposed = path; // the user names another one
    }
}

} // namespace

bool exportFile(Session &session, Kind kind, const ExportOrder &order, QDialog *window)
{
    const QString path = askFile(session, order, QFileInfo(session.document(kind)->path()).path());
    if (path.isEmpty())
        return false;
    const Outcome written = [&] {
        try {
            return whileWaiting(order.busyText, [&] { return writeExport(order.content(path)); });
        } catch (const std::exception &failure) {
            return Outcome::failed("Erreur de récupération des données, exportation impossible\n\n"
                + QString::fromUtf8(failure.what()));
        }
    }();
    if (!written) {
        ErrorReport(written.reason());
        return false;
    }
    if (order.format == FormatExport::Rtf && order.typeRtf == TypeRtf::Word)
        session.dernierFichierRtf = path;
    if (window)
        window->accept();
    if (order.format == FormatExport::Html) {
        session.dernierFichierHtml = path;
        if (confirmed("Souhaitez-vous afficher le résultat du Document exporté ?"))
            OpenInWebBrowser(path);
    }
    return true;
}

} // namespace velmo
