#pragma once

#include "common/documents/bibliography/modeletags.h"

#include <map>
#include <optional>

class IniFile;

// The reference models: short texts with tags ("<GRAS><REF><!GRAS><CR>…") that lay a reference out.

struct NamedModele {
    QString name;
    QString text;
};

// The three models that a user starts with.
const std::vector<NamedModele> &defaultModeles();

// The models of the settings file, under the keys DefModele1, DefModele2…
namespace ModeleSettings
{
int count(const IniFile &settings);
void setCount(IniFile &settings, int count);
// With its tags in their short form; nothing for a value that is no model.
std::optional<NamedModele> read(const IniFile &settings, int number);
void write(IniFile &settings, int number, const std::optional<NamedModele> &modele);
} // namespace ModeleSettings

// The user's models, by name. No two share a name; there is always at least one.
class ModelesReference
{
public:
    ModelesReference(); // the three default models
    // Models that are kept elsewhere than in the settings file, whose rules do not hold for them.
    explicit ModelesReference(const std::vector<NamedModele> &modeles);

    // Replaces all by the stored ones, or by the default models when there are none.
    void load(const IniFile &settings);
    void store(IniFile &settings) const;

    QStringList names() const; // in French order
    // The one that the settings file named first, else the last default model, for as long as it is there.
    QString firstStored() const;
    bool contains(const QString &name) const { return modele(name) != nullptr; }
    std::optional<QString> text(const QString &name) const;
    const ParsedModele *modele(const QString &name) const;

    // Neither blank nor "Non défini", and without the "|" that ends a name in the settings file.
    static bool isNameAllowed(const QString &name);
    bool isNewNameAllowed(const QString &name) const;

    // Names and texts are kept without blanks around them. A name that is not allowed changes nothing.
    void set(const QString &name, const QString &text);
    bool rename(const QString &from, const QString &to);
    void remove(const QString &name); // the default models come back when none is left

private:
    struct Modele {
        QString text;
        ParsedModele parsed;
    };
    void addDefaultsIfEmpty();

    std::map<QString, Modele> m_modeles;
    QString m_firstStored;
};
