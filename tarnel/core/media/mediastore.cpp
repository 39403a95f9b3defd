#include "tarnel/core/media/mediastore.h"

#include "common/core/text.h"
#include "tarnel/database/base.h"

#include <QFileInfo>

namespace tarnel
{

QString typedPath(const QString &text)
{
    return QFileInfo(text).isFile() ? text : trimBlanks(text);
}

Result<bool> isTitleTaken(Base &base, Domain domain, const MediaElement &element, const QString &theme)
{
    const Found themeRow = base.themes().find(element.document, domain, theme);
    if (!themeRow)
        return Result<bool>::failed(themeRow.reason());
    if (!*themeRow)
        return false;
    const Found namesake = base.elements(domain).find(**themeRow, element.libelle, element.id);
    if (!namesake)
        return Result<bool>::failed(namesake.reason());
    return namesake->has_value();
}

bool hasPath(Base &base, Domain domain, RecordId id, const QString &path)
{
    const Result<MediaElement> stored = base.media(domain).get(id);
    return stored && stored->path == path;
}

Result<RecordId> storeElement(Base &base, Domain domain, MediaElement element, const QString &theme)
{
    return base.transaction([&]() -> Result<RecordId> {
        const Result<AddedLabel> themeRow = base.themes().add(element.document, domain, theme);
        if (!themeRow)
            return Result<RecordId>::failed(themeRow.reason());
        element.theme = themeRow->id;
        return addOrUpdate(base.media(domain), element);
    });
}

} // namespace tarnel
