#pragma once

#include "common/documents/memo/memoitem.h"

#include <QHash>

// A memo's glossary and bibliography follow its folder when that is copied, moved or renamed, and lead to the
// chosen file when the memo goes alone. So a link is stored as the memo's folder, a mark that changes nothing
// for any reader of the path, and the way from there. This looks at no other folder than the memo's.
QString storedLink(const QString &link, const QString &memoPath);
// The link to the file that is there now. It stays as it was stored when there is none: the file may come
// back.
QString loadedLink(const QString &stored, const QString &memoPath);
// The whole path that a link names, by its text alone.
QString absoluteLink(const QString &link, const QString &memoPath);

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

    QString m_memoPath;
    QHash<QString, QString> m_known; // each link is looked for on the disk once
};
