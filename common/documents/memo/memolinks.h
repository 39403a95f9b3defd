#pragma once

#include "common/documents/memo/memoitem.h"

#include <QHash>

// A link that counts from the memo's folder would name another file once the memo is saved elsewhere. This
// turns such links into absolute paths; all others stay as they are.
class LinkAnchor
{
public:
    explicit LinkAnchor(const QString &memoPath);

    void apply(MemoLinks &links);
    void apply(MemoItem &item);

private:
    void apply(QString &link);
    QString absolute(const QString &link) const;

    QString m_memoPath;
    QHash<QString, QString> m_known; // each link is looked for on the disk once
};
