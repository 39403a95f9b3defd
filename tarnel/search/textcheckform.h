#pragma once

#include "tarnel/core/text/grammar.h"

class QTextEdit;

namespace tarnel
{

// Each goes through the faults of the selection, else of the whole unit, and lets the user correct them.
void checkSpelling(QTextEdit &editor);
void checkGrammar(QTextEdit &editor, const GrammarCheck::Checker &checker = GrammarCheck::installedChecker());

} // namespace tarnel
