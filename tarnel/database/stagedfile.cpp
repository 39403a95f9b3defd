#include "tarnel/database/stagedfile.h"

#include "common/core/files.h"

#include <QFile>
#include <QUuid>
#include <cerrno>
#include <cstdio>

namespace tarnel
{

StagedFile::StagedFile(const QString &target)
    : m_target(target)
    , m_path(target + '.' + QUuid::createUuid().toString(QUuid::Id128).left(8))
{
}

StagedFile::~StagedFile()
{
    QFile::remove(m_path);
}

Outcome StagedFile::commit()
{
    const bool moved = std::rename(QFile::encodeName(m_path).data(), QFile::encodeName(m_target).data()) == 0;
    return moved ? Outcome::done() : Outcome::failed(frenchReason(errno));
}

} // namespace tarnel
