#include "common/documents/biblio/modeles.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/settings.h"
#include "common/core/text.h"

#include <QHash>
#include <algorithm>

namespace
{

enum class Genre {
    Litteral, // and what looks like a tag but is none
    Virgule,
    Blanc,
    Point,
    Champ,
    Cle,
    CleCourte,
    Titre,
    Description,
    Marque, // written where it stands
    Retrait, // written after what is pending
    Retour,
    BaliseVirgule,
};

struct Balise {
    QString forme;
    Genre genre;
    QString ReferenceBiblio::*champ = nullptr;
    QString html, rtf;
    bool composeur = false;
};

const std::vector<Balise> &balises()
{
    static const std::vector<Balise> toutes{
        { "<REF>", Genre::Cle, &ReferenceBiblio::reference },
        { "<REF3>", Genre::CleCourte, &ReferenceBiblio::reference },
        { "<AUTEURS>", Genre::Champ, &ReferenceBiblio::auteurs },
        { "<TITRE>", Genre::Titre, &ReferenceBiblio::titre },
        { "<NORME>", Genre::Champ, &ReferenceBiblio::norme },
        { "<REVUE>", Genre::Champ, &ReferenceBiblio::revue },
        { "<COLL./EDIT.>", Genre::Champ, &ReferenceBiblio::edition },
        { "<PAYS/VILLE>", Genre::Champ, &ReferenceBiblio::pays },
        { "<VOLUME>", Genre::Champ, &ReferenceBiblio::volume },
        { "<MOIS/JOUR>", Genre::Champ, &ReferenceBiblio::date },
        { "<PAGES>", Genre::Champ, &ReferenceBiblio::pages },
        { "<ANNEE>", Genre::Champ, &ReferenceBiblio::annee },
        { "<ISBN>", Genre::Champ, &ReferenceBiblio::isbn },
        { "<DESC.>", Genre::Description, &ReferenceBiblio::description },
        { "<TOME>", Genre::Champ, &ReferenceBiblio::nombreTomes, {}, {}, true },
        { "<NBRE_TOMES>", Genre::Champ, &ReferenceBiblio::nombreTomes, {}, {}, true },
        { "<NBRE_PAGES>", Genre::Champ, &ReferenceBiblio::nombrePages, {}, {}, true },
        { "<GENRE>", Genre::Champ, &ReferenceBiblio::genre, {}, {}, true },
        { "<LANGUE>", Genre::Champ, &ReferenceBiblio::langue, {}, {}, true },
        { "<NOTES>", Genre::Description, &ReferenceBiblio::description, {}, {}, true },
        { "<GRAS>", Genre::Marque, nullptr, "<B>", "{\\b " },
        { "<!GRAS>", Genre::Marque, nullptr, "</B>", "}" },
        { "<ITAL>", Genre::Marque, nullptr, "<I>", "{\\i " },
        { "<!ITAL>", Genre::Marque, nullptr, "</I>", "}" },
        { "<SOUL>", Genre::Marque, nullptr, "", "{\\ul " },
        { "<!SOUL>", Genre::Marque, nullptr, "", "}" },
        { "<CR>", Genre::Retour },
        { "<TAB>", Genre::Retrait, nullptr, "", "\\tab " },
        { "<RETRAIT>", Genre::Retrait, nullptr, "<UL>\n", "{\\li567 " },
        { "<RETRAIT2>", Genre::Retrait, nullptr, "<UL>\n", "\\fi-567 " },
        { "<!RETRAIT>", Genre::Marque, nullptr, "</UL>\n", "}\n" },
        { "<VIRG>", Genre::BaliseVirgule },
    };
    return toutes;
}

const std::vector<std::pair<QString, QString>> &formesLongues()
{
    static const std::vector<std::pair<QString, QString>> formes{
        { "<TABULATION>", "<TAB>" },
        { "<ITALIQUE>", "<ITAL>" },
        { "<!ITALIQUE>", "<!ITAL>" },
        { "<SOULIGNE>", "<SOUL>" },
        { "<!SOULIGNE>", "<!SOUL>" },
        { "<COLLECTION/EDITION>", "<COLL./EDIT.>" },
        { "<DESCRIPTION>", "<DESC.>" },
    };
    return formes;
}

const Balise *findBalise(const QString &forme)
{
    static const QHash<QString, const Balise *> index = [] {
        QHash<QString, const Balise *> found;
        for (const Balise &balise : balises())
            found.insert(balise.forme, &balise);
        for (const auto &[longue, courte] : formesLongues())
            found.insert(longue, found.value(courte));
        return found;
    }();
    return index.value(forme);
}

QStringList balisesOffertes(bool styles)
{
    QStringList formes;
    for (const Balise &balise : balises())
        if (!balise.composeur && (balise.champ == nullptr) == styles)
            formes += balise.forme;
    return formes;
}

Genre genreLitteral(QChar character)
{
    switch (character.unicode()) {
    case ',':
        return Genre::Virgule;
    case ' ':
        return Genre::Blanc;
    case '.':
        return Genre::Point;
    default:
        return Genre::Litteral;
    }
}

// "-1" stands for an empty field in the files and the base of older programs.
bool isVide(const QString &champ)
{
    const QStringView view(champ);
    const bool candidate = view.isEmpty() || view.front() == ' ' || view.front() == '-';
    if (!candidate)
        return false;
    const QString valeur = trimBlanks(champ);
    return valeur.isEmpty() || valeur == "-1";
}

// Both programs' fixed widths of a printed line.
constexpr int largeur = 75;
constexpr int largeurTitre = 67;

const QString &finDeLigne(Cible cible)
{
    static const QString texte = "\n", html = "<BR>\n", rtf = "\\par\n";
    return cible == Cible::Html ? html : cible == Cible::Rtf ? rtf : texte;
}

// A text that may have several lines, as the page shows it.
QString htmlLines(const QString &texte)
{
    return sHtmlEncode(texte).replace("\n", "<BR>\n");
}

// Text of a model is the user's own markup: entities and tags that it holds reach the page.
QString htmlLitteral(const QString &texte)
{
    QString html;
    for (qsizetype i = 0; i < texte.size();) {
        const auto isAscii = [](QChar c) { return c.unicode() < 128; };
        const bool ascii = isAscii(texte[i]);
        const qsizetype debut = i;
        while (i < texte.size() && isAscii(texte[i]) == ascii)
            ++i;
        html += ascii ? texte.mid(debut, i - debut) : htmlEntities(texte.mid(debut, i - debut));
    }
    return html;
}

// The anchor is that of the full key, whatever form of it is shown.
QString ancre(const QString &texte, const QString &cle, bool gras, const ReglesRendu &regles)
{
    const QString nom = htmlAnchorName(cle);
    return sHtmlAnchor(texte, gras, true, regles.ancres ? regles.ancres->unique(nom) : nom);
}

} // namespace

QStringList balisesItems()
{
    return balisesOffertes(false);
}
QStringList balisesStyles()
{
    return balisesOffertes(true);
}

QString sBalisesCourtes(const QString &texte)
{
    QString court = texte;
    for (const auto &[longue, courte] : formesLongues())
        court.replace(longue, courte);
    return court;
}

// --- The model text, taken apart

struct ModeleLu::Element {
    Genre genre;
    QString texte;
    const Balise *balise = nullptr;
};

ModeleLu::ModeleLu(const QString &texte)
{
    auto elements = std::make_shared<std::vector<Element>>();
    for (qsizetype i = 0; i < texte.size();) {
        if (texte[i] == '<') {
            const qsizetype fin = texte.indexOf('>', i);
            const QString forme = fin < 0 ? texte.mid(i) + ">" : texte.mid(i, fin + 1 - i);
            const Balise *balise = findBalise(forme);
            elements->push_back({ balise ? balise->genre : Genre::Litteral, forme, balise });
            i = fin < 0 ? texte.size() : fin + 1;
            continue;
        }
        const Genre genre = genreLitteral(texte[i]);
        elements->push_back({ genre, texte.mid(i, 1) });
        ++i;
        while (genre == Genre::Litteral && i < texte.size() && texte[i] != '<'
            && genreLitteral(texte[i]) == genre)
            elements->back().texte += texte[i++];
    }
    m_elements = std::move(elements);
}

// --- The models of the user

namespace
{

const QString section = "ModeleBiblio";
constexpr int maxModeles = 10000; // what a damaged settings file may ask for

const std::vector<ModeleReference> &modelesParDefaut()
{
    static const std::vector<ModeleReference> modeles = [] {
        const QString publication = "<REVUE><VIRG><COLL./EDIT.><VIRG><PAYS/VILLE><VIRG><VOLUME><VIRG>"
                                    "<MOIS/JOUR><VIRG><PAGES>";
        const QString parDefaut = "<GRAS><REF><!GRAS><CR><TAB><AUTEURS><VIRG><CR><TAB><ITAL><TITRE><!ITAL>"
                                  "<VIRG><CR><TAB>"
            + publication + "<VIRG><ANNEE>.<CR>";
        const QString uneLigne = "<GRAS><REF3><!GRAS><VIRG>(<ANNEE>)<VIRG><AUTEURS><VIRG><ITAL><TITRE><!ITAL>"
                                 "<VIRG>"
            + publication + ".<CR>";
        return std::vector<ModeleReference>{
            { "Modèle par défaut", parDefaut },
            { "Référence sur 3 caractères", QString(parDefaut).replace("<REF>", "<REF3>") },
            { "Référence sur une ligne", uneLigne },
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
        const QString valeur = settings.sGetIniString(section, "DefModele" + QString::number(i));
        const qsizetype barre = valeur.indexOf('|');
        if (barre < 0)
            continue;
        QString nom = trimBlanks(valeur.left(barre));
        while (!isNewNameAllowed(nom)) // kept, like every text of the user
            nom += '_';
        set(nom, sBalisesCourtes(valeur.mid(barre + 1)));
    }
    remove({});
}

void ModelesReference::store(IniFile &settings) const
{
    const QStringList tous = noms();
    for (int i = 0; i < tous.size(); ++i) {
        const QString texte = m_modeles.at(tous[i]).texte;
        settings.PutIniString(section, "DefModele" + QString::number(i + 1),
            tous[i] + "|" + QString(texte).replace("\n", "<CR>"));
    }
    settings.PutIniInt(section, "NbModele", int(tous.size()));
}

QStringList ModelesReference::noms() const
{
    QStringList tous;
    for (const auto &[nom, modele] : m_modeles)
        tous += nom;
    std::stable_sort(tous.begin(), tous.end(), frenchLess);
    return tous;
}

std::optional<QString> ModelesReference::texte(const QString &nom) const
{
    const auto found = m_modeles.find(trimBlanks(nom));
    return found == m_modeles.end() ? std::nullopt : std::optional(found->second.texte);
}

const ModeleLu *ModelesReference::modele(const QString &nom) const
{
    const auto found = m_modeles.find(trimBlanks(nom));
    return found == m_modeles.end() ? nullptr : &found->second.lu;
}

bool ModelesReference::isNameAllowed(const QString &nom)
{
    const QString seul = trimBlanks(nom);
    return !seul.isEmpty() && seul != modeleNonDefini && !seul.contains('|') && !seul.contains('\n');
}

bool ModelesReference::isNewNameAllowed(const QString &nom) const
{
    return isNameAllowed(nom) && !contains(nom);
}

void ModelesReference::set(const QString &nom, const QString &texte)
{
    if (isNameAllowed(nom))
        m_modeles[trimBlanks(nom)] = { trimBlanks(texte), ModeleLu(trimBlanks(texte)) };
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

void ModelesReference::remove(const QString &nom)
{
    m_modeles.erase(trimBlanks(nom));
    if (m_modeles.empty())
        for (const ModeleReference &modele : modelesParDefaut())
            set(modele.nom, modele.texte);
}

// --- Rendering

namespace
{

// One reference on its way through a model.
class Rendu
{
public:
    Rendu(const ReferenceBiblio &reference, Cible cible, const ReglesRendu &regles)
        : m_reference(reference)
        , m_cible(cible)
        , m_regles(regles)
    {
        m_rendu.reserve(500); // most references fit
    }

    QString render(const ModeleLu &modele)
    {
        for (const ModeleLu::Element &element : modele.elements())
            add(element);
        if (m_retour)
            m_rendu += finDeLigne(m_cible);
        m_rendu += finDeLigne(m_cible);
        return std::move(m_rendu);
    }

private:
    bool isText() const { return m_cible == Cible::Texte || m_cible == Cible::Imprimante; }

    void add(const ModeleLu::Element &element)
    {
        const Balise *balise = element.balise;
        if (balise && balise->composeur && !m_regles.balisesComposeur)
            return addInconnue(element.texte);

        switch (element.genre) {
        case Genre::Litteral:
            if (element.texte.startsWith('<'))
                return addInconnue(element.texte);
            writePending();
            m_rendu += litteral(element.texte);
            m_espace = m_champVide = false;
            break;
        case Genre::Virgule:
        case Genre::BaliseVirgule:
            if (!m_champVide)
                m_virgule = m_espace = true;
            if (element.genre == Genre::Virgule)
                m_champVide = false;
            break;
        case Genre::Blanc:
            if (!m_champVide) {
                if (!m_espace)
                    m_rendu += ' ';
                m_espace = true;
            }
            m_champVide = false;
            break;
        case Genre::Point: // ends a sentence: the comma before it has nothing more to separate
            m_rendu += '.';
            m_virgule = m_espace = m_champVide = false;
            break;
        case Genre::Retour:
            m_retour = m_espace = true;
            break;
        case Genre::Marque:
            if (!isText())
                m_rendu += m_cible == Cible::Html ? balise->html : balise->rtf;
            break;
        case Genre::Retrait:
            addRetrait(*balise);
            break;
        default:
            addChamp(*balise);
        }
    }

    void addInconnue(const QString &texte)
    {
        m_rendu += litteral(texte);
        m_espace = false;
    }

    void addRetrait(const Balise &balise)
    {
        const QString marque = isText() ? QString("\t") : m_cible == Cible::Html ? balise.html : balise.rtf;
        if (marque.isEmpty())
            return;
        writePending();
        m_rendu += marque;
        if (isText() || marque == "\\tab ")
            m_espace = true;
    }

    void addChamp(const Balise &balise)
    {
        if (balise.genre == Genre::Description && !m_regles.description)
            return;
        const QString &valeur = m_reference.*balise.champ;
        if (isVide(valeur)) {
            m_champVide = true;
            return;
        }
        const bool virgule = m_virgule, retour = m_retour, champVide = m_champVide;
        writePending();
        m_rendu += champ(balise.genre, valeur);
        m_espace = m_champVide = false;
        if (balise.genre == Genre::Description) { // what stood before it comes once more behind it
            m_virgule = virgule;
            m_retour = retour;
            m_champVide = champVide;
        }
    }

    QString litteral(const QString &texte) const
    {
        return isText() ? texte : m_cible == Cible::Html ? htmlLitteral(texte) : sRtfEncode(texte);
    }

    QString champ(Genre genre, const QString &valeur) const
    {
        const QString seule = trimBlanks(valeur);
        if (genre == Genre::Cle || genre == Genre::CleCourte) {
            const QString cle = genre == Genre::Cle ? seule : sReferenceCourte(seule, 3);
            return isText()              ? cle
                : m_cible == Cible::Html ? ancre(cle, seule, false, m_regles)
                                         : rtfEscape(cle);
        }
        if (m_cible == Cible::Html)
            return htmlLines(seule);
        if (m_cible == Cible::Rtf)
            return sRtfEncode(seule);
        if (genre != Genre::Titre && genre != Genre::Description)
            return seule;
        if (m_cible == Cible::Texte)
            return valeur;
        return genre == Genre::Titre ? sWrapText(valeur, largeurTitre) : sWrapTextTab(valeur, largeur);
    }

    void writePending()
    {
        if (m_virgule)
            m_rendu += m_regles.separateur;
        if (m_retour)
            m_rendu += finDeLigne(m_cible);
        m_virgule = m_retour = false;
    }

    const ReferenceBiblio &m_reference;
    const Cible m_cible;
    const ReglesRendu &m_regles;
    QString m_rendu;
    bool m_virgule = false; // a comma, to be written if something follows
    bool m_retour = false; // a line break, likewise
    bool m_espace = false; // something separates already: the next blank is dropped
    bool m_champVide = false; // after an empty field the next comma and blank are dropped
};

QString lignePublication(const ReferenceBiblio &reference)
{
    QString ligne;
    for (const QString &champ : { reference.revue, reference.edition, reference.pays, reference.volume,
             reference.date, reference.pages })
        if (!isVide(champ))
            ligne += trimBlanks(champ) + ",";
    return ligne + (isVide(reference.annee) ? QString() : trimBlanks(reference.annee)) + ". ";
}

// A field for lines that are written also when it is empty.
QString valeurDe(const QString &champ)
{
    return isVide(champ) ? QString() : trimBlanks(champ);
}

Impression defautTexte(const ReferenceBiblio &reference, Cible cible, const ReglesRendu &regles)
{
    QString texte = valeurDe(reference.reference) + "\n\t" + valeurDe(reference.auteurs) + ",\n";
    if (!isVide(reference.norme))
        texte += "\t" + trimBlanks(reference.norme) + ",\n";
    texte += sWrapTextTab(isVide(reference.titre) ? QString() : reference.titre, largeur) + ",\n";
    texte += sWrapTextTab(lignePublication(reference), largeur) + "\n";
    if (!isVide(reference.isbn))
        texte += "\t" + trimBlanks(reference.isbn) + ".\n";
    if (!regles.description || isVide(reference.description))
        return { { texte + "\n" } };

    const QString titre = "Description de l'ouvrage : \n";
    return {
        { texte + "\n" },
        { .text = cible == Cible::Imprimante ? " " + titre : titre, .bold = true },
        { .text = sWrapText(reference.description, largeur) + "\n", .italic = true },
        { "\n" },
    };
}

QString defautHtml(const ReferenceBiblio &reference, const ReglesRendu &regles)
{
    const auto ligne = [](const QString &champ, const QString &fin) {
        return isVide(champ) ? QString() : htmlEntities(trimBlanks(champ)) + fin + "<BR>\n";
    };
    const QString cle = valeurDe(reference.reference);
    QString html = "<LI>" + ancre(cle, cle, true, regles) + "\n<UL>\n";
    html += ligne(reference.auteurs, ",") + ligne(reference.norme, ",");
    html += "<I>" + htmlEntities(valeurDe(reference.titre)) + "</I>,<BR>\n";
    html += sHtmlEncode(lignePublication(reference)) + "<BR>\n";
    html += ligne(reference.isbn, ".");
    if (regles.description && !isVide(reference.description))
        html += "<UL>\n<B> Description de l'ouvrage : </B>\n" + htmlLines(trimBlanks(reference.description))
            + "\n</UL>\n";
    return html + "</UL></LI><BR>\n";
}

QString defautRtf(const ReferenceBiblio &reference, const ReglesRendu &regles)
{
    const auto ligne = [](const QString &champ, const QString &fin) {
        return isVide(champ) ? QString() : "\\pard\\li567 " + rtfEscape(trimBlanks(champ)) + fin + "\n";
    };
    QString rtf = "{\\b " + sRtfEncode(valeurDe(reference.reference)) + "}\\par\n";
    rtf += ligne(reference.auteurs, ",\\par") + ligne(reference.norme, ",\\par");
    rtf += "{\\i " + rtfEscape(valeurDe(reference.titre)) + "},\\par\n";
    rtf += sRtfEncode(lignePublication(reference)) + "\\par\\pard\n";
    rtf += ligne(reference.isbn, ".\\par\\pard");
    if (regles.description && !isVide(reference.description))
        rtf += "\\li1134{\\b Description de l'ouvrage : }\n" + sRtfEncode(trimBlanks(reference.description))
            + "\\par\\pard\n";
    return rtf + "\\par\n";
}

// The model that lays a reference out, none for the fixed layout.
const ModeleLu *modeleDe(
    const ReferenceBiblio &reference, const ModelesReference &modeles, const QString &nom)
{
    return modeles.modele(nom.isEmpty() ? reference.modele : nom);
}

} // namespace

QString renderReference(
    const ReferenceBiblio &reference, const ModeleLu &modele, Cible cible, const ReglesRendu &regles)
{
    return Rendu(reference, cible, regles).render(modele);
}

QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
    const QString &nomModele, Cible cible, const ReglesRendu &regles)
{
    const ModeleLu *modele = modeleDe(reference, modeles, nomModele);
    return modele ? renderReference(reference, *modele, cible, regles)
                  : renderReferenceDefaut(reference, cible, regles);
}

QString renderReferenceDefaut(const ReferenceBiblio &reference, Cible cible, const ReglesRendu &regles)
{
    if (cible == Cible::Html)
        return defautHtml(reference, regles);
    if (cible == Cible::Rtf)
        return defautRtf(reference, regles);
    QString texte;
    for (const PrintedPassage &passage : defautTexte(reference, cible, regles))
        texte += passage.text;
    return texte;
}

Impression imprimeReference(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const ReglesRendu &regles)
{
    if (const ModeleLu *modele = modeles ? modeleDe(reference, *modeles, {}) : nullptr)
        return { { renderReference(reference, *modele, Cible::Imprimante, regles) } };

    return defautTexte(reference, Cible::Imprimante, regles);
}
