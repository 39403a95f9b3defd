#include "common/core/longruns.h"

#include <QTextBlock>
#include <QTextDocument>

namespace
{

bool hasLongRun(const QTextBlock &block)
{
    constexpr int longRun = 10000; // takes a few milliseconds
    if (block.length() <= longRun)
        return false;
    int length = 0;
    for (const QChar letter : block.text()) {
        const bool isBlank = letter.isSpace() && letter.decompositionTag() != QChar::NoBreak;
        length = isBlank ? 0 : length + 1;
        if (length == longRun)
            return true;
    }
    return false;
}

// A place amid the first paragraph with such a run, among those that touch what is between the two; -1 when
// there is none.
int findLongRun(const QTextDocument &document, int from, int to)
{
    for (QTextBlock block = document.findBlock(from); block.isValid() && block.position() <= to;
         block = block.next())
        if (hasLongRun(block))
            return block.position() + block.length() / 2;
    return -1;
}

} // namespace

void wrapLongRuns(QTextDocument &document)
{
    // Comes before the change is laid out. Only what changed is looked at, and the whole text when the run
    // that was known has gone.
    const auto follow = [&document, known = -1](int from, int, int added) mutable {
        QTextOption option = document.defaultTextOption();
        const bool breaksRuns = option.wrapMode() == QTextOption::WrapAnywhere;
        if (breaksRuns && known >= 0 && hasLongRun(document.findBlock(known)))
            return;
        known = breaksRuns ? findLongRun(document, 0, document.characterCount())
                           : findLongRun(document, from, from + added);
        // What setPlainText() puts into the emptied document is laid out before it is told here.
        const bool mustBreakRuns = known >= 0 || document.isEmpty();
        if (mustBreakRuns == breaksRuns)
            return;
        option.setWrapMode(
            mustBreakRuns ? QTextOption::WrapAnywhere : QTextOption::WrapAtWordBoundaryOrAnywhere);
        document.setDefaultTextOption(option);
    };
    QObject::connect(&document, &QTextDocument::contentsChange, &document, follow);
}
