#pragma once

#include "common/documents/exchange/exchangefile.h"
#include "common/gui/windows/htmloptions.h"

#include <QStringList>
#include <functional>

class QButtonGroup;
class QDialog;

inline const QString helpFileFailure = "Erreur d'ouverture du fichier <%1> ,exportation impossible";
inline const QString printFileFailure = "Erreur d'écriture des données, impression impossible";

// For a file chooser: "Fichiers TXT (*.txt)|*.txt".
QString filterOf(FormatExport format);

// An export as its window hands it over, when nothing is left to refuse.
struct ExportOrder {
    FormatExport format = FormatExport::Texte;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    QString title; // of the file chooser
    QString proposed; // the file's name
    QString filter; // of the file chooser; empty for the usual one of the format
    QString busyText = "Traitement en cours, patientez s.v.p";
    QString helpLine; // in the window's panel meanwhile; empty for the busy text
    // The writer's own sentence for a failure; "%1" is the path. The reason is shown below it.
    QString failureText = "Erreur de récupération des données, exportation impossible";
    QString fileFailureText; // in its place, unless empty, when the fault is the file's and not the records'
    QString writeFailureText = usualWriteFailure; // names the file that could not be written
    QString viewQuestion = "Souhaitez-vous afficher le résultat du Document exporté ?"; // after a page
    // The files that `content` puts beside the one that the user names, when there are any.
    std::function<QStringList(const QString &path)> sideFiles;
    // Runs on a worker thread, on records of its own.
    std::function<Result<ExportFiles>(const QString &path)> content;
};

// What the export and print windows need to know of the program that opens them.
struct ExportContext {
    QString folder; // where the file chooser opens; empty for its own choice
    QString name = "Fichier"; // proposed for a whole document, without extension
    QStringList openFiles; // an export never replaces one of these
    HtmlGroups htmlGroups = usualHtmlGroups;

    // The format chosen last, in whichever export window, and where to keep the next choice.
    ChosenFormat lastFormat;
    std::function<void(const ChosenFormat &)> keepFormat;
    // Told of each export that was written; may be empty.
    std::function<void(const ExportOrder &, const QString &path)> exported;
};

// The formats that an export window has: text, RTF for one of three applications, and HTML with its options.
// It opens on the context's last format, if it has that one, and hands its own back when it closes.
class FormatChoice
{
public:
    // Finds the buttons by their names, which are the same in all these windows, and keeps enabled what
    // counts for the chosen format.
    FormatChoice(QDialog &window, const ExportContext &context);

    FormatExport format() const; // when it is one of the common ones
    TypeRtf typeRtf() const;

private:
    QButtonGroup *m_formats, *m_types; // numbered like the enums
};

// Asks for the file, writes it with those that belong beside it, and offers to look at a page. `window`
// closes as soon as everything is written. False when nothing was, because the user cancelled or after a
// failure, which was shown.
bool exportFile(const ExportContext &context, const ExportOrder &order, QDialog *window = nullptr);
