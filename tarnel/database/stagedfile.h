#pragma once

#include "common/core/outcome.h"

namespace tarnel
{

// A file that is prepared beside its target, and removed unless it takes the target's place. It is never more
// readable than `source`, which it is to hold a copy of.
class StagedFile
{
public:
    StagedFile(const QString &target, const QString &source);
    ~StagedFile();
    Q_DISABLE_COPY_MOVE(StagedFile)

    const QString &path() const { return m_path; }
    Outcome commit();

private:
    QString m_target, m_path;
};

} // namespace tarnel
