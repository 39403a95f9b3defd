#pragma once

#include "common/documents/bibliography/referenceexport.h"
#include "common/documents/bibliography/referencesearch.h"

#include <QObject>

// A reference as a list shows it.
struct ListedReference {
    RecordId id = 0;
    QString text;
};
using ListedReferences = std::vector<ListedReference>;

// In French order; equal texts stay as they stand.
void sortByText(ListedReferences &references);

// A bibliography as the search and export windows read it, wherever it is kept. The functions may be called
// on a worker thread, while the bibliography does not change. The reason of a failure is a whole message.
class BiblioSource : public QObject
{
    Q_OBJECT

public:
    // Why there is nothing to search or to export, or nothing.
    virtual QString refusal() const { return {}; }

    // All four in French order.
    virtual Result<QStringList> themes() const = 0;
    virtual Result<ListedReferences> listedReferences(const QString &theme) const = 0;
    virtual Result<std::vector<ReferenceBiblio>> referencesOfTheme(const QString &theme) const = 0;
    virtual Result<std::vector<ThemeSelection>> everything() const = 0;
    // Without those that have gone.
    virtual Result<std::vector<ReferenceBiblio>> references(const std::vector<RecordId> &ids) const = 0;

    virtual Result<YearsAndIsbns> yearsAndIsbns(const std::optional<QString> &theme) const = 0;
    // Results are sorted by their titles.
    virtual Result<ListedReferences> find(const BiblioCriteria &criteria) const = 0;
    // Earlier results as they read now, without those that have gone.
    virtual Result<ListedReferences> findAgain(const std::vector<RecordId> &ids) const = 0;

signals:
    void choicesChanged(); // the themes, years or ISBNs to offer
    void referenceChanged(RecordId id); // added, modified or deleted
    void reset(); // everything may have changed
};

// The bibliography of a .BIB file.
class BiblioDocumentSource : public BiblioSource
{
public:
    explicit BiblioDocumentSource(const BiblioDocument &document);

    Result<QStringList> themes() const override;
    Result<ListedReferences> listedReferences(const QString &theme) const override;
    Result<std::vector<ReferenceBiblio>> referencesOfTheme(const QString &theme) const override;
    Result<std::vector<ThemeSelection>> everything() const override;
    Result<std::vector<ReferenceBiblio>> references(const std::vector<RecordId> &ids) const override;
    Result<YearsAndIsbns> yearsAndIsbns(const std::optional<QString> &theme) const override;
    Result<ListedReferences> find(const BiblioCriteria &criteria) const override;
    Result<ListedReferences> findAgain(const std::vector<RecordId> &ids) const override;

private:
    ListedReferences listed(
        const std::vector<RecordId> &ids, QString (*textOf)(const ReferenceBiblio &)) const;

    const BiblioDocument &m_document;
};
