#pragma once

#include "common/documents/memo/memoitem.h"

#include <QHash>

// Absolute links still lead to the original after a folder was copied. A link into the memo's own folder then
// means the file that was copied with the memo. One that leads out of that folder was chosen to: it is stored
// with a mark, and leads there from wherever the memo stands.
QString storedLink(const QString &link, const QString &memoPath);
// The original's folder is known by its memo, which bears this one's name, or the name that the file still
// holds when the copy was renamed.
QString loadedLink(const QString &stored, const QString &memoPath, const QString &storedName);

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
