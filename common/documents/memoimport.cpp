#include "common/documents/memoimport.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/documents/exchangefile.h"

#include <QHash>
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

// Documents leave room below their headings.
QString withoutFirstEmptyLines(const QString &text)
{
    qsizetype lineStart = 0;
    for (qsizetype i = 0; i < text.size() && text[i].isSpace(); ++i)
        if (text[i] == '\n')
            lineStart = i + 1;
    const QString rest = text.mid(lineStart);
    return rest.trimmed().isEmpty() ? QString() : rest;
}

// Puts items below the node that was opened last. Siblings get names of their own, since older programs
// find items by their path.
class OutlineBuilder
{
public:
    explicit OutlineBuilder(const QString &root)
        : m_open{ { 0, {} } }
    {
        m_memo.branches.push_back({ 1, { root } });
    }

    void closeDownTo(int level)
    {
        while (m_open.back().level >= level)
            m_open.pop_back();
    }
    void openNode(int level, const QString &title)
    {
        add({ title });
        m_open.push_back({ level, {} });
    }
    void addSheet(const QString &title, const QString &text)
    {
        MemoItem sheet{ title, true };
        sheet.texte = text;
        add(std::move(sheet));
    }
    MemoContenu take() { return std::move(m_memo); }

private:
    struct Node {
        int level;
        QHash<QString, int> names; // of its items, with the last number that an equal one got
    };

    void add(MemoItem item)
    {
        item.nom = freeName(item.nom);
        m_memo.branches.push_back({ int(m_open.size()) + 1, std::move(item) });
    }
    QString freeName(const QString &wanted)
    {
        QHash<QString, int> &names = m_open.back().names;
        QString name = wanted;
        for (int number = names.value(wanted, 1); names.contains(name); names[wanted] = number)
            name = wanted + '_' + QString::number(++number);
        names.insert(name, 1);
        return name;
    }

    MemoContenu m_memo;
    std::vector<Node> m_open;
};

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
    OutlineBuilder memo(fileStem(source).toUpper() + ".MMO");
    for (size_t i = 0; i < entries.size(); ++i) {
        const OutlineEntry &entry = entries[i];
        if (entry.level < 1) {
            if (!entry.text.isEmpty())
                memo.addSheet(fileStem(source), entry.text);
            continue;
        }
        // A sheet has no items below it: a heading that has them is a node, its text a first sheet there.
        const bool hasItems = i + 1 < entries.size() && entries[i + 1].level > entry.level;
        memo.closeDownTo(entry.level);
        if (hasItems || entry.text.isEmpty())
            memo.openNode(entry.level, entry.title);
        if (!entry.text.isEmpty())
            memo.addSheet(entry.title, entry.text);
    }
    return memo.take();
}

Result<MemoContenu> importMemoTXT(const QString &source)
{
    const auto texte
        = readImportedText(source, "Erreur de lecture ou d'analyse du fichier, importation impossible.");
    if (!texte)
        return Result<MemoContenu>::failed(texte.reason());
    return memoOfOutline(outlineOfNumberedText(*texte), source);
}

Result<MemoContenu> importMemoRTF(const QString &source)
{
    const auto refused = [](const QString &sentence, const QString &reason) {
        return Result<MemoContenu>::failed(sentence + "\n\n" + reason);
    };
    const auto bytes = readFile(source);
    if (!bytes)
        return refused("Ouverture du fichier RTF <" + source + ">  impossible : -10", bytes.reason());

    RtfOutline outline = rtfOutline(*bytes);
    if (!outline.report.isRtf)
        return refused("Erreur de traitement de l'importation : 1",
            "Le fichier <" + source + "> n'est pas un document RTF.");
    if (outline.report.isMacintosh)
        return Result<MemoContenu>::failed("L'importation impossible à partir de fichier RTF provenant du "
                                           "Macintosh, transformez le fichier avec Word sur PC : 8");
    if (!outline.report.isWhole)
        return refused("Erreur de traitement de l'importation : 2",
            "Le fichier <" + source + "> est endommagé ou incomplet.");

    for (OutlineEntry &entry : outline.entries)
        entry.text = withoutFirstEmptyLines(entry.text);
    return memoOfOutline(outline.entries, source);
}
