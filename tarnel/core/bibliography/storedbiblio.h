#pragma once

#include "common/documents/bibliography/bibliosource.h"
#include "tarnel/database/referencerepository.h"

namespace tarnel
{

class Base;

// A row of the base as the common code knows references, and back. The base has one field for authors and
// norm.
ReferenceBiblio referenceOf(ReferenceRecord record);
ReferenceRecord recordOf(ReferenceBiblio reference);

// The bibliography of one Document. Searches, and what is asked for by its id, cover the whole base.
class StoredBiblio : public BiblioSource
{
public:
    StoredBiblio(Base &base, RecordId document);

    void setDocument(RecordId document);

    QString refusal() const override;
    Result<QStringList> themes() const override;
    Result<ListedReferences> listedReferences(const QString &theme) const override;
    Result<std::vector<ReferenceBiblio>> referencesOfTheme(const QString &theme) const override;
    Result<std::vector<ThemeSelection>> everything() const override;
    Result<std::vector<ReferenceBiblio>> references(const std::vector<RecordId> &ids) const override;
    Result<YearsAndIsbns> yearsAndIsbns(const std::optional<QString> &theme) const override;
    Result<ListedReferences> find(const BiblioCriteria &criteria) const override;
    Result<ListedReferences> findAgain(const std::vector<RecordId> &ids) const override;

private:
    Result<RecordId> themeNumber(const QString &theme) const; // 0 for a theme that has gone

    Base &m_base;
    RecordId m_document;
};

} // namespace tarnel
