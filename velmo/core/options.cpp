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
    visit("Options", "save", o.sauvegardeAutomatique);
    visit("Options", "sauve_auto", o.minutes);
    visit("Options", "position", o.garderPlaceFenetre);
    visit("Options", "position6", o.garderPlacesDocuments);
    visit("Options", "affiche_aide", o.afficherAide);
    visit("Options", "base_ouverte", o.rouvrirDernieresBases);
    visit("Options", "ram_textes", o.textesEnMemoire);
    visit("Options", "player_clip", o.lecteurVideo);
    visit("Options", "player_sound", o.lecteurSon);
    visit("Options", "view_img", o.visualiseur);
    visit("MemoOption", "maj_min_memo", o.sansDifferenceMajMin);
    visit("MemoOption", "display_arb", o.afficherNombreMemo);
    visit("MemoOption", "fermer", o.confirmerFermeture);
    visit("BiblioOption", "display_ref", o.afficherNombreReferences);
    visit("BiblioOption", "init_liste", o.initialiserListes);
    visit("GlossOption", "display_mot", o.afficherNombreMots);
    visit("GlossOption", "majuscule", o.majuscules);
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
    if (formatExport < int(FormatExport::Texte) || formatExport > int(FormatExport::Html))
        formatExport = int(FormatExport::Html);
    if (typeRtf < int(TypeRtf::ForeHelp) || typeRtf > int(TypeRtf::AideEdit))
        typeRtf = int(TypeRtf::ForeHelp);
    const QStringList choices = settings.sGetIniString("BiblioOption", "recherche").split('|');
    if (choices.size() > 1)
        for (size_t i = 0; i < rechercheBiblio.size(); ++i)
            rechercheBiblio[i] = choices.value(qsizetype(i)).toInt() != 0;
}

void Options::store(IniFile &settings, const Options &before) const
{
    QVariantList oldValues;
    eachOption(before, [&](const char *, const char *, const QVariant &value) { oldValues << value; });
    eachOption(*this, [&](const char *section, const char *key, const auto &value) {
        if (oldValues.takeFirst() != QVariant(value) || !settings.contains(section, key))
            Writer{ settings }(section, key, value);
    });
    if (rechercheBiblio == before.rechercheBiblio && settings.contains("BiblioOption", "recherche"))
        return;
    QStringList choices;
    for (const bool chosen : rechercheBiblio)
        choices << (chosen ? "-1" : "0");
    settings.PutIniString("BiblioOption", "recherche", choices.join('|'));
}

} // namespace velmo
