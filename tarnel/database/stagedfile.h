#pragma once

#include "common/core/outcome.h"

namespace tarnel
{

// A file that is prepared beside its target, and removed unless it takes the target's place.
class StagedFile
{
public:
    explicit StagedFile(const QString &target);
    ~StagedFile();
    Q_DISABLE_COPY_MOVE(StagedFile)

    const QString &path() const { return m_path; }
    Outcome commit();

private:
    QString m_target, m_path;
};

} // namespace tarnel
