#pragma once

#include "tarnel/database/domain.h"
#include "tarnel/database/records.h"

namespace tarnel
{

// Where an element without a theme is filed.
inline const QString defaultTheme = "Divers";

// The themes of the six domains that have some. Labels are stored and compared exactly as they are given.
class ThemeRepository : public Repository
{
public:
    using Repository::Repository;

    Result<Labels> list(RecordId document, Domain domain); // oldest first
    Result<Labels> listInBase(Domain domain); // of all Documents
    Result<QString> label(RecordId theme); // empty when there is no such theme
    Found find(RecordId document, Domain domain, const QString &label);

    // The theme of this label, added when it is not there yet. An empty label is refused.
    Result<AddedLabel> add(RecordId document, Domain domain, const QString &label);
    Outcome rename(RecordId theme, const QString &label);
    // With its elements and their file references.
    Outcome remove(RecordId theme);
};

} // namespace tarnel
