#pragma once

#include "common/documents/bibliographie.h"

#include <map>

class IniFile;

// The reference models: short texts with tags ("<GRAS><REF><!GRAS><CR>…") that lay a reference out.
struct ModeleReference {
    QString nom;
    QString texte;
};

// The user's models, by name in French order. No two share a name; there is always at least one.
class ModelesReference
{
public:
    ModelesReference(); // the three default models

    void load(const IniFile &settings);
    void store(IniFile &settings) const;

    QStringList noms() const;
    std::optional<QString> texte(const QString &nom) const;

    // A name that is free, not empty, not "Non défini" and holds no "|".
    bool isNewNameAllowed(const QString &nom) const;
    void set(const QString &nom, const QString &texte);
    bool rename(const QString &from, const QString &to);
    void remove(const QString &nom); // the default models come back when none is left

private:
    std::map<QString, QString> m_modeles;
};

// Long tag forms are accepted and kept in their short form.
QString sBalisesCourtes(const QString &texte);

// --- Rendering: one reference becomes a text for one target. Lines end with LF.

enum class Cible { Texte, Imprimante, Html, Rtf };

struct ReglesRendu {
    bool description = false;    // with the description
    bool balisesComposeur = false; // the composer's own field tags are known
};

// Through a model text.
QString renderReference(const ReferenceBiblio &reference, const QString &modele, Cible cible,
                        const ReglesRendu &regles);
// In the fixed layout, without a model.
QString renderReferenceDefaut(const ReferenceBiblio &reference, Cible cible, const ReglesRendu &regles);
// As its own model says, or the one named; in the fixed layout when there is none of that name.
QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
                        const QString &nomModele, Cible cible, const ReglesRendu &regles);
