#include "common/core/markup/rtfreader.h"

#include "common/core/markup/reader/rtfdestinations.h"
#include "common/core/markup/reader/rtflists.h"
#include "common/core/markup/reader/rtftables.h"
#include "common/core/markup/reader/symbolfield.h"

#include <algorithm>
#include <array>
#include <unordered_map>

namespace
{

using Destination = RtfDestination;

constexpr size_t deepestNesting = 100'000; // bounds the memory that a forged file can take

// What a group hands down to the groups in it.
struct Group {
    Destination destination = Destination::Text;
    bool opensDestination = false;
    int substitutes = 1; // characters that stand behind each \u for readers that do not know it
    RtfFormat format;
    enum ObjectPart { NoObject, Object, Result } part = NoObject;
};

// A floating object.
struct Shape {
    std::array<int, 4> edges = {};
    QString property; // whose value comes next
    bool hasPicture = false;
};

struct Field {
    size_t depth = 0; // of its group
    QString instruction;
    bool hasResult = false;
};

// Others mark the place of something else: LibreOffice writes \u1 for a picture in a text box.
bool isPrinted(QChar c)
{
    return c >= ' ' || c == '\t';
}

class Reader
{
public:
    Reader(const QByteArray &rtf, RtfReceiver &receiver)
        : m_tokens(rtf)
        , m_receiver(receiver)
        , m_isRtf(rtf.startsWith("{\\rtf"))
        , m_groups(1)
    {
    }

    RtfReport read()
    {
        while (!m_finished)
            take(m_tokens.next());
        const bool isWhole = m_groups.size() == 1;
        while (m_groups.size() > 1)
            closeGroup();
        flushBytes();
        // The last paragraph needs no \par, and has the format that its text had.
        if (!m_paragraph.runs.empty() || !m_paragraph.label.isEmpty())
            endParagraph(RtfParagraph::Paragraph, m_closedFormat.value_or(format()));
        return { m_isRtf, isWhole, m_tables.isMacintosh() };
    }

private:
    Group &group() { return m_groups.back(); }
    RtfFormat &format() { return group().format; }
    Destination destination() { return group().destination; }
    RtfLook look() { return m_tables.look(format().characters); }

    // --- tokens

    void take(const RtfToken &token)
    {
        if (token.kind == RtfToken::End) {
            m_finished = true;
        } else if (token.kind == RtfToken::Open) {
            openGroup();
        } else if (token.kind == RtfToken::Close) {
            closeGroup();
        } else if (destination() != Destination::Skip) {
            takeContent(token);
            m_isStarred = m_isGroupStart && token.kind == RtfToken::Symbol && token.character == '*';
            m_isGroupStart = m_isStarred;
        }
    }

    void takeContent(const RtfToken &token)
    {
        if (token.kind == RtfToken::Text) {
            const qsizetype passed = std::min<qsizetype>(m_substitutes, token.bytes.size());
            m_substitutes -= int(passed);
            m_bytes.append(token.bytes.sliced(passed));
        } else if (m_substitutes > 0) {
            --m_substitutes;
        } else if (token.kind == RtfToken::Byte) {
            m_bytes += token.character;
        } else {
            flushBytes();
            if (token.kind == RtfToken::Word)
                applyWord(token.word);
            else if (token.kind == RtfToken::Symbol)
                applySymbol(token.character);
            else if (destination() == Destination::Picture)
                m_picture.data.append(token.bytes);
        }
    }

    void applySymbol(char symbol)
    {
        if (symbol == '\r' || symbol == '\n')
            breakParagraph(RtfParagraph::Paragraph);
        else if (const auto character = characterOf({ &symbol, 1 }))
            add(QChar(*character));
    }

    void applyWord(const RtfWord &word)
    {
        if (destination() == Destination::Lists)
            m_lists.applyInTable(word);
        const bool isKnown = format().apply(word) || applyStructure(word) || applyToShape(word)
            || m_tables.apply(word) || applyCharacter(word) || applyInDestination(word)
            || m_lists.applyToNumbering(word);
        if (isKnown)
            return;
        if (const auto opened = destinationOf(word.name))
            enter(destination() == Destination::Instruction ? Destination::Skip : *opened);
        else if (m_isStarred)
            enter(Destination::Skip);
    }

    bool applyStructure(const RtfWord &word)
    {
        static const std::unordered_map<std::string_view, void (*)(Reader &)> meanings = {
            { "par", [](Reader &reader) { reader.breakParagraph(RtfParagraph::Paragraph); } },
            { "cell", [](Reader &reader) { reader.breakParagraph(RtfParagraph::Cell); } },
            { "nestcell", [](Reader &reader) { reader.breakParagraph(RtfParagraph::Cell); } },
            { "row", [](Reader &reader) { reader.breakParagraph(RtfParagraph::Row); } },
            { "nestrow", [](Reader &reader) { reader.breakParagraph(RtfParagraph::Row); } },
            { "sect", [](Reader &reader) { reader.breakSection(); } },
            { "page", [](Reader &reader) { reader.breakPage(); } },
            { "column", [](Reader &reader) { reader.breakPage(); } },
            { "field", [](Reader &reader) { reader.beginField(); } },
            { "pn", [](Reader &reader) { reader.beginNumbering(); } },
            { "object", [](Reader &reader) { reader.beginObject(); } },
            { "shp", [](Reader &reader) { reader.beginObject(); } },
            { "sv", [](Reader &reader) { reader.beginShapeValue(); } },
            { "result", [](Reader &reader) { reader.beginResult(); } },
            { "ud", [](Reader &reader) { reader.leaveShell(); } },
            { "cs", [](Reader &reader) { reader.skipStyle(); } },
            { "ds", [](Reader &reader) { reader.skipStyle(); } },
            { "ts", [](Reader &reader) { reader.skipStyle(); } },
            // Starred, but not to be skipped: they hold the result of a field (in AbiWord's files), the end
            // of a row, and the picture of a line.
            { "fldrslt", [](Reader &) {} },
            { "nesttableprops", [](Reader &) {} },
            { "shppict", [](Reader &) {} },
        };
        const auto found = meanings.find(word.name);
        if (found != meanings.end())
            found->second(*this);
        return found != meanings.end();
    }

    bool applyCharacter(const RtfWord &word)
    {
        if (word.name == "u") {
            if (const QChar character(char16_t(word.number.value_or(0))); isPrinted(character))
                add(m_tables.sign(character, format().characters.font));
            m_substitutes = group().substitutes;
        } else if (word.name == "uc") {
            group().substitutes = std::max(word.number.value_or(1), 0);
        } else if (const auto character = characterOf(word.name)) {
            add(QChar(*character));
        } else {
            return false;
        }
        return true;
    }

    bool applyInDestination(const RtfWord &word)
    {
        if (destination() == Destination::Picture)
            return describePicture(m_picture, word);
        if (destination() != Destination::Information)
            return false;
        if (word.name == "version" && word.number)
            m_receiver.information("version", QString::number(*word.number));
        if (!isInformationField(word.name))
            return false;
        m_informationField = QByteArray(word.name.data(), qsizetype(word.name.size()));
        enter(Destination::InformationField);
        return true;
    }

    // --- groups

    void passBrace(bool opens)
    {
        flushBytes();
        m_substitutes = 0;
        m_isStarred = false;
        m_isGroupStart = opens;
    }

    void openGroup()
    {
        passBrace(true);
        if (m_groups.size() > deepestNesting) {
            m_finished = true;
            return;
        }
        m_groups.push_back(group());
        group().opensDestination = false;
    }

    void closeGroup()
    {
        passBrace(false);
        if (m_groups.size() == 1)
            return; // a fragment may close more than it opens
        if (!m_fields.empty() && m_fields.back().depth == m_groups.size())
            finishField();
        if (destination() == Destination::Text && !m_closedFormat && !m_paragraph.runs.empty())
            m_closedFormat = format();
        if (destination() == Destination::Fonts && !m_texts.back().trimmed().isEmpty())
            addToTable(";"); // which some leave out
        const Group closed = std::move(group());
        m_groups.pop_back();
        if (closed.opensDestination)
            finish(closed.destination);
        m_finished = m_finished || (m_isRtf && m_groups.size() == 1);
    }

    void enter(Destination opened)
    {
        group().destination = opened;
        if (opened == Destination::Styles)
            format().paragraph = {};
        if (opened == Destination::Picture)
            m_picture = {};
        if (opened == Destination::Label)
            m_labelRuns.runs.clear();
        if (opened == Destination::Aside)
            group().part = Group::NoObject;
        if (!std::exchange(group().opensDestination, true))
            m_texts.emplace_back();
        m_texts.back().clear();
    }

    void finish(Destination closed)
    {
        const QString whole = std::move(m_texts.back());
        m_texts.pop_back();
        const QString text = whole.trimmed();
        if (closed == Destination::InformationField)
            m_receiver.information(m_informationField, text);
        else if (closed == Destination::LevelText)
            m_lists.setLevelText(whole);
        else if (closed == Destination::BeforeNumber)
            m_lists.setTextBefore(whole);
        else if (closed == Destination::AfterNumber)
            m_lists.setTextAfter(whole);
        else if (closed == Destination::Instruction && !m_fields.empty())
            m_fields.back().instruction = text;
        else if (closed == Destination::Label && destination() == Destination::Text)
            setLabel(text);
        else if (closed == Destination::ShapeProperty)
            m_shape.property = text;
        else if (closed == Destination::Aside && !text.isEmpty())
            m_paragraph.runs.push_back({ RtfRun::Aside, text, look(), {} });
        else if (closed == Destination::Picture && !m_picture.data.isEmpty())
            finishPicture();
    }

    void beginObject()
    {
        m_shape = {};
        if (group().part == Group::NoObject) {
            group().part = Group::Object;
            m_drawnPart = Group::NoObject;
        }
    }

    bool applyToShape(const RtfWord &word)
    {
        static const std::string_view words[] = { "shpleft", "shptop", "shpright", "shpbottom" };
        const auto edge = std::ranges::find(words, word.name);
        if (edge != std::end(words))
            m_shape.edges[edge - words] = std::clamp(word.number.value_or(0), -longestLength, longestLength);
        return edge != std::end(words);
    }

    // A shape that is a picture may name that again as its filling.
    void beginShapeValue()
    {
        if (m_shape.property == "pib")
            m_shape.hasPicture = true;
        else if (m_shape.hasPicture)
            enter(Destination::Skip);
    }

    // LibreOffice gives the size of a floating picture with its shape only.
    void takeSizeOfShape()
    {
        const auto &[left, top, right, bottom] = m_shape.edges;
        if (group().part != Group::Object || m_picture.measures.contains("picwgoal") || right <= left
            || bottom <= top)
            return;
        m_picture.measures["picwgoal"] = right - left;
        m_picture.measures["pichgoal"] = bottom - top;
    }

    void beginResult()
    {
        if (group().part == Group::Object)
            group().part = Group::Result;
    }

    // A floating object may hold its picture twice: as that of a shape, and in its result.
    void finishPicture()
    {
        takeSizeOfShape();
        if (m_drawnPart == Group::NoObject)
            m_drawnPart = group().part;
        if (group().part == Group::NoObject || group().part == m_drawnPart)
            m_paragraph.runs.push_back({ RtfRun::Picture, {}, look(), std::exchange(m_picture, {}) });
    }

    // \ud stands in a group of its own within the shell, and goes where the shell itself stands.
    void leaveShell()
    {
        if (m_groups.size() > 2 && destination() == Destination::Shell)
            group().destination = m_groups[m_groups.size() - 3].destination;
    }

    // Of the style sheet only the styles of paragraphs count. In the text these words change nothing.
    void skipStyle()
    {
        if (destination() == Destination::Styles && m_isGroupStart)
            enter(Destination::Skip);
    }

    // It usually has a group of its own, but belongs to the paragraph around that.
    void beginNumbering()
    {
        format().paragraph.numbering = m_lists.beginNumbering();
        if (m_isGroupStart) {
            m_groups[m_groups.size() - 2].format.paragraph.numbering = format().paragraph.numbering;
            enter(Destination::Shell);
        }
    }

    void beginField()
    {
        if (m_fields.empty() || m_fields.back().depth != m_groups.size())
            m_fields.push_back({ m_groups.size(), {}, false });
    }

    void finishField()
    {
        const Field field = std::move(m_fields.back());
        m_fields.pop_back();
        RtfLook look = this->look();
        const auto sign = field.hasResult ? std::nullopt : signOfField(field.instruction, look.font);
        if (sign && !sign->font.isEmpty() && destination() == Destination::Text) {
            look.font = sign->font;
            addToParagraph(sign->text, look);
        } else if (sign) {
            add(sign->text);
        }
    }

    // --- characters

    void flushBytes()
    {
        if (m_bytes.isEmpty())
            return;
        if (destination() == Destination::Picture)
            m_picture.data += QByteArray::fromHex(m_bytes);
        else
            add(decodedBytes());
        m_bytes.resize(0); // keeps its memory
    }

    QString decodedBytes()
    {
        switch (destination()) {
        case Destination::LevelText: // whose control characters count
            return decodePage(m_bytes, westernPage);
        case Destination::Fonts:
            return m_tables.decodeFontName(m_bytes);
        case Destination::Colors:
        case Destination::Styles:
        case Destination::Instruction:
            return m_tables.decode(m_bytes); // even where their font is one of signs
        default:
            QString text = m_tables.decode(m_bytes, format().characters.font);
            return text.removeIf([](QChar c) { return !isPrinted(c); });
        }
    }

    void add(const QString &text)
    {
        if (text.isEmpty())
            return;
        if (!m_fields.empty() && destination() != Destination::Instruction)
            m_fields.back().hasResult = true;
        switch (destination()) {
        case Destination::Text:
            addToText(text);
            break;
        case Destination::Label:
            m_texts.back() += text;
            if (text != "\t" || !m_labelRuns.runs.empty())
                m_labelRuns.append(text, look());
            break;
        case Destination::Fonts:
        case Destination::Colors:
        case Destination::Styles:
            addToTable(text);
            break;
        case Destination::Skip:
        case Destination::Shell:
        case Destination::Lists:
        case Destination::Information:
        case Destination::Picture:
            break;
        default:
            m_texts.back() += text;
        }
    }

    // Signs that were decoded are shown in a font of letters: their own has them under other numbers.
    void addToText(const QString &text)
    {
        const RtfFormat::Characters &characters = format().characters;
        if (!m_tables.isFontOfSigns(characters.font)) {
            addToParagraph(text, look());
            return;
        }
        const RtfLook own = look();
        const RtfLook letters = m_tables.lookOfLetters(characters);
        for (const QChar c : text)
            addToParagraph(c, m_tables.isSign(c, characters.font) ? own : letters);
    }

    void addToParagraph(const QString &text, const RtfLook &look)
    {
        if (format().characters.hidden)
            return;
        m_paragraph.append(text, look);
        m_closedFormat.reset();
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
            if (destination() == Destination::Fonts
                && (!name.isEmpty() || !m_tables.hasFont(format().characters.font)))
                m_tables.addFont(format().characters.font, name);
            else if (destination() == Destination::Colors)
                m_tables.addColor();
            else if (destination() == Destination::Styles)
                m_tables.addStyle(format().paragraph, name);
        }
    }

    // --- paragraphs

    // Bullets come from fonts of signs, whose private characters show nothing elsewhere.
    void setLabel(QString label)
    {
        std::replace_if(label.begin(), label.end(), isPrivateSign, u'•');
        m_paragraph.label = label;
    }

    // AbiWord writes whole items of some lists, with their paragraph ends, into the group of a label.
    void leaveLabel()
    {
        const auto outside = std::find_if(m_groups.rbegin(), m_groups.rend(),
            [](const Group &open) { return open.destination != Destination::Label; });
        const Destination around = outside == m_groups.rend() ? Destination::Text : outside->destination;
        std::for_each(m_groups.rbegin(), outside, [&](Group &open) { open.destination = around; });
        if (around != Destination::Text)
            return;
        m_texts.back().clear();
        for (const RtfRun &run : std::exchange(m_labelRuns.runs, {}))
            m_paragraph.append(run.text, run.look);
    }

    // Some writers end the last paragraph before a section's end, others leave that to it.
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
        if (destination() == Destination::Label)
            leaveLabel();
        if (destination() == Destination::Text)
            endParagraph(end, format());
        else
            add(end == RtfParagraph::Cell ? "\t" : "\n");
    }

    void endParagraph(RtfParagraph::End end, const RtfFormat &format)
    {
        m_paragraph.end = end;
        m_paragraph.heading = m_tables.heading(format.paragraph);
        m_paragraph.layout = format.paragraph.layout;
        m_paragraph.mark = m_tables.look(format.characters);
        const QString counted = end == RtfParagraph::Row ? QString() : m_lists.nextLabel(format.paragraph);
        if (m_paragraph.label.isEmpty())
            m_paragraph.label = counted;
        m_receiver.paragraph(m_paragraph);
        m_paragraph.runs.clear();
        m_paragraph.label.clear();
        m_closedFormat.reset();
    }

    RtfTokens m_tokens;
    RtfReceiver &m_receiver;
    const bool m_isRtf;
    bool m_finished = false;
    RtfTables m_tables;
    RtfLists m_lists;

    std::vector<Group> m_groups;
    std::vector<QString> m_texts; // one for each open destination
    std::vector<Field> m_fields;
    bool m_isGroupStart = false; // nothing but \* has come in this group
    bool m_isStarred = false; // the next word opens a destination that may be skipped
    int m_substitutes = 0; // characters still to be passed over

    QByteArray m_bytes; // not decoded yet
    QByteArray m_informationField;
    RtfPicture m_picture;
    Group::ObjectPart m_drawnPart = Group::NoObject; // which gave the last object its pictures
    Shape m_shape;
    RtfParagraph m_labelRuns; // what stands in a label, without its first tab
    RtfParagraph m_paragraph;
    std::optional<RtfFormat> m_closedFormat; // of the paragraph's last text, whose group has closed since
};

} // namespace

RtfReport readRtf(const QByteArray &rtf, RtfReceiver &receiver)
{
    return Reader(rtf, receiver).read();
}
