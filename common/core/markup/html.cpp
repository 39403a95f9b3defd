#include "common/core/markup/html.h"

#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/core/text.h"

#include <QUrl>
#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace
{

const QString section = "html";

// The letters from À (192) to ÿ (255); × and ÷, which stand among them, are none.
const char *const letterEntities[] = { "Agrave", "Aacute", "Acirc", "Atilde", "Auml", "Aring", "AElig",
    "Ccedil", "Egrave", "Eacute", "Ecirc", "Euml", "Igrave", "Iacute", "Icirc", "Iuml", "ETH", "Ntilde",
    "Ograve", "Oacute", "Ocirc", "Otilde", "Ouml", nullptr, "Oslash", "Ugrave", "Uacute", "Ucirc", "Uuml",
    "Yacute", "THORN", "szlig", "agrave", "aacute", "acirc", "atilde", "auml", "aring", "aelig", "ccedil",
    "egrave", "eacute", "ecirc", "euml", "igrave", "iacute", "icirc", "iuml", "eth", "ntilde", "ograve",
    "oacute", "ocirc", "otilde", "ouml", nullptr, "oslash", "ugrave", "uacute", "ucirc", "uuml", "yacute",
    "thorn", "yuml" };
static_assert(std::size(letterEntities) == 64);

void appendEntities(QString &html, QStringView text)
{
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t c = text[i].unicode();
        if (c == '&') {
            html += "&amp;";
        } else if (c == '<') {
            html += "&lt;";
        } else if (c == '>') {
            html += "&gt;";
        } else if (c == '"') {
            html += "&quot;";
        } else if (c < 128) {
            html += QChar(c);
        } else if (c >= 192 && c <= 255 && letterEntities[c - 192]) {
            html += '&' + QLatin1String(letterEntities[c - 192]) + ';';
        } else {
            char32_t codePoint = c;
            if (QChar::isHighSurrogate(c) && i + 1 < text.size() && text[i + 1].isLowSurrogate())
                codePoint = QChar::surrogateToUcs4(c, text[++i].unicode());
            else if (QChar::isSurrogate(c))
                codePoint = QChar::ReplacementCharacter;
            html += "&#" + QString::number(codePoint) + ';';
        }
    }
}

// A word, as far as addresses go.
bool endsWord(QChar c)
{
    return c.isSpace() || c == '<' || c == '>' || c == '"';
}

// Only the first address of each kind in a text becomes a link.
class AddressFinder
{
public:
    // Where in a word an address begins, -1 when it holds none that becomes a link.
    qsizetype find(QStringView word, bool startsText)
    {
        if (const qsizetype at = word.indexOf(u"http://"); at >= 0 && !std::exchange(m_web, true))
            return at;
        if (const qsizetype at = word.indexOf(u"ftp://"); at >= 0 && !std::exchange(m_ftp, true))
            return at;
        const qsizetype at = word.indexOf('@');
        if (at < 1 || at == word.size() - 1 || word.contains(u"://") || std::exchange(m_mail, true))
            return -1;
        return startsText ? -1 : 0; // an e-mail address that starts the text stays plain
    }

private:
    bool m_web = false;
    bool m_ftp = false;
    bool m_mail = false;
};

struct Link {
    qsizetype from;
    qsizetype to;
    QString target;
    bool isReference;
};

Link addressLink(const QString &text, qsizetype from, qsizetype to)
{
    const QString address = text.mid(from, to - from);
    return { from, to, (address.contains("://") ? "" : "mailto:") + htmlEntities(address), false };
}

QString anchorTarget(const QString &name)
{
    return '#' + QString::fromLatin1(QUrl::toPercentEncoding(htmlAnchorName(name)));
}

// The links of a text as typed; of two that overlap, the one that begins first. References are looked for
// when there is a page to link them to.
std::vector<Link> findLinks(const QString &text, const QString *referencePage)
{
    std::vector<Link> links;
    AddressFinder addresses;
    const qsizetype lastClosing = referencePage ? text.lastIndexOf(']') : -1;
    qsizetype wordEnd = 0;
    for (qsizetype at = 0; at < text.size();) {
        if (endsWord(text[at])) {
            ++at;
            continue;
        }
        if (wordEnd <= at)
            wordEnd = std::find_if(text.begin() + at, text.end(), endsWord) - text.begin();

        const QStringView word = QStringView(text).mid(at, wordEnd - at);
        const qsizetype bracket = lastClosing < at ? -1 : word.indexOf('[');
        const bool hasReference = bracket >= 0 && at + bracket < lastClosing;
        const qsizetype address = addresses.find(hasReference ? word.left(bracket) : word, at == 0);
        if (address >= 0)
            links.push_back(addressLink(text, at + address, wordEnd));
        if (address >= 0 || !hasReference) {
            at = wordEnd;
            continue;
        }
        const qsizetype opening = at + bracket;
        at = text.indexOf(']', opening) + 1;
        const QString key = text.mid(opening, at - opening);
        links.push_back({ opening, at, htmlFileReference(*referencePage) + anchorTarget(key), true });
    }
    return links;
}

QString linkedText(const QString &text, const QString *referencePage)
{
    QString html;
    html.reserve(text.size() + text.size() / 8);
    qsizetype done = 0;
    for (const Link &link : findLinks(text, referencePage)) {
        appendEntities(html, QStringView(text).mid(done, link.from - done));
        // A web address stands off by one more blank, where that does not show.
        if (!link.isReference && !link.target.startsWith("mailto:") && html.endsWith(' '))
            html += ' ';
        html += "<A HREF=\"" + link.target + "\">";
        appendEntities(html, QStringView(text).mid(link.from, link.to - link.from));
        html += "</A>";
        done = link.to;
    }
    appendEntities(html, QStringView(text).mid(done));
    return html;
}

QString inBold(const QString &markup, bool bold)
{
    return bold ? "<B>" + markup + "</B>" : markup;
}

QString anchorTag(const QString &name)
{
    return "<A NAME=\"" + htmlEntities(htmlAnchorName(name)) + "\">";
}

QString programComment()
{
    return "<!-- DOCUMENT HTML GENERE PAR L'APPLICATION " + Host::current().programTitle() + ' '
        + Host::current().programVersion() + " 2000 -->\n";
}

HtmlOptions::Choice readChoice(const IniFile &settings, const QString &key, const QString &whenEmpty = {})
{
    const QString text = settings.sGetIniString(section, key);
    return { !text.isEmpty(), text.isEmpty() ? whenEmpty : text };
}

} // namespace

HtmlOptions HtmlOptions::load(const IniFile &settings)
{
    HtmlOptions options;
    if (!settings.exists())
        return options;
    options.entete = settings.bGetIniBoolean(section, "html_entete", false);
    options.fin = settings.bGetIniBoolean(section, "html_fin", false);
    options.frame = settings.bGetIniBoolean(section, "html_frame", false);
    options.cr = settings.bGetIniBoolean(section, "html_cr", false);
    options.car = settings.iGetIniInt(section, "html_car", 1) == 0 ? 0 : 1;
    options.titre = readChoice(settings, "html_titre");
    options.couleur = readChoice(settings, "html_couleur");
    options.back = readChoice(settings, "html_back");
    options.image = readChoice(settings, "html_image");
    options.prefixe = readChoice(settings, "html_prefixe", options.prefixe.text);
    options.ref = readChoice(settings, "html_ref");
    return options;
}

void HtmlOptions::store(IniFile &settings) const
{
    settings.PutIniBoolean(section, "html_entete", entete);
    settings.PutIniBoolean(section, "html_fin", fin);
    settings.PutIniBoolean(section, "html_frame", frame);
    settings.PutIniBoolean(section, "html_cr", cr);
    settings.PutIniInt(section, "html_car", car);
    settings.PutIniString(section, "html_titre", titre.value());
    settings.PutIniString(section, "html_couleur", couleur.value());
    settings.PutIniString(section, "html_back", back.value());
    settings.PutIniString(section, "html_image", image.value());
    settings.PutIniString(section, "html_prefixe", prefixe.value());
    settings.PutIniString(section, "html_ref", ref.value());
}

QString htmlEntities(const QString &text)
{
    QString html;
    appendEntities(html, text);
    return html;
}

QString sHtmlEncode(const QString &text)
{
    return linkedText(text, nullptr);
}

QString sLinkReferencesHTML(const QString &text, const QString &file)
{
    return linkedText(text, &file);
}

QString htmlRunningText(const QString &text, const HtmlOptions &options)
{
    const QString page = trimBlanks(options.ref.value());
    QString html = options.ref.checked ? sLinkReferencesHTML(text, page) : sHtmlEncode(text);
    return options.cr ? html.replace('\n', options.lineBreakTag() + '\n') : html;
}

QString htmlAnchorName(const QString &text)
{
    return sToSafeName(QString(text).replace('\n', ' ')).toUpper();
}

QString htmlFileReference(const QString &file)
{
    if (file.contains("://"))
        return htmlEntities(QString::fromLatin1(QUrl(file).toEncoded()));
    return QString::fromLatin1(QUrl::toPercentEncoding(file, "/"));
}

QString sHtmlPageStart(const HtmlOptions &options, const QString &title)
{
    QString shown;
    if (options.titre.checked)
        shown = trimBlanks(options.titre.text).isEmpty() ? title : trimBlanks(options.titre.text);
    const QString image = options.image.value();
    return programComment() + "<!-- DOCTYPE HTML SYSTEM \"html.dtd\" -->\n" + "<HTML><HEAD><TITLE>"
        + htmlEntities(shown) + "</TITLE></HEAD>\n" + sHtmlBody(options) + sHtmlImage(image, image.isEmpty())
        + '\n';
}

QString sHtmlPageStartNoDoctype(const HtmlOptions &options, const QString &title, bool closeHead)
{
    return programComment() + "<!--DOCTYPE HTML SYSTEM \"html.dtd\"-->\n" + "<HTML><HEAD><TITLE>"
        + htmlEntities(title.isEmpty() ? options.titre.value() : title) + "</TITLE>"
        + (closeHead ? "</HEAD>\n" : "\n");
}

QString sHtmlPageEnd()
{
    return "</BODY>\n</HTML>";
}

QString sHtmlBody(const HtmlOptions &options)
{
    // LibreOffice takes an empty colour for black.
    const QString colour = htmlEntities(options.couleur.value());
    return "<BODY BACKGROUND=\"" + htmlFileReference(options.back.value()) + '"'
        + (colour.isEmpty() ? QString() : " BGCOLOR=\"" + colour + '"') + '>';
}

QString sHtmlBodyColor(const QString &color)
{
    return color.isEmpty() ? "<!--BODY BGCOLOR=\"\"-->" : "<BODY BGCOLOR=\"" + htmlEntities(color) + "\">";
}

QString sHtmlBodyBackground(const QString &image)
{
    return image.isEmpty() ? "<!--BODY BACKGROUND=\"\"!-->"
                           : "<BODY BACKGROUND=\"" + htmlFileReference(image) + "\">";
}

QString sHtmlImage(const QString &source, bool asComment)
{
    const QString tag = "IMG SRC=\"" + htmlFileReference(source) + "\" ALIGN=\"MIDDLE\"";
    return asComment ? "<!--" + tag + "-->" : '<' + tag + '>';
}

QString sHtmlHeading(const QString &text, int level)
{
    return htmlHeadingAround(htmlEntities(text), level);
}

QString htmlHeadingAround(const QString &markup, int level)
{
    const QString n = QString::number(std::clamp(level, 1, 6));
    return "<H" + n + '>' + markup + "</H" + n + '>';
}

QString sHtmlListLevel(int newLevel, int oldLevel)
{
    return newLevel > oldLevel ? "<UL>" : sHtmlCloseLists(oldLevel - newLevel);
}

QString sHtmlCloseLists(int count)
{
    return QString("</UL>").repeated(std::max(count, 0));
}

QString sHtmlAnchor(const QString &text, bool bold, bool withText, const QString &name)
{
    if (text.isEmpty())
        return {};
    return anchorTag(name.isEmpty() ? text : name)
        + (withText ? inBold(htmlEntities(text), bold) : QString());
}

QString sHtmlAnchorHeading(const QString &text, int level, const QString &name)
{
    return anchorTag(name.isEmpty() ? text : name) + "<BR>" + sHtmlHeading(text, level) + '\n';
}

QString sHtmlLinkToAnchor(const QString &text, bool bold, const QString &name)
{
    if (text.isEmpty())
        return {};
    return "<A HREF=\"" + anchorTarget(name.isEmpty() ? text : name) + "\">"
        + inBold(htmlEntities(text), bold) + "</A>";
}

QString sHtmlLinkToFile(
    const QString &text, const QString &file, const QString &attributes, const QString &name)
{
    if (text.isEmpty())
        return {};
    return "<A HREF=\"" + htmlFileReference(file) + anchorTarget(name.isEmpty() ? text : name) + "\" "
        + attributes + '>' + htmlEntities(text) + "</A>";
}
