#pragma once

#include <QString>

class IniFile;

// The user's choices for HTML pages, kept in section `html` of the settings. The options window edits
// them, the exporters read them.
struct HtmlOptions {
    // A text that counts while its box is checked. Only the text is stored: an empty one is "not checked".
    struct Choice {
        bool checked = false;
        QString text;

        QString value() const { return checked ? text : QString(); }
    };

    bool entete = false; // write the page start
    bool fin = false; // write the page end
    bool frame = false; // frames allowed
    bool cr = false; // replace the line breaks of texts…
    int car = 1; // …by <BR> (0) or <P> (1)
    Choice titre;
    Choice couleur{ false, "#FFFFFF" };
    Choice back; // background image
    Choice image; // image at the start of the page
    Choice prefixe{ false, "figure" };
    Choice ref; // the bibliography page that references in texts link to

    QString lineBreakTag() const { return car == 0 ? "<BR>" : "<P>"; }

    // Without a settings file, the values above.
    static HtmlOptions load(const IniFile &settings);
    // Puts the values; saving is the caller's.
    void store(IniFile &settings) const;
};

// Pieces of a page. Texts are given as typed and escaped here, once. Lines end with LF.

// Entities alone: for titles, headings and the texts of links. The result is ASCII.
QString htmlEntities(const QString &text);

// Running text: entities, and links on the first web, file-transfer and e-mail address.
QString sHtmlEncode(const QString &text);

// Running text in which, besides, every [reference] links to its anchor in the page `file`.
QString sLinkReferencesHTML(const QString &text, const QString &file);

// Running text as the user's options want it: references linked, line breaks replaced.
QString htmlRunningText(const QString &text, const HtmlOptions &options);

// The name under which the anchor of a text is found. For several anchors of one text in a page, pass
// UniqueNames::unique(htmlAnchorName(text)) as the `name` of the anchor and of the links to it.
QString htmlAnchorName(const QString &text);

// A file's name or path, or a web address, as the target of a link or the source of an image.
QString htmlFileReference(const QString &file);

QString sHtmlPageStart(const HtmlOptions &options, const QString &title = {});
// For a page of frames: the caller writes the body, and the end of the head unless `closeHead`.
QString sHtmlPageStartNoDoctype(
    const HtmlOptions &options, const QString &title = {}, bool closeHead = false);
QString sHtmlPageEnd();

QString sHtmlBody(const HtmlOptions &options);
// An empty colour or image gives the tag as a comment.
QString sHtmlBodyColor(const QString &color);
QString sHtmlBodyBackground(const QString &image);
QString sHtmlImage(const QString &source, bool asComment);

QString sHtmlHeading(const QString &text, int level);
// The same around a piece that is markup already, such as an anchor with its text.
QString htmlHeadingAround(const QString &markup, int level);

QString sHtmlListLevel(int newLevel, int oldLevel);
QString sHtmlCloseLists(int count);

// Anchors stay open. An empty text gives an empty piece.
QString sHtmlAnchor(const QString &text, bool bold, bool withText, const QString &name = {});
QString sHtmlAnchorHeading(const QString &text, int level, const QString &name = {});
QString sHtmlLinkToAnchor(const QString &text, bool bold, const QString &name = {});
// `attributes` come complete: TARGET="display".
QString sHtmlLinkToFile(
    const QString &text, const QString &file, const QString &attributes, const QString &name = {});
