#include "common/core/markup/reader/rtfdestinations.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace
{

using enum RtfDestination;

const std::unordered_map<std::string_view, RtfDestination> destinations = {
    { "fonttbl", Fonts }, { "colortbl", Colors }, { "stylesheet", Styles }, { "listtable", Lists },
    { "listoverridetable", Lists }, { "leveltext", LevelText }, { "pntxtb", BeforeNumber },
    { "pntxta", AfterNumber }, { "info", Information }, { "fldinst", Instruction }, { "listtext", Label },
    { "pntext", Label }, { "footnote", Aside }, { "shptxt", Aside }, { "dptxbxtext", Aside },
    { "pict", Picture }, { "shpinst", Shell }, { "sn", ShapeProperty }, { "do", Shell },
    { "upr", Shell }, // two wordings of one text; \ud begins the better one
};

// A writer ought to put \* before most of these, but not all do.
const std::unordered_set<std::string_view> skipped = {
    // What stands twice.
    "nonshppict", "shprslt", "nonesttables",
    // What stands outside the text.
    "header", "headerl", "headerr", "headerf", "footer", "footerl", "footerr", "footerf", "ftnsep", "ftnsepc",
    "ftncn", "aftnsep", "aftnsepc", "aftncn", "xe", "tc", "tcn", "rxe", "annotation", "atnid", "atnauthor",
    "bkmkstart", "bkmkend", "objdata", "objclass", "objname", "datafield", "formfield", "blipuid", "picprop",
    // The other tables of the header, and what their entries hold.
    "filetbl", "revtbl", "rsidtbl", "pgptbl", "pgdsctbl", "xmlnstbl", "protusertbl", "latentstyles",
    "themedata", "colorschememapping", "datastore", "generator", "userprops", "docvar", "template", "fchars",
    "lchars", "defchp", "defpap", "pnseclvl", "listpicture", "listname", "levelnumbers", "panose", "falt",
    "fname", "fontemb", "fontfile"
};

const std::unordered_map<std::string_view, char16_t> characters = {
    { "tab", u'\t' },
    { "\t", u'\t' },
    { "line", u'\u2028' },
    { "~", u'\u00A0' },
    { "-", u'\u00AD' },
    { "_", u'\u2011' },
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

} // namespace

std::optional<RtfDestination> destinationOf(std::string_view word)
{
    if (const auto found = destinations.find(word); found != destinations.end())
        return found->second;
    return skipped.contains(word) ? std::optional(Skip) : std::nullopt;
}

bool isInformationField(std::string_view word)
{
    return std::ranges::count(informationFields, word) > 0;
}

std::optional<char16_t> characterOf(std::string_view word)
{
    const auto found = characters.find(word);
    return found == characters.end() ? std::nullopt : std::optional(found->second);
}
