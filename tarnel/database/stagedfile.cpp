#include "tarnel/database/stagedfile.h"

#include "common/core/files.h"

#include <QFile>
#include <QUuid>
#include <cerrno>
#include <cstdio>

namespace tarnel
{

StagedFile::StagedFile(const QString &target, const QString &source)
    : m_target(target)
    , m_path(target + '.' + QUuid::createUuid().toString(QUuid::Id128).left(8))
{
    // Whatever writes the file keeps the mode that it finds. A failure comes again when it is written.
    const QFile::Permissions owner = QFile::ReadOwner | QFile::WriteOwner;
    std::ignore = QFile(m_path).open(QFile::WriteOnly | QFile::NewOnly, QFile::permissions(source) | owner);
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
