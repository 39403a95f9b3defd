#include "tarnel/docwindow/text/unitcommands.h"

#include "common/core/text.h"
#include "common/core/textstatistics.h"
#include "common/gui/devices/printing.h"
#include "common/gui/dialogs/dialogs.h"
#include "tarnel/core/text/unitformat.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/shared/exportcontext.h"

namespace tarnel
{

namespace
{

QString proposedName(FormatExport format)
{
    return "Fichier" + exportExtension(format);
}

QString textWithoutPictures(const QTextDocument &unit)
{
    return editorText(unit).remove(QChar::ObjectReplacementCharacter);
}

// A failure is the whole message.
Result<RichText> readUnitFile(const QString &path, FormatExport format)
{
    const QString sentence = "Importation du fichier <" + path + "> impossible.";
    if (format == FormatExport::Texte) {
        const Result<QString> text = readImportedText(path, sentence);
        return text ? unitOfPlainText(*text) : Result<RichText>::failed(text.reason());
    }
    const Result<QByteArray> rtf = readRtfFile(path);
    if (rtf && rtf->isEmpty())
        return unitOfPlainText({});
    Result<RichText> unit = rtf ? richTextOf(*rtf) : Result<RichText>::failed(rtf.reason());
    if (!unit)
        return Result<RichText>::failed(sentence + "\n\n" + unit.reason());
    return unit->empty() ? unitOfPlainText({}) : std::move(*unit);
}

} // namespace

void StatistiquesUniteTextuelle(EditionForm &window)
{
    // A line end counts as the two characters that it takes in a text file.
    const QString text = textWithoutPictures(window.document().text()).replace('\n', "\r\n");
    TextStatistics counts;
    CountTextStatistics(text, counts);
    InfoMessage(QString("Statistiques sur l'unité textuelle courante : \n\n"
                        "\tNombre de mots : %1\n"
                        "\tNombre de caractères : %2\n"
                        "\tNombre de caractères séparateurs : %3")
                    .arg(counts.words)
                    .arg(counts.characters)
                    .arg(counts.blanks));
}

void ImprimeUniteTextuelle(EditionForm &window)
{
    DocumentSession &document = window.document();
    if (document.text().isEmpty())
        return InfoMessage("Impression impossible aucune donnée dans l'Unité Textuelle");
    const BusyScope busy("Impression des données en cours");
    QTextDocument printed;
    setUpUnitDocument(printed);
    std::ignore = loadRtf(document.styledUnit(), printed);
    const QTextCursor caret = window.editor().textCursor();
    QTextCursor selection(&printed);
    selection.setPosition(caret.anchor());
    selection.setPosition(caret.position(), QTextCursor::KeepAnchor);
    printRichText(selection, document.tree().node(document.currentNode()).titre, &window);
}

std::optional<ExportOrder> unitExportOrder(const EditionForm &window, FormatExport format)
{
    const QTextDocument &unit = window.document().text();
    if (format == FormatExport::Rtf ? isBlankDocument(unit) : isBlankText(textWithoutPictures(unit))) {
        InfoMessage("L'exportation est impossible, aucune donnée n'est accessible");
        return {};
    }
    ExportOrder order;
    order.format = format;
    order.title = "Exporter vers un fichier";
    order.proposed = proposedName(format);
    order.filter = filterOf(format);
    order.failureText = "L'exportation de l'Unité Textuelle a échoué.";
    return order;
}

void ExporteUniteTextuelle(EditionForm &window, FormatExport format)
{
    std::optional<ExportOrder> order = unitExportOrder(window, format);
    if (!order)
        return;
    DocumentSession &document = window.document();
    const QString text = format == FormatExport::Rtf ? QString::fromLatin1(document.styledUnit())
                                                     : textWithoutPictures(document.text());
    order->content = [text](const QString &path) {
        MainMsg("Exportation vers le fichier " + path + "...");
        return ExportFiles{ { path, text } };
    };
    exportFile(exportContext(window.document().session()), *order);
}

void ImporteUniteTextuelle(EditionForm &window, FormatExport format)
{
    QTextDocument &text = window.document().text();
    if (!isBlankDocument(text)
        && !confirmed(
            "L'importation remplacera intégralement le contenu existant. Souhaitez-vous tout de même "
            "continuer ?",
            Answer::No))
        return;
    const QString path = sGetDialogOpenFile(proposedName(format), "Importer un fichier", filterOf(format));
    if (path.isEmpty())
        return;
    const BusyScope busy("Importation du fichier " + path + "...");
    const Result<RichText> unit = whileWaiting({}, [&] { return readUnitFile(path, format); });
    if (!unit)
        return InfoMessage(unit.reason());
    // As an edit, so that it can be undone.
    QTextCursor whole(&text);
    whole.select(QTextCursor::Document);
    insertRichText(whole, *unit);
    window.editor().moveCursor(QTextCursor::Start);
}

} // namespace tarnel
