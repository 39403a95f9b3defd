#pragma once

#include "common/core/outcome.h"

#include <QStringList>
#include <vector>

// The user's choice in an export window, numbered as the settings keep it.
enum class FormatExport { Texte = 1, Rtf = 2, Html = 3 };
enum class TypeRtf { ForeHelp = 1, Word = 2, AideEdit = 3 };

struct ChosenFormat {
    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
};

// A finished file, still to be written.
struct ExportFile {
    QString path;
    QString text;
};

// What an export gives: first the file that the user named, then those that belong beside it.
using ExportFiles = std::vector<ExportFile>;

inline const QString usualWriteFailure = "Erreur d'écriture sur le fichier : %1";

// The bytes of one of them. Text, separated values too, is for any program; the other formats, with what
// stands beside them, are for programs that expect Windows-1252.
QByteArray encodeExport(const ExportFile &file, FormatExport format);

// Writes them all. A failure says what the message box shows: `sentence` with the file's path, then the
// reason.
Outcome writeExport(
    const ExportFiles &files, FormatExport format, const QString &sentence = usualWriteFailure);

// The question that stands before replacing those of these files that are there already, or nothing.
QString replacementQuestion(const QStringList &paths);

// A file's name up to its first ".", without its folder: "cours" for /notes/cours.bis.rtf. Export windows
// propose names made of it, imported documents are named after it.
QString fileStem(const QString &path);

// The file beside it with that name and another extension: /notes/cours.hpj.
QString withExtension(const QString &path, const QString &extension);
// The path that an imported document proposes: /notes/ESSAI.MMO for /notes/essai.txt. It has never been
// saved there: setPath(path, false).
QString importedPath(const QString &source, const QString &extension);

// The text of a file to import. A failure says what the message box shows: `sentence`, then the reason.
Result<QString> readImportedText(const QString &source, const QString &sentence);
// The bytes of an RTF file. Of any other, a film that was picked by mistake, only the first ones.
Result<QByteArray> readRtfFile(const QString &source);

// What a save dialog proposes: for the whole document, its own name; for one theme or subject, the first 8
// characters of that.
QString exportExtension(FormatExport format);
QString exportName(const QString &documentPath, const QString &extension);
QString exportNameOfSubject(const QString &subject, const QString &extension);

// The start of any text, as a file's name without its extension.
QString fileNameOf(const QString &text, int length = 80);
