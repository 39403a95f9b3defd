#include "velmo/exchange/exportfile.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/programs.h"
#include "common/documents/helpproject.h"
#include "common/gui/dialogs.h"
#include "common/gui/htmloptions.h"

#include <QButtonGroup>
#include <QDialog>
#include <QFileInfo>
#include <QRadioButton>

namespace velmo
{

FormatChoice::FormatChoice(QDialog &window)
{
    const auto button = [&](const QString &name) { return window.findChild<QRadioButton *>(name); };
    m_formats = { { button("OptionTXT"), Options::Txt }, { button("OptionRTF"), Options::Rtf },
        { button("OptionHTML"), Options::Html } };
    m_types = { { button("OptionForeHelp"), Options::ForeHelp }, { button("OptionWord6"), Options::Word },
        { button("OptionAideEdit"), Options::AideEdit } };

    // Qt would take the buttons of a frame and those around it for one group.
    for (const QString &first : { QString("OptionTXT"), QString("OptionForeHelp") }) {
        auto *group = new QButtonGroup(&window);
        const QList<QRadioButton *> buttons
            = button(first)->parentWidget()->findChildren<QRadioButton *>(Qt::FindDirectChildrenOnly);
        for (QRadioButton *member : buttons)
            group->addButton(member);
    }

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
    for (const Button &format : m_formats)
        if (format.value == options.formatExport)
            format.button->setChecked(true);
    for (const Button &type : m_types)
        if (type.value == options.typeRtf)
            type.button->setChecked(true);
}

void FormatChoice::store(Options &options) const
{
    for (const Button &format : m_formats)
        if (format.button->isChecked())
            options.formatExport = format.value;
    for (const Button &type : m_types)
        if (type.button->isChecked())
            options.typeRtf = type.value;
}

FormatExport FormatChoice::format() const
{
    Options chosen;
    store(chosen);
    return FormatExport(chosen.formatExport);
}

TypeRtf FormatChoice::typeRtf() const
{
    Options chosen;
    store(chosen);
    return TypeRtf(chosen.typeRtf);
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
            return "Le fichier <" + path + "> est ouvert dans le programme. Choisissez un autre nom.";
    return hasProject ? refusNomFichierAide(path) : QString();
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
        const QString question = hasProject ? questionFichiersAide(path) : QString();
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
