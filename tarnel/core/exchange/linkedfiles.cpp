#include "tarnel/core/exchange/linkedfiles.h"

#include "common/core/files.h"
#include "tarnel/core/references/reference.h"
#include "tarnel/database/base.h"

#include <QDir>

namespace tarnel
{

namespace
{

// Square brackets would end the reference that cites the title.
QString citableTitle(const QString &path)
{
    const QString title = proposedTitle(path).replace('[', '(').replace(']', ')').trimmed();
    return title.isEmpty() ? "sans titre" : title;
}

} // namespace

LinkedFiles::LinkedFiles(
    Base &base, RecordId document, const QString &memoPath, const DurationReader &filmDuration)
    : m_base(base)
    , m_document(document)
    , m_memoPath(memoPath)
    , m_filmDuration(filmDuration)
{
}

Result<QString> LinkedFiles::cite(Domain domain, const QString &stored)
{
    QString &title = m_titles[{ domain, stored }];
    if (title.isEmpty()) {
        const Result<QString> found = titleFor(domain, stored);
        if (!found)
            return found;
        title = *found;
    }
    return mediaReferenceText(domain, defaultTheme, title);
}

Result<QString> LinkedFiles::titleFor(Domain domain, const QString &stored)
{
    const QString found = findStoredFile(stored, m_memoPath);
    const QString path = found.isEmpty() ? stored : QDir::cleanPath(found);
    const Found theme = m_base.themes().find(m_document, domain, defaultTheme);
    if (!theme)
        return Result<QString>::failed(theme.reason());

    const Found known = *theme ? m_base.media(domain).findByPath(**theme, path) : Found(std::nullopt);
    if (!known)
        return Result<QString>::failed(known.reason());
    if (*known) {
        const Result<MediaElement> element = m_base.media(domain).get(**known);
        return element ? element->libelle : Result<QString>::failed(element.reason());
    }

    const Result<QString> title = freeTitle(domain, *theme, path);
    if (!title)
        return title;
    if (found.isEmpty()) {
        m_missing << stored;
        return title;
    }
    const Outcome added = addElement(domain, path, *title);
    return added ? title : Result<QString>::failed(added.reason());
}

Result<QString> LinkedFiles::freeTitle(Domain domain, std::optional<RecordId> theme, const QString &path)
{
    const QString plain = citableTitle(path);
    for (int &number = m_lastNumbers[{ domain, plain }];;) {
        const QString title = ++number == 1 ? plain : plain + '_' + QString::number(number);
        const Found holder = theme ? m_base.elements(domain).find(*theme, title) : Found(std::nullopt);
        if (!holder)
            return Result<QString>::failed(holder.reason());
        if (!*holder && m_givenTitles.insert({ domain, title }).second)
            return title;
    }
}

Outcome LinkedFiles::addElement(Domain domain, const QString &path, const QString &title)
{
    const Result<AddedLabel> theme = m_base.themes().add(m_document, domain, defaultTheme);
    if (!theme)
        return Outcome::failed(theme.reason());
    MediaElement element = elementOfFile(domain, path, m_filmDuration);
    element.document = m_document;
    element.theme = theme->id;
    element.libelle = title;
    const Result<RecordId> added = m_base.media(domain).add(element);
    return added ? Outcome::done() : Outcome::failed(added.reason());
}

} // namespace tarnel
