#include "tarnel/exchange/exportcommands.h"

#include "common/core/markup/html.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/exchange/exportfile.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windows/htmloptions.h"
#include "tarnel/core/exchange/documentexport.h"
#include "tarnel/core/exchange/htmlpages.h"
#include "tarnel/core/exchange/unithtml.h"
#include "tarnel/core/session.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/text/unitcommands.h"
#include "tarnel/shared/exportcontext.h"

namespace tarnel
{

namespace
{

const QString notCreated = "Création du fichier <%1> impossible.";
const QString exportTopic = "ExportationDocument";

ExportSource sourceOf(DocumentSession &document)
{
    return { document.base(), document.id(), document.tree().branch(),
        referenceStyleOf(document.session().options()) };
}

ExportOrder orderOf(FormatExport format, const QString &formatName)
{
    ExportOrder order;
    order.format = format;
    order.title = "Exportation d'un fichier au format " + formatName;
    order.proposed = "Fichier" + exportExtension(format);
    order.filter = filterOf(format);
    order.failureText = "Anomalie lors de l'exportation des données au format " + formatName;
    order.writeFailureText = notCreated;
    return order;
}

void ExportDocumentText(DocumentSession &document)
{
    ExportOrder order = orderOf(FormatExport::Texte, "TEXTE");
    order.busyText = "Exportation du Document : " + document.title() + " ...";
    order.failureText = "Anomalie lors de l'exportation des données au format TXT";
    order.content
        = [source = sourceOf(document)](const QString &path) { return documentAsText(source, path); };
    exportFile(exportContext(document.session()), order);
}

void ExportDocumentRtf(DocumentSession &document)
{
    ExportOrder order = orderOf(FormatExport::Rtf, "RTF");
    order.busyText = "Exportation du Document : " + document.title() + " ...";
    order.content
        = [source = sourceOf(document)](const QString &path) { return documentAsRtf(source, path); };
    exportFile(exportContext(document.session()), order);
}

void ExportDocumentHtml(DocumentSession &document)
{
    ExportOrder order = orderOf(FormatExport::Html, "HTML");
    if (document.tree().isEmpty())
        return ErrorReport(order.failureText, "L'arborescence du Document est vide.");
    const HtmlOptions options = currentHtmlOptions();
    order.busyText = "Exportation du Document...";
    order.content = [source = sourceOf(document), options](
                        const QString &path) { return documentAsHtml(source, options, path); };
    if (options.frame)
        order.sideFiles = framePaths;
    exportFile(exportContext(document.session()), order);
}

} // namespace

void exportDocument(EditionForm &window)
{
    if (!window.document().SaveTextUnit())
        return;
    const HelpTopicScope help(exportTopic);
    constexpr void (*exports[])(DocumentSession &)
        = { ExportDocumentText, ExportDocumentHtml, ExportDocumentRtf };
    if (const auto format = iGetDialogSelect("Exporter Zozi au format :", { "ASCII", "HTML", "RTF" }))
        exports[*format](window.document());
}

void ExporteUniteTextuelleHTML(EditionForm &window)
{
    std::optional<ExportOrder> order = unitExportOrder(window, FormatExport::Html);
    if (!order)
        return;
    const HelpTopicScope help(exportTopic);
    Session &session = window.document().session();
    order->writeFailureText = notCreated;
    order->viewQuestion = "Souhaitez-vous afficher le résultat des données exportées ?";
    order->content
        = [unit = window.document().styledUnit(), options = currentHtmlOptions()](const QString &path) {
              MainMsg("Exportation vers le fichier " + path + "...");
              const Result<QString> page = ConvertRtfToHtml(unit, options);
              return page ? ExportFiles{ { path, *page } } : Result<ExportFiles>::failed(page.reason());
          };
    exportFile(exportContext(session), *order);
}

} // namespace tarnel
