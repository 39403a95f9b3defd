#pragma once

#include "common/documents/biblio/bibliographie.h"
#include "common/documents/exchange/impression.h"

#include <map>
#include <memory>

class IniFile;
class UniqueNames;

// The reference models: short texts with tags ("<GRAS><REF><!GRAS><CR>…") that lay a reference out.

// What the editor lets a model text grow to.
inline constexpr int longueurMaxModele = 256;

struct ModeleReference {
    QString nom;
    QString texte;
};

// The tags that the editor offers, in their short form: those that print a field, and those for layout.
QStringList balisesItems();
QStringList balisesStyles();

// Long tag forms are accepted everywhere and kept in their short form.
QString sBalisesCourtes(const QString &texte);

// A model text taken apart once, so that thousands of references can go through it.
class ModeleLu
{
public:
    explicit ModeleLu(const QString &texte = {});

    struct Element;
    const std::vector<Element> &elements() const { return *m_elements; }

private:
    std::shared_ptr<const std::vector<Element>> m_elements;
};

// The user's models, by name. No two share a name; there is always at least one.
class ModelesReference
{
public:
    ModelesReference(); // the three default models

    // Replaces all by the stored ones, or by the default models when there are none.
    void load(const IniFile &settings);
    void store(IniFile &settings) const;

    QStringList noms() const; // in French order
    bool contains(const QString &nom) const { return modele(nom) != nullptr; }
    std::optional<QString> texte(const QString &nom) const;
    const ModeleLu *modele(const QString &nom) const;

    // Neither blank nor "Non défini", and without the "|" that ends a name in the settings file.
    static bool isNameAllowed(const QString &nom);
    bool isNewNameAllowed(const QString &nom) const;

    // Names and texts are kept without blanks around them. A name that is not allowed changes nothing.
    void set(const QString &nom, const QString &texte);
    bool rename(const QString &from, const QString &to);
    void remove(const QString &nom); // the default models come back when none is left

private:
    struct Modele {
        QString texte;
        ModeleLu lu;
    };
    std::map<QString, Modele> m_modeles;
};

// --- Rendering: one reference becomes a text for one target. Lines end with LF.

enum class Cible { Texte, Imprimante, Html, Rtf };

struct ReglesRendu {
    bool description = false; // with the description
    // The anchors of the page that the references go to. Without it each keeps its plain name.
    UniqueNames *ancres = nullptr;
    // The composer's references are a little different.
    QString separateur = ","; // what a comma of the model becomes
    bool balisesComposeur = false; // its own field tags are known
};

// Through a model.
QString renderReference(
    const ReferenceBiblio &reference, const ModeleLu &modele, Cible cible, const ReglesRendu &regles);
// In the fixed layout, without a model.
QString renderReferenceDefaut(const ReferenceBiblio &reference, Cible cible, const ReglesRendu &regles);
// As its own model says, or the one named; in the fixed layout when there is none of that name.
QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
    const QString &nomModele, Cible cible, const ReglesRendu &regles);

// The same for paper, where the fixed layout has a bold heading over a description in italics. Without
// `modeles` every reference takes the fixed layout.
Impression imprimeReference(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const ReglesRendu &regles);
