#pragma once

#include "common/documents/glossary/glossairesource.h"
#include "tarnel/database/records.h"

namespace tarnel
{

class Base;

// The glossary of one Document, for the export and print windows.
class StoredGlossaire : public GlossaireSource
{
public:
    StoredGlossaire(Base &base, Labels sujets); // in French order

    QStringList sujets() const override;
    Result<std::vector<ListedTerme>> listedTermes(const QString &sujet) const override;
    Result<std::vector<TermeGlossaire>> termes(const std::vector<RecordId> &ids) const override;
    Result<std::vector<ChosenSujet>> everything(bool forTextExport) const override;

private:
    Base &m_base;
    Labels m_sujets;
};

} // namespace tarnel
