#include "common/documents/memo/memofile.h"

#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/core/text.h"
#include "common/documents/records/keywordlines.h"
#include "common/documents/records/recordindex.h"

namespace
{

// The lines of a .MMO file: three for the memo, then those of each item.
enum MemoKeyword {
    LiaisonGlossaire,
    LiaisonBibliographie,
    FermerFichierLier,
    Branche,
    TypeBranche,
    LIndex,
    NomBranche,
    FullPath,
    NiveauBranche,
    MotsCles,
    LAuteur,
    LaReference,
    LImage,
    LeSon,
    LaVideo,
    LaDescription,
};
constexpr QByteArrayView memoKeywords[] = { "liaison_glossaire", "liaison_bibliographie",
    "fermer_fichier_lier", "branche", "type_branche", "l_index", "nom_branche", "full_path", "niveau_branche",
    "mots_cles", "l_auteur", "la_reference", "l_image", "le_son", "la_video", "la_description" };

const QString feuilleType = "2";
const QString noeudType = "0";

// Writes the items in outline order; position, depth and path follow from that order.
class MemoFileWriter
{
public:
    explicit MemoFileWriter(const MemoLinks &links)
    {
        m_lines.value(LiaisonGlossaire, links.glossaire);
        m_lines.value(LiaisonBibliographie, links.bibliographie);
        m_lines.value(FermerFichierLier, links.closeLinkedFiles ? "Vrai" : "Faux");
    }

    void add(const MemoItem &item, int niveau)
    {
        const QString nom = oneLine(item.nom);
        showProgress(u"Branche : ", nom);
        m_pathEnds.resize(size_t(std::clamp(niveau - 1, 0, int(m_pathEnds.size()))));
        m_path.truncate(m_pathEnds.empty() ? 0 : m_pathEnds.back());
        if (!m_pathEnds.empty())
            m_path += '\\';
        m_path += nom;
        m_pathEnds.push_back(m_path.size());

        m_lines.keyword(Branche);
        m_lines.value(TypeBranche, item.feuille ? feuilleType : noeudType);
        m_lines.value(LIndex, QString::number(m_index++));
        m_lines.value(NomBranche, nom);
        m_lines.value(FullPath, m_path);
        m_lines.value(NiveauBranche, QString::number(m_pathEnds.size()));
        m_lines.value(MotsCles, item.motsCles.join('|'));
        if (!item.feuille)
            return;
        m_lines.value(LAuteur, item.auteur);
        m_lines.longValue(LaReference, item.reference);
        m_lines.value(LImage, item.image);
        m_lines.value(LeSon, item.son);
        m_lines.value(LaVideo, item.video);
        if (item.texte.isEmpty())
            return;
        showProgress(u"Sauvegarde des données de la Feuille : ", nom);
        m_lines.keyword(LaDescription);
        m_lines.lines(item.texte.text());
    }

    QByteArray bytes() const { return m_lines.bytes(); }

private:
    KeywordWriter m_lines{ memoKeywords };
    int m_index = 0;
    QString m_path;
    std::vector<qsizetype> m_pathEnds; // where the path of each depth ends, from the root to the last item
};

bool hasSheetFields(const MemoItem &item)
{
    return !item.texte.isEmpty() || !item.auteur.isEmpty() || !item.reference.isEmpty()
        || !item.image.isEmpty() || !item.son.isEmpty() || !item.video.isEmpty();
}

// A damaged line may have made a node of a sheet. Saving it as one would drop what it holds.
void restoreSheets(std::vector<MemoBranche> &branches)
{
    for (size_t i = 1; i < branches.size(); ++i) {
        const bool holdsOthers = i + 1 < branches.size() && branches[i + 1].niveau > branches[i].niveau;
        if (!holdsOthers && hasSheetFields(branches[i].item))
            branches[i].item.feuille = true;
    }
}

} // namespace

Result<MemoContent> readMemo(const QByteArray &bytes)
{
    KeywordReader lines(bytes, memoKeywords);
    MemoContent content;
    auto &branches = content.branches;
    branches.reserve(size_t(bytes.size() / 256)); // about what an item takes
    QString lastMotsCles; // neighbours mostly have the same keywords: they share their memory
    QStringList motsCles;
    const auto value = [&] { return noneIfMinusOne(lines.value()); };
    while (lines.next()) {
        if (lines.keyword() == Branche) {
            branches.emplace_back();
            continue;
        }
        switch (lines.keyword()) {
        case LiaisonGlossaire:
            takeValue(content.links.glossaire, value());
            continue;
        case LiaisonBibliographie:
            takeValue(content.links.bibliographie, value());
            continue;
        case FermerFichierLier:
            content.links.closeLinkedFiles
                = booleanOf(lines.value()).value_or(content.links.closeLinkedFiles);
            continue;
        }
        if (branches.empty())
            continue;
        MemoItem &item = branches.back().item;
        switch (lines.keyword()) {
        case TypeBranche:
            if (lines.hasValue())
                item.feuille = lines.number() == 2;
            break;
        case LIndex:
            // The items stand in their order. A number that runs ahead of it tells that some are missing, and
            // saving what is left would seal their loss.
            if (lines.number() >= int(branches.size()))
                return Result<MemoContent>::failed(QString(
                    "Il manque des branches dans ce fichier : à la ligne %1, l_index vaut %2 au lieu de %3")
                                                       .arg(lines.lineNumber())
                                                       .arg(lines.number())
                                                       .arg(branches.size() - 1));
            break;
        case NomBranche:
            takeValue(item.nom, lines.value());
            break;
        case NiveauBranche:
            if (lines.hasValue())
                branches.back().niveau = lines.number();
            break;
        case MotsCles:
            if (const QString line = value(); !line.isEmpty()) {
                if (line != lastMotsCles) {
                    lastMotsCles = line;
                    motsCles = splitMotsCles(line);
                }
                item.motsCles = motsCles;
            }
            break;
        case LAuteur:
            takeValue(item.auteur, value());
            break;
        case LaReference:
            takeValue(item.reference, noneIfMinusOne(lines.longValue()));
            break;
        case LImage:
            takeValue(item.image, value());
            break;
        case LeSon:
            takeValue(item.son, value());
            break;
        case LaVideo:
            takeValue(item.video, value());
            break;
        case LaDescription:
            item.texte = lines.linesBefore(Branche, TypeBranche, LIndex);
            break;
        }
    }
    if (branches.empty())
        return Result<MemoContent>::failed("Ce fichier ne contient aucune branche");
    restoreSheets(branches);
    return content;
}

Result<QByteArray> readMemoBytes(const QString &path)
{
    showProgress("Lecture du fichier Zozi...");
    return readKeywordFile(path, memoKeywords);
}

Result<MemoContent> readMemoFile(const QString &path)
{
    const auto bytes = readMemoBytes(path);
    return bytes ? readMemo(*bytes) : Result<MemoContent>::failed(bytes.reason());
}

QByteArray writeMemo(const MemoContent &content)
{
    MemoFileWriter writer(content.links);
    for (const MemoBranche &branche : content.branches)
        writer.add(branche.item, branche.niveau);
    return writer.bytes();
}
