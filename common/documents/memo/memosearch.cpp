#include "common/documents/memo/memosearch.h"

#include "common/core/text.h"

#include <QStringMatcher>
#include <algorithm>

std::vector<MemoNode *> findInMemo(const MemoDocument &memo, const QString &sought, bool ignoreCase)
{
    std::vector<MemoNode *> found;
    if (sought.isEmpty())
        return found;

    const QStringMatcher matcher(
        withTypedSigns(sought), ignoreCase ? Qt::CaseInsensitive : Qt::CaseSensitive);
    const auto holds = [&](const QString &text) { return matcher.indexIn(withTypedSigns(text)) >= 0; };
    for (MemoNode *node = memo.root(); node; node = MemoDocument::next(node)) {
        const MemoItem &item = node->item();
        if (holds(item.nom) || std::any_of(item.motsCles.begin(), item.motsCles.end(), holds)
            || (item.feuille && (holds(item.auteur) || holds(item.reference) || holds(item.texte.text()))))
            found.push_back(node);
    }
    return found;
}
