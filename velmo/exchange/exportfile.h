#pragma once

#include "common/documents/exchange/exchangefile.h"
#include "velmo/core/session.h"

#include <functional>

class QButtonGroup;
class QDialog;

namespace velmo
{

// The formats that every export window offers: text, RTF for one of three applications, and HTML with its
// options. A window opens on the choice that the user made last, in whichever of them.
class FormatChoice
{
public:
    // Finds the buttons by their names, which are the same in all these windows, and keeps enabled what
    // counts for the chosen format.
    explicit FormatChoice(QDialog &window);

    void select(const Options &options);
    // A format that only this window has leaves the stored one.
    void store(Options &options) const;

    FormatExport format() const; // when it is one of the common ones
    TypeRtf typeRtf() const;

private:
    QButtonGroup *m_formats, *m_types; // numbered like the options
};

// An export as its window hands it over, when nothing is left to refuse.
struct ExportOrder {
    FormatExport format = FormatExport::Texte;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    QString title; // of the file chooser
    QString proposed; // the file's name
    QString busyText = "Traitement en cours, patientez s.v.p";
    // Runs beside the program: it works on records of its own.
    std::function<ExportFiles(const QString &path)> content;
};

// Asks for the file, writes it with those that belong beside it, and offers to look at a page. `window`
// closes as soon as everything is written. False when nothing was, because the user stepped back or after
// a failure, which was shown.
bool exportFile(Session &session, Kind kind, const ExportOrder &order, QDialog *window = nullptr);

} // namespace velmo
