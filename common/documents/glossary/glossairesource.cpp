#include "common/documents/glossary/glossairesource.h"

GlossaireDocumentSource::GlossaireDocumentSource(const GlossaireDocument &glossaire)
    : m_glossaire(glossaire)
{
}

QStringList GlossaireDocumentSource::sujets() const
{
    return m_glossaire.sujets();
}

Result<std::vector<ListedTerme>> GlossaireDocumentSource::listedTermes(const QString &sujet) const
{
    std::vector<ListedTerme> listed;
    for (const RecordId id : m_glossaire.termesOf(sujet))
        listed.push_back({ id, m_glossaire.terme(id).mot });
    return listed;
}

Result<std::vector<TermeGlossaire>> GlossaireDocumentSource::termes(const std::vector<RecordId> &ids) const
{
    return chosenTermes(m_glossaire, ids);
}

Result<std::vector<ChosenSujet>> GlossaireDocumentSource::everything(bool forTextExport) const
{
    return allSujets(m_glossaire, forTextExport);
}
