#include "common/documents/biblio/modeles.h"

#include "common/core/settings.h"
#include "common/core/text.h"

#include <algorithm>

namespace
{

const QString section = "ModeleBiblio";
constexpr int maxModeles = 10000; // what a damaged settings file may ask for

const std::vector<NamedModele> &defaultModeles()
{
    static const std::vector<NamedModele> modeles = [] {
        const QString publication = "<REVUE><VIRG><COLL./EDIT.><VIRG><PAYS/VILLE><VIRG><VOLUME><VIRG>"
                                    "<MOIS/JOUR><VIRG><PAGES>";
        const QString standard = "<GRAS><REF><!GRAS><CR><TAB><AUTEURS><VIRG><CR><TAB><ITAL><TITRE><!ITAL>"
                                 "<VIRG><CR><TAB>"
            + publication + "<VIRG><ANNEE>.<CR>";
        const QString singleLine
            = "<GRAS><REF3><!GRAS><VIRG>(<ANNEE>)<VIRG><AUTEURS><VIRG><ITAL><TITRE><!ITAL>"
              "<VIRG>"
            + publication + ".<CR>";
        return std::vector<NamedModele>{
            { "Modèle par défaut", standard },
            { "Référence sur 3 caractères", QString(standard).replace("<REF>", "<REF3>") },
            { "Référence sur une ligne", singleLine },
        };
    }();
    return modeles;
}

} // namespace

ModelesReference::ModelesReference()
{
    remove({});
}

void ModelesReference::load(const IniFile &settings)
{
    m_modeles.clear();
    const int count = std::min(settings.iGetIniInt(section, "NbModele", 0), maxModeles);
    for (int i = 1; i <= count; ++i) {
        const QString value = settings.sGetIniString(section, "DefModele" + QString::number(i));
        const qsizetype bar = value.indexOf('|');
        if (bar < 0)
            continue;
        QString name = trimBlanks(value.left(bar));
        while (!isNewNameAllowed(name)) // kept, like every text of the user
            name += '_';
        set(name, sBalisesCourtes(value.mid(bar + 1)));
    }
    remove({});
}

void ModelesReference::store(IniFile &settings) const
{
    const QStringList all = names();
    for (int i = 0; i < all.size(); ++i) {
        const QString text = m_modeles.at(all[i]).text;
        settings.PutIniString(section, "DefModele" + QString::number(i + 1),
            all[i] + "|" + QString(text).replace("\n", "<CR>"));
    }
    settings.PutIniInt(section, "NbModele", int(all.size()));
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
    if (m_modeles.empty())
        for (const NamedModele &modele : defaultModeles())
            set(modele.name, modele.text);
}
