#include "velmo/core/options.h"

#include "common/core/settings.h"

#include <QStringList>
#include <QVariant>

namespace velmo
{

namespace
{

// Every key once, for reading and for writing.
template <class Self, class Visit> void eachOption(Self &o, Visit visit)
{
    visit("Options", "save", o.autosave);
    visit("Options", "sauve_auto", o.minutes);
    visit("Options", "position", o.keepMainWindowPlace);
    visit("Options", "position6", o.keepDocumentPlaces);
    visit("Options", "affiche_aide", o.helpLines);
    visit("Options", "base_ouverte", o.reopenLastFiles);
    visit("Options", "ram_textes", o.textsInMemory);
    visit("Options", "player_clip", o.videoPlayer);
    visit("Options", "player_sound", o.soundPlayer);
    visit("Options", "view_img", o.imageViewer);
    visit("MemoOption", "maj_min_memo", o.ignoreCase);
    visit("MemoOption", "display_arb", o.showMemoCount);
    visit("MemoOption", "fermer", o.confirmClosing);
    visit("BiblioOption", "display_ref", o.showReferenceCount);
    visit("BiblioOption", "init_liste", o.fillChoiceLists);
    visit("GlossOption", "display_mot", o.showTermCount);
    visit("GlossOption", "majuscule", o.termsInCapitals);
    visit("export", "format", o.formatExport);
    visit("export", "type_rtf", o.typeRtf);
    visit("export", "index", o.indexExport);
}

struct Reader {
    const IniFile &settings;
    void operator()(const char *section, const char *key, bool &value) const
    {
        value = settings.bGetIniBoolean(section, key, value);
    }
    void operator()(const char *section, const char *key, int &value) const
    {
        value = settings.iGetIniInt(section, key, value);
    }
    void operator()(const char *section, const char *key, QString &value) const
    {
        value = settings.sGetIniString(section, key, value);
    }
};

struct Writer {
    IniFile &settings;
    void operator()(const char *section, const char *key, bool value) const
    {
        settings.PutIniBoolean(section, key, value);
    }
    void operator()(const char *section, const char *key, int value) const
    {
        settings.PutIniInt(section, key, value);
    }
    void operator()(const char *section, const char *key, const QString &value) const
    {
        settings.PutIniString(section, key, value);
    }
};

} // namespace

void Options::load(const IniFile &settings)
{
    eachOption(*this, Reader{ settings });
    if (minutes < 1 || minutes > 99)
        minutes = 15;
    const QStringList choices = settings.sGetIniString("BiblioOption", "recherche").split('|');
    if (choices.size() > 1)
        for (size_t i = 0; i < biblioSearchFields.size(); ++i)
            biblioSearchFields[i] = choices.value(qsizetype(i)).toInt() != 0;
}

void Options::store(IniFile &settings, const Options &before) const
{
    QVariantList oldValues;
    eachOption(before, [&](const char *, const char *, const QVariant &value) { oldValues << value; });
    eachOption(*this, [&](const char *section, const char *key, const auto &value) {
        if (oldValues.takeFirst() != QVariant(value) || !settings.contains(section, key))
            Writer{ settings }(section, key, value);
    });
    if (biblioSearchFields == before.biblioSearchFields && settings.contains("BiblioOption", "recherche"))
        return;
    QStringList choices;
    for (const bool chosen : biblioSearchFields)
        choices << (chosen ? "-1" : "0");
    settings.PutIniString("BiblioOption", "recherche", choices.join('|'));
}

} // namespace velmo
