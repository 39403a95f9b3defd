#pragma once

#include "common/core/markup/codepages.h"
#include "common/core/markup/reader/rtfformat.h"

#include <QHash>

// What the header of a file says about its encoding, fonts, colours and styles.
class RtfTables
{
public:
    // False for a word that is none of theirs.
    bool apply(const RtfWord &word);

    // Each ends an entry, whose words have come before.
    void addFont(int number, const QString &name);
    void addColor();
    void addStyle(const RtfFormat::Paragraph &format, const QString &name);

    bool hasFont(int number) const { return m_fonts.contains(number); }
    bool isFontOfSigns(int number) const { return font(number).page == symbolPage; }
    // Whether a font of signs shows one of them for the character.
    bool isSign(QChar character, int font) const;
    QString decode(const QByteArray &bytes) const { return decodePage(bytes, m_page); }
    QString decode(const QByteArray &bytes, int font) const;
    QString decodeFontName(const QByteArray &bytes) const;
    // Fonts of signs also give their bytes as private characters; any other character stays as it is.
    QChar sign(QChar character, int font) const;
    RtfLook look(const RtfFormat::Characters &format) const;
    // The same in a font of letters: that before a font of signs, else the document's.
    RtfLook lookOfLetters(const RtfFormat::Characters &format) const;
    // 1 to 9, 0 for body text.
    int heading(const RtfFormat::Paragraph &format) const;
    bool isMacintosh() const { return m_isMacintosh; }

private:
    struct Font {
        QString name;
        int page = 0; // the document's
    };
    struct Style {
        std::optional<int> heading; // none when the style that it is based on decides
        int basedOn = -1;
    };

    const Font &font(int number) const;
    Style style(int number) const;
    void setColorPart(int shift, int value);

    int m_page = westernPage;
    bool m_isMacintosh = false;
    int m_defaultFont = 0;
    QHash<int, Font> m_fonts;
    std::vector<std::optional<QRgb>> m_colors;
    QHash<int, Style> m_styles;

    // Of the entry being read.
    int m_fontPage = 0;
    std::optional<QRgb> m_color;
};
