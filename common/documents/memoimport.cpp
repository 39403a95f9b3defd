#include "common/documents/memoimport.h"

#include "common/core/text.h"
#include "common/documents/exchangefile.h"

#include <QRegularExpression>

namespace
{

constexpr double plusGrandNumero = 32767; // a greater one at a line's start is an amount, not a heading

bool isDate(const QString &word)
{
    static const QRegularExpression date("^(0[1-9]|[12][0-9]|3[01])\\.(0[1-9]|1[0-2])\\.[0-9]{4}\\b");
    return date.match(word).hasMatch();
}

// How deep the heading stands that begins with this word: the parts of its outline number. 0 when it has
// none, and the line is text.
int headingDepth(const QString &word)
{
    if (!word.contains('.')) {
        const double number = numericValue(word);
        return number > 0 && number <= plusGrandNumero ? 1 : 0;
    }
    if (isDate(word))
        return 0;
    const QStringList parts = word.split('.');
    int depth = 0;
    for (qsizetype i = 0; i + 1 < parts.size(); ++i) {
        const double number = numericValue(parts[i]);
        if (number >= 1)
            ++depth;
    }
    return depth > 0 && numericValue(parts.last()) > 0 ? depth + 1 : depth;
}

qsizetype firstWordEnd(const QString &line)
{
    for (qsizetype i = 0; i < line.size(); ++i)
        if (line[i] == ' ' || line[i] == '\t')
            return i;
    return -1;
}

} // namespace

std::vector<OutlineEntry> outlineOfNumberedText(const QString &texte)
{
    std::vector<OutlineEntry> entries(1);
    for (qsizetype from = 0, to; from < texte.size(); from = to + 1) {
        to = texte.indexOf('\n', from);
        if (to < 0)
            to = texte.size();
        const QString line = trimBlanks(texte.mid(from, to - from));
        if (line.isEmpty())
            continue;
        const auto wordEnd = firstWordEnd(line);
        const int depth = wordEnd < 0 ? 0 : headingDepth(line.left(wordEnd));
        if (depth > 0) {
            entries.push_back({ depth, line, {} });
        } else {
            QString &text = entries.back().text;
            if (!text.isEmpty())
                text += '\n';
            text += line;
        }
    }
    return entries;
}

MemoContenu memoOfOutline(const std::vector<OutlineEntry> &entries, const QString &source)
{
    MemoContenu memo;
    memo.branches.push_back({ 1, { fileStem(source).toUpper() + ".MMO" } });

    std::vector<int> depths; // of the headings from the top down to the current one
    for (size_t i = 0; i < entries.size(); ++i) {
        const OutlineEntry &entry = entries[i];
        MemoItem sheet{ entry.title, true };
        sheet.texte = entry.text;
        if (entry.depth < 1) {
            sheet.nom = fileStem(source);
            if (!entry.text.isEmpty())
                memo.branches.push_back({ 2, sheet });
            continue;
        }

        while (!depths.empty() && depths.back() >= entry.depth)
            depths.pop_back();
        const int niveau = int(depths.size()) + 2;
        depths.push_back(entry.depth);

        // A sheet has no items below it: a heading that has them is a node, its text a first sheet there.
        const bool hasItems = i + 1 < entries.size() && entries[i + 1].depth > entry.depth;
        if (hasItems || entry.text.isEmpty())
            memo.branches.push_back({ niveau, { entry.title } });
        if (!entry.text.isEmpty())
            memo.branches.push_back({ hasItems ? niveau + 1 : niveau, sheet });
    }
    return memo;
}

Result<MemoContenu> importMemoTXT(const QString &source)
{
    const auto texte
        = readImportedText(source, "Erreur de lecture ou d'analyse du fichier, importation impossible.");
    if (!texte)
        return Result<MemoContenu>::failed(texte.reason());
    return memoOfOutline(outlineOfNumberedText(*texte), source);
}
