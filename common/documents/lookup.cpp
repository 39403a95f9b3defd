#include "common/documents/lookup.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

#include <algorithm>

namespace
{

bool isMark(QChar c)
{
    return c.isPunct() || c.isSymbol() || iFindPunctuation(c) == 0;
}

QString withoutOuterMarks(QString text)
{
    while (!text.isEmpty() && (isMark(text.front()) || text.front().isSpace()))
        text.remove(0, 1);
    while (!text.isEmpty() && (isMark(text.back()) || text.back().isSpace()))
        text.chop(1);
    return text;
}

// "l'arbre", "qu'elle", "jusqu'ici", but not "aujourd'hui".
QString withoutElision(const QString &word)
{
    const QString plain = folded(word);
    const auto mark = plain.indexOf(u'\'');
    const bool isElided = mark == 1 || (mark > 1 && plain.first(mark).endsWith(u"qu"));
    return isElided ? word.mid(mark + 1) : word;
}

// What a selection may mean, the likeliest first: as it is, for terms that hold a mark themselves, then
// without the marks around it, then the part before a mark inside it.
struct Candidates {
    QStringList texts;
    QString word; // the one to name when nothing is found
};

Candidates candidates(const QString &selection)
{
    const QString bare = withoutOuterMarks(selection);
    const QString word = withoutElision(bare);
    QStringList texts{ selection.trimmed(), bare, word };
    if (const auto mark = iFindPunctuation(word); mark > 0)
        texts << word.first(mark).trimmed();
    texts.removeAll(QString());
    texts.removeDuplicates();
    return { texts, word };
}

// How well a value fits what was looked for: 0 exactly, 1 but for the letter case, 2 it contains it.
int rank(const QString &value, const QString &wanted)
{
    if (value == wanted)
        return 0;
    return folded(value) == folded(wanted) ? 1 : 2;
}

// Sorts records by rank, then as the lists show them.
template <class Document, class Record>
void sortFound(std::vector<RecordId> &ids, const Document &records, QString Record::*field,
    const QString &wanted, QString Record::*rubrique, bool (*before)(const Record &, const Record &))
{
    struct Found {
        RecordId id;
        int rank;
        const Record *record;
    };
    std::vector<Found> found;
    for (const RecordId id : ids)
        found.push_back({ id, rank(records(id).*field, wanted), &records(id) });
    std::stable_sort(found.begin(), found.end(), [&](const Found &one, const Found &other) {
        if (one.rank != other.rank)
            return one.rank < other.rank;
        if (const int order = frenchCompare(one.record->*rubrique, other.record->*rubrique))
            return order < 0;
        return before(*one.record, *other.record);
    });
    std::transform(found.begin(), found.end(), ids.begin(), [](const Found &one) { return one.id; });
}

std::vector<RecordId> findTermes(const GlossaireDocument &glossaire, const QString &wanted, bool motEntier)
{
    std::vector<RecordId> ids;
    if (motEntier) {
        ids = glossaire.findMot(wanted);
    } else {
        const QString part = folded(wanted);
        glossaire.forEach([&](RecordId id, const TermeGlossaire &terme) {
            if (folded(terme.mot).contains(part))
                ids.push_back(id);
        });
    }
    const auto record = [&](RecordId id) -> const TermeGlossaire & { return glossaire.terme(id); };
    sortFound(ids, record, &TermeGlossaire::mot, wanted, &TermeGlossaire::sujet, termeAvant);
    return ids;
}

std::vector<RecordId> findReferences(
    const BiblioDocument &bibliographie, QString ReferenceBiblio::*field, const QString &wanted, bool entier)
{
    std::vector<RecordId> ids;
    const QString part = folded(wanted);
    if (entier && field == &ReferenceBiblio::reference) {
        ids = bibliographie.findKey(wanted);
    } else {
        bibliographie.forEach([&](RecordId id, const ReferenceBiblio &reference) {
            const QString value = folded(reference.*field);
            if (entier ? value == part : value.contains(part))
                ids.push_back(id);
        });
    }
    const auto record = [&](RecordId id) -> const ReferenceBiblio & { return bibliographie.reference(id); };
    sortFound(ids, record, field, wanted, &ReferenceBiblio::theme, referenceAvant);
    return ids;
}

void showReferences(ResultatRecherche &result, const BiblioDocument &bibliographie)
{
    QStringList blocs;
    for (const RecordId id : result.references)
        blocs << AfficheReferenceDansTexte(bibliographie.reference(id));
    result.texte = blocs.join(entreBlocs);
}

ResultatRecherche sansBibliographie()
{
    ResultatRecherche result;
    result.message = "Aucune Bibliographie n'est chargée pour une recherche de référence.";
    return result;
}

ResultatRecherche rechercheTerme(const QString &selection, const GlossaireDocument *glossaire, bool motEntier)
{
    ResultatRecherche result;
    if (!glossaire) {
        result.message = "Aucun Glossaire n'est chargé pour une recherche de définition.";
        return result;
    }
    const auto [texts, word] = candidates(selection);
    if (word.isEmpty()) {
        result.message = "Recherche sur un Terme nul impossible.";
        return result;
    }
    for (const QString &text : texts) {
        result.cherche = text;
        result.termes = findTermes(*glossaire, text, motEntier);
        if (!result.termes.empty())
            break;
    }
    if (result.termes.empty()) {
        result.cherche = word;
        result.message = "Le terme <" + word + ">  est inconnu dans la base du Glossaire.";
    }
    QStringList blocs;
    for (const RecordId id : result.termes)
        blocs << AfficheTermeDansTexte(glossaire->terme(id));
    result.texte = blocs.join(entreBlocs);
    return result;
}

// The bracketed key that a selection belongs to. A double click selects only a word of it.
struct Cle {
    QString texte;
    bool certaine = false; // the selection begins with the bracket or just behind it
};

Cle cleAutour(const QString &texte, qsizetype debut, qsizetype fin)
{
    const QString selection = texte.mid(debut, fin - debut);
    const auto bracket = selection.indexOf(u'[');
    const bool holdsBracket = bracket >= 0 && isMark(selection.front());
    // Keys never go over a line's end.
    const QStringView before = QStringView(texte).first(debut);
    const auto from = holdsBracket
        ? debut + bracket
        : std::max({ before.lastIndexOf(u'['), before.lastIndexOf(u']'), before.lastIndexOf(u'\n') });
    if (from < 0 || texte[from] != u'[')
        return {};
    const auto lineEnd = texte.indexOf(u'\n', from);
    const auto to = texte.indexOf(u']', from);
    if (to < 0 || (lineEnd >= 0 && lineEnd < to))
        return holdsBracket ? Cle{ selection.mid(bracket).trimmed(), true } : Cle{};
    return { texte.mid(from, to + 1 - from), holdsBracket || from == debut - 1 };
}

} // namespace

QString AfficheTermeDansTexte(const TermeGlossaire &terme)
{
    QString texte = "\t--- Sujet : " + terme.sujet + " ---\n--> TERME : " + terme.mot;
    if (!terme.definition.isEmpty())
        texte += "\nDEFINITION : \n" + terme.definition.text();
    return texte;
}

QString AfficheReferenceDansTexte(const ReferenceBiblio &reference)
{
    QString texte = "\t--- THEME : " + reference.theme + " ---";
    const auto add = [&](const QString &label, const QString &value) {
        if (!value.isEmpty())
            texte += '\n' + label + " : " + value;
    };
    add("REFERENCE", reference.reference);
    add("AUTEUR", reference.auteurs);
    add("TITRE", reference.titre);
    add("REVUE", reference.revue);
    add("EDITION", reference.edition);
    add("PAYS", reference.pays);
    add("VOLUME", reference.volume);
    add("ANNEE", reference.annee);
    add("PAGE", reference.pages);
    add("ISBN", reference.isbn);
    add("DESCRIPTION", reference.description);
    return texte;
}

ResultatRecherche RechercheDefinitionSelection(const QString &texte, qsizetype debut, qsizetype fin,
    const GlossaireDocument *glossaire, const BiblioDocument *bibliographie, bool motEntier)
{
    while (debut < fin && texte[debut].isSpace())
        ++debut;
    while (fin > debut && texte[fin - 1].isSpace())
        --fin;
    if (debut >= fin)
        return {};
    const Cle cle = cleAutour(texte, debut, fin);
    const QString selection = texte.mid(debut, fin - debut);
    if (cle.texte.isEmpty())
        return rechercheTerme(selection, glossaire, motEntier);
    // Brackets hold remarks too, whose words are looked up like any other.
    const ResultatRecherche reference = RechercheReferenceSelection(cle.texte, bibliographie, motEntier);
    if (reference.trouve() || selection.contains(u'['))
        return reference;
    const ResultatRecherche terme = rechercheTerme(selection, glossaire, motEntier);
    return terme.trouve() || !cle.certaine ? terme : reference;
}

std::optional<RecordId> RechercheTermeDuSujet(
    const QString &selection, const GlossaireDocument &glossaire, const QString &sujet)
{
    const QStringList texts = candidates(selection).texts;
    for (const bool motEntier : { true, false })
        for (const QString &text : texts)
            for (const RecordId id : findTermes(glossaire, text, motEntier))
                if (glossaire.terme(id).sujet == rubrique(sujet))
                    return id;
    return std::nullopt;
}

ResultatRecherche RechercheReferenceSelection(
    const QString &cle, const BiblioDocument *bibliographie, bool cleEntiere)
{
    const QString key = cle.trimmed();
    if (key.isEmpty())
        return {};
    if (!bibliographie)
        return sansBibliographie();
    ResultatRecherche result;
    result.cherche = key;
    result.references = findReferences(*bibliographie, &ReferenceBiblio::reference, key, cleEntiere);
    // A text may have named the key before it got a letter.
    if (result.references.empty() && !cleEntiere && key.endsWith(u']'))
        result.references
            = findReferences(*bibliographie, &ReferenceBiblio::reference, key.chopped(1), false);
    if (result.references.empty())
        result.message = "La référence <" + key + ">  est inconnue dans la base Bibliographie";
    showReferences(result, *bibliographie);
    return result;
}

ResultatRecherche RechercheAuteurSelection(
    const QString &selection, const BiblioDocument *bibliographie, bool auteursEntiers)
{
    if (selection.trimmed().isEmpty())
        return {};
    if (!bibliographie)
        return sansBibliographie();
    ResultatRecherche result;
    const auto [texts, word] = candidates(selection);
    for (const QString &text : texts) {
        result.cherche = text;
        result.references = findReferences(*bibliographie, &ReferenceBiblio::auteurs, text, auteursEntiers);
        if (!result.references.empty())
            break;
    }
    if (result.references.empty()) {
        result.cherche = word;
        result.message = "Auteur inconnu dans la base Bibliographie.";
    }
    showReferences(result, *bibliographie);
    return result;
}
