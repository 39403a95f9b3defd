#include "tarnel/core/text/grammar.h"

#include "tarnel/core/references/reference.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>
#include <algorithm>

namespace tarnel
{

namespace
{

// Each line that it reads is a passage, each that it writes the faults of that passage. Left out is what
// concerns typography alone, and what blames the short lines of notes. The alarm ends a rule that does not
// come to an end when nobody is left to do so.
const char *const checkerScript = R"(
import json, resource, signal, sys

resource.setrlimit(resource.RLIMIT_AS, (1 << 29, 1 << 29))
answers, sys.stdout = sys.stdout, sys.stderr  # the checker writes remarks of its own
try:
    from grammalecte.grammar_checker import GrammarChecker
except ImportError:
    sys.exit(127)
checker = GrammarChecker("fr").getGCEngine()
for group in "apos", "nbsp", "esp", "typo", "nf", "unit", "tab", "num", "chim":
    checker.setOption(group, False)
for rule in ("num_grand_nombre_avec_espaces", "num_grand_nombre_avec_points", "p_sigle2",
             "majuscule_début_paragraphe"):
    checker.ignoreRule(rule)
for line in sys.stdin:
    signal.alarm(20)
    faults = [[fault["nStart"], fault["nEnd"], fault["sRuleId"], fault["sMessage"], fault["aSuggestions"]]
              for fault in checker.parse(json.loads(line)[0], "FR")]
    print(json.dumps(faults), file=answers, flush=True)
    signal.alarm(0)
)";
constexpr int noSuchModule = 127;

constexpr int longestPassage = 1999; // the checker passes over a longer sentence
constexpr int longestAnswer = 10'000'000;
constexpr int longestReason = 500;

const QString hasStopped = "Le vérificateur s'est arrêté.";

bool isLineEnd(QChar sign)
{
    return sign == QChar::LineSeparator || sign == QChar::ParagraphSeparator;
}

// Of a line that is too long, only so much that the passage reaches behind `position` too.
int startOfPassage(const QString &text, int position)
{
    int start = position;
    while (start > 0 && position - start < longestPassage / 2 && !isLineEnd(text[start - 1]))
        --start;
    return start;
}

// Up to the end of a line, which belongs to it, or of a sentence in a line that is too long.
QString passageAt(const QString &text, int start)
{
    const QStringView rest = QStringView(text).sliced(start), passage = rest.left(longestPassage);
    if (const auto end = std::ranges::find_if(passage, isLineEnd); end != passage.end())
        return passage.first(end - passage.begin() + 1).toString();
    if (passage.size() < rest.size())
        for (const QStringView gap : { u". ", u"? ", u"! ", u"; ", u": ", u" " })
            if (const qsizetype cut = passage.lastIndexOf(gap); cut >= 0)
                return passage.first(cut + gap.size()).toString();
    return passage.toString();
}

// Pictures, emoji and what does not show would hide the faults beside them.
bool isBlankToChecker(char32_t sign)
{
    constexpr char32_t firstPictogram = 0x2190, lastShortOne = 0xffff;
    switch (QChar::category(sign)) {
    case QChar::Other_Control:
    case QChar::Other_Format:
    case QChar::Other_PrivateUse:
    case QChar::Other_NotAssigned:
    case QChar::Separator_Line:
    case QChar::Separator_Paragraph:
        return true;
    case QChar::Symbol_Other:
        return sign >= firstPictogram;
    default:
        return sign > lastShortOne;
    }
}

// One character for each sign of a passage.
struct ShownPassage {
    QString text;
    QList<int> places{ 0 }; // of each sign in the passage, then its end
};

QString composed(const QString &text)
{
    return text.normalized(QString::NormalizationForm_C);
}

// A letter is one sign with the accents behind it, which may be characters of their own.
int endOfSign(const QString &passage, int start)
{
    int end = start + 1;
    while (end < passage.size() && (passage[end].isLowSurrogate() || passage[end].isMark()))
        ++end;
    return end;
}

ShownPassage shownToChecker(const QString &passage)
{
    ShownPassage shown;
    for (int start = 0; start < passage.size(); start = shown.places.last()) {
        const int end = endOfSign(passage, start);
        const char32_t sign = composed(passage.sliced(start, end - start)).toStdU32String().front();
        const bool isKeycap = passage[end - 1].category() == QChar::Mark_Enclosing; // a digit in a frame
        shown.text += isKeycap || isBlankToChecker(sign) ? u' ' : QChar(char16_t(sign));
        shown.places << end;
    }
    return shown;
}

// Whether a sign that does not show parts the word here: the checker has taken each half for a word.
bool partsWord(const QString &text, qsizetype position)
{
    return position > 0 && position + 1 < text.size() && text[position].category() == QChar::Other_Format
        && text[position - 1].isLetter() && text[position + 1].isLetter();
}

QStringList suggestionsFor(const QString &passage, const QJsonArray &answered)
{
    constexpr int most = 20, longest = 200;
    static const QRegularExpression unprintable("[\\p{C}\\p{Zl}\\p{Zp}]");
    QStringList suggestions;
    for (const QJsonValue &value : answered)
        if (const QString text = value.toString(); !text.isEmpty() && text.size() <= longest
            && !text.contains(unprintable) && !suggestions.contains(text) && suggestions.size() < most)
            suggestions << text;
    // The checker writes curly apostrophes; the user's text keeps the kind that it has.
    if (!passage.contains(u'’'))
        suggestions.replaceInStrings("’", "'");
    return suggestions;
}

} // namespace

// Debian's own Python, which has the module, and no folder of the user's to look for it in.
GrammarCheck::Checker GrammarCheck::installedChecker()
{
    return { "/usr/bin/python3", { "-I", "-X", "utf8", "-c", checkerScript }, std::chrono::seconds(10) };
}

GrammarCheck::GrammarCheck(const Checker &checker)
{
    m_patience.setSingleShot(true);
    m_patience.setInterval(checker.patience);
    QObject::connect(
        &m_patience, &QTimer::timeout, &m_process, [this] { giveUp("Le vérificateur ne répond plus."); });
    QObject::connect(&m_process, &QProcess::readyReadStandardOutput, &m_process, [this] { readAnswer(); });
    QObject::connect(&m_process, &QProcess::finished, &m_process, [this] { giveUp(hasStopped); });
    m_process.setStandardErrorFile(QProcess::nullDevice()); // it may quote the text
    m_process.start(checker.program, checker.arguments);
    m_process.waitForStarted(); // milliseconds, and no window comes up when there is no such program
}

GrammarCheck::~GrammarCheck()
{
    m_found = {};
    m_process.kill();
    m_process.waitForFinished();
}

bool GrammarCheck::isMissing() const
{
    return m_process.error() == QProcess::FailedToStart
        || (m_process.exitStatus() == QProcess::NormalExit && m_process.exitCode() == noSuchModule);
}

void GrammarCheck::findNext(const QString &text, int from, int to, const Found &found)
{
    if (m_start < 0)
        m_start = startOfPassage(text, from);
    m_from = std::min(m_from, from);
    m_to = to;
    m_text = text;
    m_found = found;
    goOn();
}

void GrammarCheck::ignore(const QTextCursor &fault)
{
    m_ignoredPlaces << fault;
    m_ignoredRules.insert({ m_toldRule, fault.selectedText() });
}

void GrammarCheck::goOn()
{
    for (; m_start < m_to; m_start += int(m_passage.size())) {
        if (const QString passage = passageAt(m_text, m_start); passage != m_passage) {
            m_passage = passage;
            m_faults.clear();
            if (!passage.trimmed().isEmpty())
                return ask();
        }
        const auto next = std::ranges::find_if(m_faults, [this](const auto &fault) { return isLeft(fault); });
        if (next != m_faults.end()) {
            Fault fault = next->fault;
            fault.position += m_start;
            m_toldRule = next->rule;
            return tell(std::optional(fault));
        }
    }
    tell(std::optional<Fault>());
}

void GrammarCheck::ask()
{
    if (m_process.state() == QProcess::NotRunning)
        return giveUp(hasStopped);
    const QJsonArray question{ shownToChecker(m_passage).text };
    m_process.write(QJsonDocument(question).toJson(QJsonDocument::Compact) + '\n');
    m_patience.start();
}

void GrammarCheck::readAnswer()
{
    if (!m_process.canReadLine() && m_process.bytesAvailable() <= longestAnswer)
        return;
    const std::optional<QList<RuleFault>> faults = faultsOf(m_process.readLine());
    if (!faults || !m_found || m_process.bytesAvailable() > 0)
        return giveUp("Le vérificateur a donné une réponse incompréhensible.");
    m_patience.stop();
    m_faults = *faults;
    goOn();
}

// Nothing when it is not what the checker answers, or names a place outside the passage.
std::optional<QList<GrammarCheck::RuleFault>> GrammarCheck::faultsOf(const QByteArray &answer) const
{
    const QJsonDocument document = QJsonDocument::fromJson(answer);
    const auto [shown, places] = shownToChecker(m_passage);
    if (!document.isArray() || document.array().size() > shown.size())
        return {};
    QList<RuleFault> faults;
    for (const QJsonValue &value : document.array()) {
        const int start = value[0].toInt(-1), end = value[1].toInt(-1);
        const QString reason = value[3].toString();
        if (start < 0 || end <= start || end > shown.size() || reason.isEmpty() || !value[4].isArray())
            return {};
        const int position = places[start], behind = places[end];
        const QString text = m_passage.sliced(position, behind - position);
        // A correction would drop what the checker has not seen.
        const bool hidesSigns = composed(text) != QStringView(shown).sliced(start, end - start);
        if (!hidesSigns && !partsWord(m_passage, position - 1) && !partsWord(m_passage, behind))
            faults << RuleFault{ { position, text, reason.left(longestReason),
                                     suggestionsFor(m_passage, value[4].toArray()) },
                value[2].toString() };
    }
    std::ranges::sort(faults, {}, [](const RuleFault &found) { return found.fault.position; });
    return faults;
}

bool GrammarCheck::isLeft(const RuleFault &found) const
{
    const int start = m_start + found.fault.position, end = start + int(found.fault.text.size());
    const auto isHere = [&](const QTextCursor &place) {
        return place.selectionStart() == start && place.selectionEnd() == end;
    };
    return end > m_from && start < m_to && !isInCitation(m_text, start) && !isInCitation(m_text, end - 1)
        && !m_ignoredRules.contains({ found.rule, found.fault.text })
        && std::ranges::none_of(m_ignoredPlaces, isHere);
}

void GrammarCheck::giveUp(const QString &reason)
{
    m_process.kill();
    tell(Result<std::optional<Fault>>::failed(reason));
}

void GrammarCheck::tell(const Result<std::optional<Fault>> &fault)
{
    m_patience.stop();
    if (const Found found = std::exchange(m_found, {}))
        found(fault);
}

} // namespace tarnel
