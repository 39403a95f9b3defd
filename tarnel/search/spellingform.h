#pragma once

class QTextEdit;

namespace tarnel
{

// Goes through the unknown words of the selection, else of the whole unit, and lets the user correct them.
void checkSpelling(QTextEdit &editor);
void checkGrammar(QTextEdit &editor);

} // namespace tarnel
