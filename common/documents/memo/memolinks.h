#pragma once

#include "common/documents/memo/memoitem.h"

#include <QHash>

// Absolute links still lead to the original after a folder was copied. This is the file that was copied with
// the memo, if there is one: the original's folder, or one above the linked file's, holds a memo of this
// name.
QString copiedWithMemo(const QString &link, const QString &memoPath);
// A chosen link as the memo keeps it. One that leads to the original counts from the memo's folder, which
// tells it from those that came with the copy.
QString storedLink(const QString &link, const QString &memoPath);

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
