#pragma once

class QTextDocument;

// Keeps a text without blanks from freezing its editor. Where Qt wraps at words, each line costs a look at
// all the rest of such a run; so while the document holds a very long one, lines end anywhere.
void wrapLongRuns(QTextDocument &document);
