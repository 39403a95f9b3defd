#include "common/documents/biblio/referenceimport.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"

#include <algorithm>

namespace
{

class Lecteur
{
public:
    Lecteur(const QString &texte, const ImportSepare &options)
        : m_texte(texte)
        , m_separateur(trimBlanks(options.separateur))
        , m_champs(options.champs)
        , m_description(!m_champs.empty() && m_champs.back() == &ReferenceBiblio::description)
    {
        if (m_description) // it takes what the other fields leave
            m_champs.pop_back();
    }

    // Changes the fields that differ: where one repeats that of the reference before, both share its memory.
    bool next(ReferenceBiblio &reference)
    {
        while (m_position < m_texte.size()) {
            const qsizetype fin = finDeLigne(m_position);
            if (std::min(afterBlanks(m_position), fin) == fin) {
                m_position = fin + 1;
                continue;
            }
            if (!readQuoted(reference))
                readBare(reference, fin);
            return true;
        }
        return false;
    }

private:
    qsizetype finDeLigne(qsizetype from) const
    {
        const qsizetype fin = m_texte.indexOf('\n', from);
        return fin < 0 ? m_texte.size() : fin;
    }

    qsizetype afterBlanks(qsizetype from) const
    {
        while (from < m_texte.size() && m_texte[from] == ' ')
            ++from;
        return from;
    }

    bool isSeparateur(qsizetype at) const
    {
        return m_texte[at] == m_separateur[0]
            && (m_separateur.size() == 1 || QStringView(m_texte).mid(at).startsWith(m_separateur));
    }

    // A line whose quotes are those of CSV: a value that begins with one also ends with one. Otherwise what
    // was read up to there is void.
    bool readQuoted(ReferenceBiblio &reference)
    {
        if (m_separateur == "\"")
            return false;
        qsizetype at = afterBlanks(m_position);
        for (const auto champ : m_champs)
            if (!readValue(at, reference.*champ))
                return false;

        if (m_description) {
            at = afterBlanks(at);
            const bool quoted = at < m_texte.size() && m_texte[at] == '"';
            if (quoted && !readValue(at, reference.description))
                return false;
            const qsizetype fin = finDeLigne(at);
            const QString reste = m_texte.mid(at, fin - at);
            if (!quoted)
                reference.description = descriptionDe(reste);
            else if (!trimBlanks(reste).isEmpty())
                return false; // the quotes enclosed only a part of it
        }
        m_position = finDeLigne(at) + 1;
        return true;
    }

    // One value and the separator behind it; nothing at the end of the line. False for a quote that begins
    // a value and does not enclose it.
    bool readValue(qsizetype &at, QString &valeur) const
    {
        if (at >= m_texte.size() || m_texte[at] != '"') {
            qsizetype to = at;
            while (to < m_texte.size() && m_texte[to] != '\n' && !isSeparateur(to))
                ++to;
            QStringView trouvee = QStringView(m_texte).mid(at, to - at);
            const bool isLast = to >= m_texte.size() || m_texte[to] == '\n';
            if (isLast)
                trouvee = trimBlanks(trouvee); // these blanks end the line
            if (valeur != trouvee)
                valeur = trouvee.toString();
            at = isLast ? to : to + m_separateur.size();
            return true;
        }
        QString contenu;
        for (qsizetype from = at + 1;;) {
            const qsizetype guillemet = m_texte.indexOf('"', from);
            if (guillemet < 0)
                return false;
            contenu += QStringView(m_texte).mid(from, guillemet - from);
            from = guillemet + 1;
            if (from < m_texte.size() && m_texte[from] == '"') {
                contenu += '"';
                ++from;
                continue;
            }
            if (from < m_texte.size() && m_texte[from] != '\n') {
                if (!isSeparateur(from))
                    return false;
                from += m_separateur.size();
            }
            at = from;
            valeur = contenu;
            return true;
        }
    }

    // As older programs wrote lines: quotes are characters like others, but for one at each end of a
    // value.
    void readBare(ReferenceBiblio &reference, qsizetype fin)
    {
        QString reste = trimBlanks(m_texte.mid(m_position, fin - m_position));
        m_position = fin + 1;
        for (const auto champ : m_champs) {
            const qsizetype separateur = reste.indexOf(m_separateur);
            QString valeur = separateur < 0 ? reste : reste.left(separateur);
            reste = separateur < 0 ? QString() : reste.mid(separateur + m_separateur.size());
            if (valeur.startsWith('"'))
                valeur.remove(0, 1);
            if (valeur.endsWith('"'))
                valeur.chop(1);
            reference.*champ = valeur;
        }
        if (m_description)
            reference.description = descriptionDe(reste);
    }

    // Every exported line ends with one separator.
    QString descriptionDe(const QString &reste) const
    {
        const QString seule = trimBlanks(reste);
        return seule.endsWith(m_separateur) ? trimBlanks(seule.chopped(m_separateur.size())) : seule;
    }

    const QString m_texte;
    const QString m_separateur;
    ChampsSepares m_champs;
    const bool m_description;
    qsizetype m_position = 0;
};

} // namespace

QString refusSeparateur(const QString &separateur)
{
    return trimBlanks(separateur).isEmpty() ? "Vous devez entrez le caractère de séparation des items."
                                            : QString();
}

QString refusThemeImport(const QString &theme)
{
    return trimBlanks(theme).isEmpty() ? "Vous devez entrez le nom d'un Thème." : QString();
}

std::vector<ReferenceBiblio> referencesSeparees(const QString &texte, const ImportSepare &options)
{
    std::vector<ReferenceBiblio> references;
    references.reserve(size_t(std::min<qsizetype>(texte.count('\n') + 1, 100000)));
    Lecteur lecteur(texte, options);
    ReferenceBiblio reference;
    reference.theme = trimBlanks(options.theme);
    while (lecteur.next(reference)) {
        if (numericValue(reference.annee) < 0.5) // rounds to no year
            reference.annee.clear();
        references.push_back(reference);
    }
    return references;
}

Result<std::vector<ReferenceBiblio>> ImporteReferencesSeparees(
    const QString &source, const ImportSepare &options)
{
    const Result<QString> texte
        = readImportedText(source, "Erreur de lecture du fichier <" + source + ">  importation impossible.");
    if (!texte)
        return Result<std::vector<ReferenceBiblio>>::failed(texte.reason());
    return referencesSeparees(*texte, options);
}

QString cheminBiblioImportee(const QString &source)
{
    return source.left(source.size() - fileNamePart(source).size()) + fileStem(source) + ".BIB";
}
