#pragma once

#include "common/documents/glossary/glossaireexport.h"

// A term as a list shows it.
struct ListedTerme {
    RecordId id = 0;
    QString mot;
};

// A glossary as the export and print windows read it, wherever it is kept. The functions that return a
// Result may be called on a worker thread, while the glossary does not change.
class GlossaireSource
{
public:
    virtual ~GlossaireSource() = default;

    // Both in French order.
    virtual QStringList sujets() const = 0;
    virtual Result<std::vector<ListedTerme>> listedTermes(const QString &sujet) const = 0;

    virtual Result<std::vector<TermeGlossaire>> termes(const std::vector<RecordId> &ids) const = 0;
    // Everything, subject by subject. `forTextExport` lets a glossary keep the order of its file.
    virtual Result<std::vector<ChosenSujet>> everything(bool forTextExport) const = 0;
};

// The glossary of a .GLO file.
class GlossaireDocumentSource : public GlossaireSource
{
public:
    explicit GlossaireDocumentSource(const GlossaireDocument &glossaire);

    QStringList sujets() const override;
    Result<std::vector<ListedTerme>> listedTermes(const QString &sujet) const override;
    Result<std::vector<TermeGlossaire>> termes(const std::vector<RecordId> &ids) const override;
    Result<std::vector<ChosenSujet>> everything(bool forTextExport) const override;

private:
    const GlossaireDocument &m_glossaire;
};
