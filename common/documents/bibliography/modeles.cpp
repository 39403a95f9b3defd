#include "common/documents/bibliography/modeles.h"

#include "common/core/settings.h"
#include "common/core/text.h"

#include <algorithm>

namespace
{

const QString section = "ModeleBiblio";
constexpr int maxModeles = 10000; // what a damaged settings file may ask for

QString keyOf(int number)
{
    return "DefModele" + QString::number(number);
}

} // namespace

const std::vector<NamedModele> &defaultModeles()
{
    static const std::vector<NamedModele> modeles = [] {
        const QString publication = "<REVUE><VIRG><COLL./EDIT.><VIRG><PAYS/VILLE><VIRG><VOLUME><VIRG>"
                                    "<MOIS/JOUR><VIRG><PAGES>";
        const QString standard = "<GRAS><REF><!GRAS><CR><TAB><AUTEURS><VIRG><CR><TAB><ITAL><TITRE><!ITAL>"
                                 "<VIRG><CR><TAB>"
            + publication + "<VIRG><ANNEE>.<CR>";
        const QString singleLine
            = "<GRAS><REF3><!GRAS><VIRG>(<ANNEE>)<VIRG><AUTEURS><VIRG><ITAL><TITRE><!ITAL><VIRG>"
            + publication + ".<CR>";
        return std::vector<NamedModele>{
            { "Modèle par défaut", standard },
            { "Référence sur 3 caractères", QString(standard).replace("<REF>", "<REF3>") },
            { "Référence sur une ligne", singleLine },
        };
    }();
    return modeles;
}

int ModeleSettings::count(const IniFile &settings)
{
    return std::min(settings.iGetIniInt(section, "NbModele", 0), maxModeles);
}

void ModeleSettings::setCount(IniFile &settings, int count)
{
    settings.PutIniInt(section, "NbModele", count);
}

std::optional<NamedModele> ModeleSettings::read(const IniFile &settings, int number)
{
    const QString value = settings.sGetIniString(section, keyOf(number));
    const qsizetype bar = value.indexOf('|');
    if (bar < 0)
        return {};
    return NamedModele{ trimBlanks(value.left(bar)), sBalisesCourtes(value.mid(bar + 1)) };
}

void ModeleSettings::write(IniFile &settings, int number, const std::optional<NamedModele> &modele)
{
    settings.PutIniString(section, keyOf(number),
        modele ? modele->name + '|' + QString(modele->text).replace("\n", "<CR>") : QString());
}

ModelesReference::ModelesReference()
{
    addDefaultsIfEmpty();
}

ModelesReference::ModelesReference(const std::vector<NamedModele> &modeles)
{
    for (const auto &[name, text] : modeles)
        m_modeles.emplace(trimBlanks(name), Modele{ text, ParsedModele(text) });
}

void ModelesReference::load(const IniFile &settings)
{
    m_modeles.clear();
    m_firstStored = defaultModeles().back().name;
    for (int number = 1, count = ModeleSettings::count(settings); number <= count; ++number) {
        auto modele = ModeleSettings::read(settings, number);
        if (!modele)
            continue;
        while (!isNewNameAllowed(modele->name)) // kept, like every text of the user
            modele->name += '_';
        if (m_modeles.empty())
            m_firstStored = modele->name;
        set(modele->name, modele->text);
    }
    addDefaultsIfEmpty();
}

void ModelesReference::store(IniFile &settings) const
{
    int number = 0;
    for (const QString &name : names())
        ModeleSettings::write(settings, ++number, NamedModele{ name, m_modeles.at(name).text });
    ModeleSettings::setCount(settings, number);
}

QString ModelesReference::firstStored() const
{
    return contains(m_firstStored) ? m_firstStored : names().value(0);
}

QStringList ModelesReference::names() const
{
    QStringList all;
    for (const auto &[name, modele] : m_modeles)
        all += name;
    std::stable_sort(all.begin(), all.end(), frenchLess);
    return all;
}

std::optional<QString> ModelesReference::text(const QString &name) const
{
    const auto found = m_modeles.find(trimBlanks(name));
    return found == m_modeles.end() ? std::nullopt : std::optional(found->second.text);
}

const ParsedModele *ModelesReference::modele(const QString &name) const
{
    const auto found = m_modeles.find(trimBlanks(name));
    return found == m_modeles.end() ? nullptr : &found->second.parsed;
}

bool ModelesReference::isNameAllowed(const QString &name)
{
    const QString trimmed = trimBlanks(name);
    return !trimmed.isEmpty() && trimmed != modeleNonDefini && !trimmed.contains('|')
        && !trimmed.contains('\n');
}

bool ModelesReference::isNewNameAllowed(const QString &name) const
{
    return isNameAllowed(name) && !contains(name);
}

void ModelesReference::set(const QString &name, const QString &text)
{
    if (isNameAllowed(name))
        m_modeles[trimBlanks(name)] = { trimBlanks(text), ParsedModele(trimBlanks(text)) };
}

bool ModelesReference::rename(const QString &from, const QString &to)
{
    if (!contains(from) || !isNewNameAllowed(to))
        return false;
    auto modele = m_modeles.extract(trimBlanks(from));
    modele.key() = trimBlanks(to);
    m_modeles.insert(std::move(modele));
    return true;
}

void ModelesReference::remove(const QString &name)
{
    m_modeles.erase(trimBlanks(name));
    addDefaultsIfEmpty();
}

void ModelesReference::addDefaultsIfEmpty()
{
    if (m_modeles.empty())
        for (const NamedModele &modele : defaultModeles())
            set(modele.name, modele.text);
}
