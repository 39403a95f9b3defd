#include "common/core/markup/rtfreader.h"

#include "common/core/markup/codepages.h"

#include <QHash>
#include <QRegularExpression>
#include <QSize>
#include <algorithm>
#include <string_view>
#include <unordered_map>

namespace
{

constexpr size_t deepestNesting = 2000; // word processors stay below a hundred
constexpr size_t longestWord = 32;

// Where the characters of a group go.
enum class Destination {
    Text,
    Skip, // nothing in it counts
    Shell, // its own characters do not count, but groups in it may
    Fonts,
    Colors,
    Styles,
    Information,
    InformationField,
    Label,
    Aside,
    Picture,
};

const std::unordered_map<std::string_view, Destination> destinations = {
    { "fonttbl", Destination::Fonts },
    { "colortbl", Destination::Colors },
    { "stylesheet", Destination::Styles },
    { "info", Destination::Information },
    { "listtext", Destination::Label },
    { "pntext", Destination::Label },
    { "footnote", Destination::Aside },
    { "shptxt", Destination::Aside },
    { "dptxbxtext", Destination::Aside },
    { "pict", Destination::Picture },
    { "shpinst", Destination::Shell },
    { "do", Destination::Shell },
    { "upr", Destination::Shell }, // two wordings of one text; \ud begins the better one
    // What stands twice, or outside the text.
    { "nonshppict", Destination::Skip },
    { "shprslt", Destination::Skip },
    { "nonesttables", Destination::Skip },
    { "fldinst", Destination::Skip },
    { "header", Destination::Skip },
    { "headerl", Destination::Skip },
    { "headerr", Destination::Skip },
    { "headerf", Destination::Skip },
    { "footer", Destination::Skip },
    { "footerl", Destination::Skip },
    { "footerr", Destination::Skip },
    { "footerf", Destination::Skip },
    { "ftnsep", Destination::Skip },
    { "ftnsepc", Destination::Skip },
    { "ftncn", Destination::Skip },
    { "aftnsep", Destination::Skip },
    { "aftnsepc", Destination::Skip },
    { "aftncn", Destination::Skip },
    { "filetbl", Destination::Skip },
    { "xe", Destination::Skip },
    { "tc", Destination::Skip },
    { "tcn", Destination::Skip },
    { "rxe", Destination::Skip },
};

const std::unordered_map<std::string_view, char16_t> characters = {
    { "tab", u'\t' },
    { "line", QChar::LineSeparator },
    { "lquote", u'‘' },
    { "rquote", u'’' },
    { "ldblquote", u'“' },
    { "rdblquote", u'”' },
    { "bullet", u'•' },
    { "endash", u'–' },
    { "emdash", u'—' },
    { "enspace", 0x2002 },
    { "emspace", 0x2003 },
    { "qmspace", 0x2005 },
    { "zwnj", 0x200C },
    { "zwj", 0x200D },
    { "ltrmark", 0x200E },
    { "rtlmark", 0x200F },
};

const std::string_view informationFields[] = { "title", "subject", "author", "manager", "company", "operator",
    "category", "keywords", "comment", "doccomm" };

struct Font {
    QString name;
    int page = 0; // the document's
};

// What a group hands down to the groups in it.
struct State {
    Destination destination = Destination::Text;
    bool opensDestination = false;
    int substitutes = 1; // characters that stand behind each \u for readers that do not know it

    int font = -1;
    int size = 24;
    int color = 0;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strike = false;
    bool hidden = false;
    int raised = 0;

    struct Paragraph {
        int style = 0;
        int outlineLevel = -1;
        RtfLayout layout;
        RtfTab::Kind nextTab = RtfTab::Left;
    } paragraph;

    void resetLook()
    {
        const State plain;
        font = plain.font;
        size = plain.size;
        color = plain.color;
        bold = italic = underline = strike = hidden = false;
        raised = 0;
    }
};

class Reader
{
public:
    Reader(const QByteArray &rtf, RtfReceiver &receiver)
        : m_at(rtf.constData())
        , m_end(m_at + rtf.size())
        , m_receiver(receiver)
        , m_states(1)
    {
        m_report.isRtf = rtf.startsWith("{\\rtf");
    }

    RtfReport read()
    {
        while (m_at < m_end && !m_finished) {
            switch (*m_at) {
            case '{':
                ++m_at;
                openGroup();
                break;
            case '}':
                ++m_at;
                closeGroup();
                break;
            case '\\':
                ++m_at;
                readControl();
                break;
            case '\r':
            case '\n':
                ++m_at;
                break;
            default:
                readCharacters();
            }
        }
        m_report.isWhole = m_states.size() == 1;
        while (m_states.size() > 1)
            closeGroup();
        flushBytes();
        if (!m_paragraph.runs.empty() || !m_paragraph.label.isEmpty())
            endParagraph(RtfParagraph::Paragraph);
        return m_report;
    }

private:
    struct Word {
        int byDefault;
        void (*apply)(Reader &, int);
    };
    static const std::unordered_map<std::string_view, Word> words;

    State &state() { return m_states.back(); }
    bool skipping() { return state().destination == Destination::Skip; }

    static void underline(Reader &r, int n) { r.state().underline = n != 0; }
    // No sheet of paper is wider or longer.
    static int length(int twips) { return std::clamp(twips, -32'000, 32'000); }

    // --- tokens

    void openGroup()
    {
        flushBytes();
        m_substitutes = 0;
        m_starred = false;
        if (m_states.size() > deepestNesting) {
            m_finished = true;
            return;
        }
        m_states.push_back(state());
        state().opensDestination = false;
    }

    void closeGroup()
    {
        flushBytes();
        m_substitutes = 0;
        m_starred = false;
        if (m_states.size() == 1)
            return; // a fragment may close more than it opens
        const State closed = std::move(m_states.back());
        m_states.pop_back();
        if (closed.opensDestination)
            finish(closed.destination);
        m_finished = m_finished || (m_report.isRtf && m_states.size() == 1);
    }

    void readCharacters()
    {
        const char *const from = m_at;
        while (
            m_at < m_end && *m_at != '\\' && *m_at != '{' && *m_at != '}' && *m_at != '\r' && *m_at != '\n')
            ++m_at;
        const qsizetype skipped = std::min<qsizetype>(m_substitutes, m_at - from);
        m_substitutes -= skipped;
        if (!skipping())
            m_bytes.append(from + skipped, m_at - from - skipped);
    }

    void readControl()
    {
        const char *const from = m_at;
        while (m_at < m_end && isLetter(*m_at))
            ++m_at;
        const std::string_view word(from, m_at - from);
        if (word.empty()) {
            if (m_at < m_end)
                readSymbol(*m_at++);
            return;
        }

        const bool isNegative = m_at + 1 < m_end && *m_at == '-' && isDigit(m_at[1]);
        if (isNegative)
            ++m_at;
        const bool hasNumber = m_at < m_end && isDigit(*m_at);
        int number = 0;
        for (; m_at < m_end && isDigit(*m_at); ++m_at)
            number = std::min(number, 99'999'999) * 10 + (*m_at - '0');
        if (isNegative)
            number = -number;
        if (m_at < m_end && *m_at == ' ')
            ++m_at;
        if (word == "bin")
            readBinary(number);
        else if (m_substitutes > 0)
            --m_substitutes;
        else if (word.size() <= longestWord)
            applyWord(word, hasNumber, number);
    }

    void readBinary(int length)
    {
        const qsizetype size = std::clamp<qsizetype>(length, 0, m_end - m_at);
        if (state().destination == Destination::Picture)
            m_picture.data.append(m_at, size);
        m_at += size;
        m_substitutes = std::max(m_substitutes - 1, 0);
    }

    void readSymbol(char symbol)
    {
        if (symbol == '\'') {
            const qsizetype digits = std::min<qsizetype>(2, m_end - m_at);
            const QByteArray byte = QByteArray::fromHex(QByteArray(m_at, digits));
            m_at += digits;
            if (m_substitutes > 0)
                --m_substitutes;
            else if (!skipping())
                m_bytes += byte;
            return;
        }
        if (m_substitutes > 0) {
            --m_substitutes;
            return;
        }
        flushBytes();
        switch (symbol) {
        case '*':
            m_starred = true;
            break;
        case '\\':
        case '{':
        case '}':
            add(QChar(symbol));
            break;
        case '~':
            add(QChar::Nbsp);
            break;
        case '-':
            add(QChar::SoftHyphen);
            break;
        case '_':
            add(u'\u2011');
            break;
        case '\t':
            add(u'\t');
            break;
        case '\r':
        case '\n':
            breakParagraph(RtfParagraph::Paragraph);
            break;
        }
    }

    void applyWord(std::string_view word, bool hasNumber, int number)
    {
        const bool starred = std::exchange(m_starred, false);
        if (skipping())
            return;
        flushBytes();
        if (const auto found = words.find(word); found != words.end())
            found->second.apply(*this, hasNumber ? number : found->second.byDefault);
        else if (const auto found = characters.find(word); found != characters.end())
            add(found->second);
        else if (state().destination == Destination::Information && isInformation(word, hasNumber, number))
            return;
        else if (const auto found = destinations.find(word); found != destinations.end())
            enter(found->second);
        else if (starred)
            enter(Destination::Skip);
    }

    static bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
    static bool isDigit(char c) { return c >= '0' && c <= '9'; }

    // --- destinations

    void enter(Destination destination)
    {
        state().destination = destination;
        if (destination == Destination::Styles)
            state().paragraph = {};
        if (destination == Destination::Picture)
            m_picture = {};
        if (!std::exchange(state().opensDestination, true))
            m_texts.emplace_back();
        m_texts.back().clear();
    }

    // \ud stands in a group of its own within the shell, and goes where the shell itself stands.
    void leaveShell()
    {
        if (m_states.size() > 2 && state().destination == Destination::Shell)
            state().destination = m_states[m_states.size() - 3].destination;
    }

    bool isInformation(std::string_view word, bool hasNumber, int number)
    {
        if (word == "version" && hasNumber)
            m_receiver.information("version", QString::number(number));
        if (std::find(std::begin(informationFields), std::end(informationFields), word)
            == std::end(informationFields))
            return false;
        m_field = QByteArray(word.data(), word.size());
        enter(Destination::InformationField);
        return true;
    }

    void finish(Destination destination)
    {
        const QString text = m_texts.back().trimmed();
        m_texts.pop_back();
        if (destination == Destination::InformationField)
            m_receiver.information(m_field, text);
        else if (destination == Destination::Label && state().destination == Destination::Text)
            m_paragraph.label = visibleLabel(text);
        else if (destination == Destination::Aside && !text.isEmpty())
            m_paragraph.runs.push_back({ RtfRun::Aside, text, look(), {} });
        else if (destination == Destination::Picture && !m_picture.data.isEmpty())
            addPicture();
    }

    // Bullets come from fonts of signs. Outside them their numbers show nothing.
    static QString visibleLabel(QString label)
    {
        std::replace_if(label.begin(), label.end(), isPrivateSign, u'•');
        return label;
    }
    static bool isPrivateSign(QChar c) { return (c.unicode() & 0xFF00) == 0xF000; }

    void addPicture()
    {
        m_paragraph.runs.push_back({ RtfRun::Picture, {}, look(), std::exchange(m_picture, {}) });
    }

    // --- characters

    void flushBytes()
    {
        if (m_bytes.isEmpty())
            return;
        const QByteArray bytes = std::exchange(m_bytes, {});
        if (state().destination == Destination::Picture) {
            m_picture.data += QByteArray::fromHex(bytes);
            return;
        }
        const Font font = m_fonts.value(fontNumber());
        QString text = decodePage(bytes, font.page > 0 ? font.page : m_page, font.name);
        text.removeIf([](QChar c) { return c < ' ' && c != '\t'; });
        add(text);
    }

    void add(QChar character) { add(QString(character)); }

    void addNumbered(QChar character)
    {
        const Font font = m_fonts.value(fontNumber());
        if (isPrivateSign(character) && font.page == symbolPage)
            add(decodePage(QByteArray(1, char(character.unicode())), font.page, font.name));
        else
            add(character);
    }

    void add(const QString &text)
    {
        switch (state().destination) {
        case Destination::Text:
            addToParagraph(text);
            break;
        case Destination::Fonts:
        case Destination::Colors:
        case Destination::Styles:
            addToTable(text);
            break;
        case Destination::InformationField:
        case Destination::Label:
        case Destination::Aside:
            m_texts.back() += text;
            break;
        default:
            break;
        }
    }

    void addToParagraph(const QString &text)
    {
        if (state().hidden || text.isEmpty())
            return;
        const RtfLook look = this->look();
        if (m_paragraph.runs.empty() || m_paragraph.runs.back().kind != RtfRun::Characters
            || m_paragraph.runs.back().look != look)
            m_paragraph.runs.push_back({ RtfRun::Characters, text, look, {} });
        else
            m_paragraph.runs.back().text += text;
    }

    // The entries of tables end with a semicolon.
    void addToTable(const QString &text)
    {
        for (const QChar c : text) {
            if (c != ';') {
                m_texts.back() += c;
                continue;
            }
            const QString name = std::exchange(m_texts.back(), {}).trimmed();
            if (state().destination == Destination::Fonts)
                m_fonts[state().font] = { name, std::exchange(m_fontPage, 0) };
            else if (state().destination == Destination::Colors)
                m_colors.push_back(std::exchange(m_color, std::nullopt));
            else
                m_headingStyles[state().paragraph.style] = headingOfStyle(name);
        }
    }

    int headingOfStyle(const QString &name)
    {
        if (state().paragraph.outlineLevel >= 0)
            return headingOfOutline(state().paragraph.outlineLevel);
        static const QRegularExpression heading("^(?:heading|titre|überschrift|título|titolo) ?([1-9])\\b",
            QRegularExpression::CaseInsensitiveOption);
        return heading.match(name).captured(1).toInt();
    }

    static int headingOfOutline(int level) { return level <= 8 ? level + 1 : 0; } // 9 is body text

    int fontNumber() { return state().font < 0 ? m_defaultFont : state().font; }

    RtfLook look()
    {
        const State &s = state();
        RtfLook look{ m_fonts.value(fontNumber()).name, s.size, {}, s.bold, s.italic, s.underline, s.strike,
            s.raised };
        if (s.color > 0 && size_t(s.color) < m_colors.size())
            look.color = m_colors[s.color];
        return look;
    }

    void setColorPart(int shift, int value)
    {
        m_color = (m_color.value_or(qRgb(0, 0, 0)) & ~(0xFFu << shift)) | (QRgb(value & 0xFF) << shift);
    }

    // --- paragraphs

    void addTab(int position)
    {
        if (state().paragraph.layout.tabs.size() < 64) // more than a line can hold
            state().paragraph.layout.tabs
                += { position, std::exchange(state().paragraph.nextTab, RtfTab::Left) };
    }

    // Some end the last paragraph before it, others let it do so.
    void breakSection()
    {
        if (!m_paragraph.runs.empty())
            breakParagraph(RtfParagraph::Paragraph);
    }

    void breakPage()
    {
        if (!m_paragraph.runs.empty())
            add(QChar(QChar::LineSeparator));
    }

    void breakParagraph(RtfParagraph::End end)
    {
        if (state().destination == Destination::Text)
            endParagraph(end);
        else
            add(end == RtfParagraph::Cell ? u'\t' : u'\n');
    }

    void endParagraph(RtfParagraph::End end)
    {
        const State::Paragraph &format = state().paragraph;
        m_paragraph.end = end;
        m_paragraph.heading = format.outlineLevel >= 0 ? headingOfOutline(format.outlineLevel)
                                                       : m_headingStyles.value(format.style);
        m_paragraph.layout = format.layout;
        m_paragraph.mark = look();
        m_receiver.paragraph(std::exchange(m_paragraph, {}));
    }

    const char *m_at;
    const char *const m_end;
    RtfReceiver &m_receiver;
    RtfReport m_report;
    std::vector<State> m_states;
    bool m_finished = false;
    bool m_starred = false; // the next word names a destination that may be skipped
    int m_substitutes = 0; // characters still to be passed over

    QByteArray m_bytes; // not decoded yet
    std::vector<QString> m_texts; // one for each open destination
    QByteArray m_field;
    RtfPicture m_picture;
    RtfParagraph m_paragraph;

    int m_page = westernPage;
    int m_defaultFont = 0;
    int m_fontPage = 0;
    QHash<int, Font> m_fonts;
    std::optional<QRgb> m_color;
    std::vector<std::optional<QRgb>> m_colors;
    QHash<int, int> m_headingStyles;
};

const std::unordered_map<std::string_view, Reader::Word> Reader::words = {
    // Encodings
    { "mac", { 0, [](Reader &r, int) { r.m_report.isMacintosh = true, r.m_page = macintoshPage; } } },
    { "pc", { 0, [](Reader &r, int) { r.m_page = 437; } } },
    { "pca", { 0, [](Reader &r, int) { r.m_page = 850; } } },
    { "ansicpg", { 0, [](Reader &r, int n) { r.m_page = n > 0 ? n : westernPage; } } },
    { "uc", { 1, [](Reader &r, int n) { r.state().substitutes = std::max(n, 0); } } },
    { "u",
        { 0,
            [](Reader &r, int n) {
                r.addNumbered(QChar(char16_t(n)));
                r.m_substitutes = r.state().substitutes;
            } } },
    { "ud", { 0, [](Reader &r, int) { r.leaveShell(); } } },

    // Tables of the document
    { "deff", { 0, [](Reader &r, int n) { r.m_defaultFont = n; } } },
    { "fcharset", { 1, [](Reader &r, int n) { r.m_fontPage = pageOfCharset(n); } } },
    { "cpg", { 0, [](Reader &r, int n) { r.m_fontPage = n; } } },
    { "red", { 0, [](Reader &r, int n) { r.setColorPart(16, n); } } },
    { "green", { 0, [](Reader &r, int n) { r.setColorPart(8, n); } } },
    { "blue", { 0, [](Reader &r, int n) { r.setColorPart(0, n); } } },

    // Characters
    { "plain", { 0, [](Reader &r, int) { r.state().resetLook(); } } },
    { "f", { 0, [](Reader &r, int n) { r.state().font = n; } } },
    { "fs", { 24, [](Reader &r, int n) { r.state().size = std::clamp(n, 2, 3276); } } },
    { "cf", { 0, [](Reader &r, int n) { r.state().color = n; } } },
    { "b", { 1, [](Reader &r, int n) { r.state().bold = n != 0; } } },
    { "i", { 1, [](Reader &r, int n) { r.state().italic = n != 0; } } },
    { "ul", { 1, underline } },
    { "uld", { 1, underline } },
    { "uldb", { 1, underline } },
    { "ulw", { 1, underline } },
    { "uldash", { 1, underline } },
    { "uldashd", { 1, underline } },
    { "uldashdd", { 1, underline } },
    { "ulth", { 1, underline } },
    { "ulwave", { 1, underline } },
    { "ulnone", { 0, underline } },
    { "strike", { 1, [](Reader &r, int n) { r.state().strike = n != 0; } } },
    { "striked", { 1, [](Reader &r, int n) { r.state().strike = n != 0; } } },
    { "super", { 1, [](Reader &r, int n) { r.state().raised = n != 0; } } },
    { "sub", { 1, [](Reader &r, int n) { r.state().raised = -(n != 0); } } },
    { "nosupersub", { 0, [](Reader &r, int) { r.state().raised = 0; } } },
    { "v", { 1, [](Reader &r, int n) { r.state().hidden = n != 0; } } },
    { "deleted", { 1, [](Reader &r, int n) { r.state().hidden = n != 0; } } },

    // Paragraphs
    { "pard", { 0, [](Reader &r, int) { r.state().paragraph = {}; } } },
    { "s", { 0, [](Reader &r, int n) { r.state().paragraph.style = n; } } },
    { "outlinelevel", { 9, [](Reader &r, int n) { r.state().paragraph.outlineLevel = std::max(n, 0); } } },
    { "ql", { 0, [](Reader &r, int) { r.state().paragraph.layout.alignment = Qt::AlignLeft; } } },
    { "qc", { 0, [](Reader &r, int) { r.state().paragraph.layout.alignment = Qt::AlignHCenter; } } },
    { "qr", { 0, [](Reader &r, int) { r.state().paragraph.layout.alignment = Qt::AlignRight; } } },
    { "qj", { 0, [](Reader &r, int) { r.state().paragraph.layout.alignment = Qt::AlignJustify; } } },
    { "li", { 0, [](Reader &r, int n) { r.state().paragraph.layout.left = length(n); } } },
    { "ri", { 0, [](Reader &r, int n) { r.state().paragraph.layout.right = length(n); } } },
    { "fi", { 0, [](Reader &r, int n) { r.state().paragraph.layout.firstLine = length(n); } } },
    { "sb", { 0, [](Reader &r, int n) { r.state().paragraph.layout.before = length(n); } } },
    { "sa", { 0, [](Reader &r, int n) { r.state().paragraph.layout.after = length(n); } } },
    { "tx", { 0, [](Reader &r, int n) { r.addTab(length(n)); } } },
    { "par", { 0, [](Reader &r, int) { r.breakParagraph(RtfParagraph::Paragraph); } } },
    { "sect", { 0, [](Reader &r, int) { r.breakSection(); } } },
    { "page", { 0, [](Reader &r, int) { r.breakPage(); } } },
    { "cell", { 0, [](Reader &r, int) { r.breakParagraph(RtfParagraph::Cell); } } },
    { "nestcell", { 0, [](Reader &r, int) { r.breakParagraph(RtfParagraph::Cell); } } },
    { "nesttableprops", { 0, [](Reader &, int) {} } }, // holds the end of the row
    { "row", { 0, [](Reader &r, int) { r.breakParagraph(RtfParagraph::Row); } } },
    { "nestrow", { 0, [](Reader &r, int) { r.breakParagraph(RtfParagraph::Row); } } },

    // Pictures
    { "shppict", { 0, [](Reader &, int) {} } }, // holds the picture that a line of text shows
    { "pngblip", { 0, [](Reader &r, int) { r.m_picture.kind = "pngblip"; } } },
    { "jpegblip", { 0, [](Reader &r, int) { r.m_picture.kind = "jpegblip"; } } },
    { "emfblip", { 0, [](Reader &r, int) { r.m_picture.kind = "emfblip"; } } },
    { "wmetafile", { 1, [](Reader &r, int n) { r.m_picture.kind = "wmetafile" + QByteArray::number(n); } } },
    { "dibitmap", { 0, [](Reader &r, int n) { r.m_picture.kind = "dibitmap" + QByteArray::number(n); } } },
    { "picwgoal", { 0, [](Reader &r, int n) { r.m_picture.measures["picwgoal"] = n; } } },
    { "pichgoal", { 0, [](Reader &r, int n) { r.m_picture.measures["pichgoal"] = n; } } },
    { "picscalex", { 100, [](Reader &r, int n) { r.m_picture.measures["picscalex"] = n; } } },
    { "picscaley", { 100, [](Reader &r, int n) { r.m_picture.measures["picscaley"] = n; } } },
};

} // namespace

RtfReport readRtf(const QByteArray &rtf, RtfReceiver &receiver)
{
    return Reader(rtf, receiver).read();
}
