#pragma once

class QPlainTextEdit;
class QString;

// Puts the text of a file, or of its first 301 lines, in the place of what an editor holds: one step for
// Undo. A file named .rtf is read as RTF. An empty file changes nothing, a failure is reported.
void LoadTextBoxFromFile(const QString &path, QPlainTextEdit &box, bool isLimited = false);
