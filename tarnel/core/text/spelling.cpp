#include "tarnel/core/text/spelling.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "tarnel/core/references/reference.h"
#include "tarnel/core/text/textquery.h"

#include <QFile>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTextCursor>
#include <algorithm>
#include <hunspell.hxx>

namespace tarnel
{

namespace
{

// The path of its two files, without their extension.
QString frenchDictionary()
{
    QStringList folders = qEnvironmentVariable("DICPATH").split(':', Qt::SkipEmptyParts);
    for (const QString &data : QStandardPaths::standardLocations(QStandardPaths::GenericDataLocation))
        folders << data + "/hunspell" << data + "/myspell";
    for (const QString &folder : folders)
        for (const char *name : { "/fr_FR", "/fr" })
            if (FileExists(folder + name + ".aff") && FileExists(folder + name + ".dic"))
                return folder + name;
    return {};
}

// An address, or letters and digits that apostrophes and hyphens may join: "aujourd'hui", "peut-être". Soft
// hyphens and blanks without width part no word.
const QRegularExpression &tokenPattern()
{
    static const QRegularExpression pattern(
        R"((?<address>(?:\w+://|www\.|[\w.+-]++@)\S+))"
        R"(|[\p{L}\d][\p{L}\p{M}\d]*+(?:\p{Cf}*+['’-]?\p{Cf}*+[\p{L}\p{M}\d]++)*)",
        QRegularExpression::UseUnicodePropertiesOption);
    return pattern;
}

// The word as the dictionary has it, without the signs that do not show.
QString shownPart(QString word)
{
    return word.removeIf([](QChar sign) { return sign.category() == QChar::Other_Format; });
}

// The "l'" of "l'horizon". Empty when the word begins with no elided one.
QString elisionOf(const QString &word)
{
    static const QRegularExpression pattern(
        R"(^(?:[cdjlmnst]|\p{L}*qu)['’])", QRegularExpression::CaseInsensitiveOption);
    return pattern.match(word).captured();
}

bool hasDigit(const QString &word)
{
    return std::ranges::any_of(word, [](QChar character) { return character.isDigit(); });
}

} // namespace

std::unique_ptr<Speller> Speller::load()
{
    const QString dictionary = frenchDictionary();
    if (dictionary.isEmpty())
        return nullptr;
    std::unique_ptr<Speller> speller(new Speller(dictionary));
    // Words go in and out as UTF-8, which every French dictionary has long been written in.
    return speller->m_hunspell->get_dict_encoding() == "UTF-8" ? std::move(speller) : nullptr;
}

Speller::Speller(const QString &dictionary)
    : m_hunspell(std::make_unique<Hunspell>(QFile::encodeName(dictionary + ".aff").constData(),
        QFile::encodeName(dictionary + ".dic").constData()))
{
}

Speller::~Speller() = default;

bool Speller::knows(const QString &word)
{
    if (!m_accepted.contains(word) && m_hunspell->spell(word.toStdString()))
        m_accepted.insert(word);
    return m_accepted.contains(word);
}

std::optional<UnknownWord> Speller::nextUnknown(const QString &text, int from, int to)
{
    qsizetype start = std::min<qsizetype>(from, text.size());
    while (start > 0 && !text[start - 1].isSpace())
        --start;
    for (const QRegularExpressionMatch &token : tokenPattern().globalMatch(text, start)) {
        if (token.capturedStart() >= to)
            break;
        const QString word = token.captured();
        if (token.capturedEnd() <= from || token.hasCaptured(u"address") || hasDigit(word))
            continue;
        const bool mayBeAbbreviated = QStringView(text).sliced(token.capturedEnd()).startsWith('.');
        const QString shown = shownPart(word);
        if (!knows(shown) && !(mayBeAbbreviated && knows(shown + '.'))
            && !isInCitation(text, token.capturedStart()))
            return UnknownWord{ int(token.capturedStart()), word };
    }
    return {};
}

QStringList Speller::suggestions(const QString &unknown)
{
    const QString word = shownPart(unknown);
    QStringList words;
    // Asked about the whole, the dictionary often drops the elided word, which the text would then lose.
    if (const QString elision = elisionOf(word); !elision.isEmpty()) {
        for (const std::string &rest : m_hunspell->suggest(word.sliced(elision.size()).toStdString()))
            if (const QString whole = elision + QString::fromStdString(rest); knows(whole))
                words << whole;
    }
    for (const std::string &suggestion : m_hunspell->suggest(word.toStdString()))
        words << QString::fromStdString(suggestion);
    // The dictionary writes curly apostrophes; the user's text keeps the kind that it has.
    if (!word.contains(u'’'))
        words.replaceInStrings("’", "'");
    words.removeDuplicates();
    return words;
}

void Speller::findNext(const QString &text, int from, int to, const Found &found)
{
    found(whileWaiting({}, [&]() -> std::optional<Fault> {
        const std::optional<UnknownWord> word = nextUnknown(text, from, to);
        if (!word)
            return {};
        return Fault{ word->position, word->text, {}, suggestions(word->text) };
    }));
}

void Speller::ignore(const QTextCursor &fault)
{
    m_accepted.insert(shownPart(fault.selectedText()));
}

void correctWord(QTextCursor &word, const QString &corrected)
{
    const QString wrong = word.selectedText();
    const int start = word.selectionStart();
    // At least one letter is replaced: it lends its format to what is inserted.
    const qsizetype most = std::min(wrong.size() - 1, corrected.size());
    int head = 0, tail = 0;
    while (head < most && wrong[head] == corrected[head])
        ++head;
    while (head + tail < most && wrong[wrong.size() - 1 - tail] == corrected[corrected.size() - 1 - tail])
        ++tail;

    if (wrong != corrected) {
        word.setPosition(start + head);
        word.setPosition(start + int(wrong.size()) - tail, QTextCursor::KeepAnchor);
        replaceSelection(word, corrected.sliced(head).chopped(tail));
    }
    word.setPosition(start + int(corrected.size()));
}

} // namespace tarnel
