#pragma once

#include "tarnel/core/media/inspection.h"

#include <QStringList>
#include <map>
#include <set>

namespace tarnel
{

class Base;

// Takes the files that a memo's sheets link to into the default theme of a Document, each once.
class LinkedFiles
{
public:
    LinkedFiles(Base &base, RecordId document, const QString &memoPath, const DurationReader &filmDuration);

    // The reference that leads to this file, `stored` being its path as the memo has it. A missing file gets
    // no element, and a title that no other file has.
    Result<QString> cite(Domain domain, const QString &stored);

    const QStringList &missing() const { return m_missing; }

private:
    using Key = std::pair<Domain, QString>;

    Result<QString> titleFor(Domain domain, const QString &stored);
    Result<QString> freeTitle(Domain domain, std::optional<RecordId> theme, const QString &path);
    Outcome addElement(Domain domain, const QString &path, const QString &title);

    Base &m_base;
    RecordId m_document;
    QString m_memoPath;
    DurationReader m_filmDuration;
    std::map<Key, QString> m_titles; // by stored path
    std::set<Key> m_givenTitles;
    std::map<Key, int> m_lastNumbers; // by plain title, so that the n-th equal one costs no n look-ups
    QStringList m_missing;
};

} // namespace tarnel
