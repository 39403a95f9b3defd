#include "common/documents/memo/memoimport.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"

#include <QHash>
#include <algorithm>

namespace
{

constexpr int maxHeadingNumber = 32767; // a greater one at a line's start is an amount, not a heading

// The whole number at the start of a text, 0 when there is none. Larger ones stop counting.
int leadingNumber(QStringView text)
{
    int number = 0;
    for (const QChar c : text) {
        if (!isAsciiDigit(c))
            break;
        number = std::min(number * 10 + c.digitValue(), 100'000'000);
    }
    return number;
}

// dd.mm.yyyy, perhaps with a mark behind it.
bool isDate(QStringView word)
{
    const auto between = [&word](qsizetype at, int least, int most) {
        const int number = leadingNumber(word.mid(at, 2));
        return isAsciiDigit(word[at]) && isAsciiDigit(word[at + 1]) && number >= least && number <= most;
    };
    return word.size() >= 10 && word[2] == '.' && word[5] == '.' && between(0, 1, 31) && between(3, 1, 12)
        && between(6, 0, 99) && between(8, 0, 99) && (word.size() == 10 || !word[10].isLetterOrNumber());
}

// How deep the heading stands that begins with this word: the parts of its outline number. 0 when it has
// none, and the line is text.
int headingDepth(QStringView word)
{
    if (!word.contains('.')) {
        const int number = leadingNumber(word);
        return number > 0 && number <= maxHeadingNumber ? 1 : 0;
    }
    if (isDate(word))
        return 0;
    int depth = 0;
    bool lastCounts = false;
    for (const QStringView part : word.tokenize(u'.')) {
        lastCounts = leadingNumber(part) > 0;
        depth += lastCounts;
    }
    return depth == 1 && lastCounts ? 0 : depth; // a number behind a point begins no outline number
}

// The text before the first blank or tab, nothing for a line of one word.
QStringView firstWord(QStringView line)
{
    for (qsizetype i = 0; i < line.size(); ++i)
        if (line[i] == ' ' || line[i] == '\t')
            return line.first(i);
    return {};
}

// Documents have empty lines below their headings.
QString withoutFirstEmptyLines(const QString &text)
{
    qsizetype lineStart = 0;
    for (qsizetype i = 0; i < text.size() && text[i].isSpace(); ++i)
        if (text[i] == '\n')
            lineStart = i + 1;
    const QString rest = text.mid(lineStart);
    return rest.trimmed().isEmpty() ? QString() : rest;
}

// Puts items below the node that was opened last. Siblings get names of their own, since the format
// names items by their path.
class OutlineBuilder
{
public:
    OutlineBuilder(const QString &root, size_t items)
        : m_open{ { 0, {} } }
    {
        m_memo.branches.reserve(items + 1);
        m_memo.branches.push_back({ 1, { root } });
    }

    void closeDownTo(int level)
    {
        while (m_open.back().level >= level)
            m_open.pop_back();
    }
    void openNode(int level, const QString &title)
    {
        showProgress(u"Détection nouveau niveau n° ", QString::number(level));
        add({ title });
        m_open.push_back({ level, {} });
    }
    void addSheet(const QString &title, const QString &text)
    {
        showProgress(u"Allocation et sauvegarde des données d'une Feuille.", {});
        MemoItem sheet{ title, true };
        sheet.texte = text;
        add(std::move(sheet));
    }
    MemoContent take() { return std::move(m_memo); }

private:
    struct Node {
        int level;
        QHash<QString, int> names; // of its items, with the number that the last equal one got
    };

    void add(MemoItem item)
    {
        showProgress(u"Allocation mémoire niveau : ", item.nom);
        item.nom = freeName(item.nom);
        m_memo.branches.push_back({ int(m_open.size()) + 1, std::move(item) });
    }
    QString freeName(const QString &wanted)
    {
        QHash<QString, int> &names = m_open.back().names;
        int &times = names[wanted];
        if (++times == 1)
            return wanted;
        int number = times;
        QString name = wanted + '_' + QString::number(number);
        while (names.contains(name))
            name = wanted + '_' + QString::number(++number);
        names[wanted] = number;
        names[name] = 1;
        return name;
    }

    MemoContent m_memo;
    std::vector<Node> m_open;
};

} // namespace

std::vector<OutlineEntry> outlineOfNumberedText(const QString &texte)
{
    std::vector<OutlineEntry> entries(1);
    QString below; // grows once for all: each entry gets a copy of its own length
    const auto finishEntry = [&] {
        entries.back().text = QString(below.constData(), below.size());
        below.resize(0);
    };
    for (const QStringView untrimmed : texte.tokenize(u'\n')) {
        const QStringView line = trimBlanks(untrimmed);
        if (line.isEmpty())
            continue;
        if (const int depth = headingDepth(firstWord(line)); depth > 0) {
            finishEntry();
            entries.push_back({ depth, line.toString(), {} });
            continue;
        }
        if (!below.isEmpty())
            below += '\n';
        below += line;
    }
    finishEntry();
    return entries;
}

MemoContent memoOfOutline(const std::vector<OutlineEntry> &entries, const QString &source)
{
    showProgress("Organisation et allocation mémoire de la base Zozi...");
    OutlineBuilder memo(fileStem(source).toUpper() + ".MMO", entries.size());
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

Result<MemoContent> importMemoTXT(const QString &source)
{
    const auto texte
        = readImportedText(source, "Erreur de lecture ou d'analyse du fichier, importation impossible.");
    if (!texte)
        return Result<MemoContent>::failed(texte.reason());
    return memoOfOutline(outlineOfNumberedText(*texte), source);
}

Result<MemoContent> importMemoRTF(const QString &source)
{
    const auto refused = [](const QString &sentence, const QString &reason) {
        return Result<MemoContent>::failed(sentence + "\n\n" + reason);
    };
    const auto bytes = readRtfFile(source);
    if (!bytes)
        return refused("Ouverture du fichier RTF <" + source + ">  impossible : -10", bytes.reason());

    RtfOutline outline = rtfOutline(*bytes);
    if (!outline.report.isRtf)
        return refused("Erreur de traitement de l'importation : 1",
            "Le fichier <" + source + "> n'est pas un document RTF.");
    if (outline.report.isMacintosh)
        return Result<MemoContent>::failed("L'importation impossible à partir de fichier RTF provenant du "
                                           "Macintosh, transformez le fichier avec Word sur PC : 8");
    if (!outline.report.isWhole)
        return refused("Erreur de traitement de l'importation : 2",
            "Le fichier <" + source + "> est endommagé ou incomplet.");

    for (OutlineEntry &entry : outline.entries)
        entry.text = withoutFirstEmptyLines(entry.text);
    return memoOfOutline(outline.entries, source);
}
