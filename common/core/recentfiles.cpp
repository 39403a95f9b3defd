#include "common/core/recentfiles.h"

#include "common/core/settings.h"
#include "common/core/text.h"

RecentFiles RecentFiles::withSlots(int count)
{
    RecentFiles files;
    files.m_most = count;
    files.m_counted = false;
    return files;
}

void RecentFiles::add(const QString &path)
{
    apply(m_changes.emplace_back(Change{ trimBlanks(path), true }));
}

void RecentFiles::remove(const QString &path)
{
    apply(m_changes.emplace_back(Change{ trimBlanks(path), false }));
}

void RecentFiles::apply(const Change &change)
{
    m_paths.removeAll(change.path);
    if (change.isAdded && !change.path.isEmpty())
        m_paths.prepend(change.path);
    while (m_paths.size() > m_most)
        m_paths.removeLast();
}

void RecentFiles::load(const IniFile &settings, const QString &section)
{
    m_paths.clear();
    m_changes.clear();
    const int count = m_counted ? std::min(settings.iGetIniInt(section, "nb_fichier", 0), m_most) : m_most;
    for (int i = count; i >= 1; --i)
        apply({ settings.sGetIniString(section, "fichier" + QString::number(i)), true });
}

void RecentFiles::store(IniFile &settings, const QString &section)
{
    RecentFiles merged = *this;
    settings.reload();
    merged.load(settings, section);
    for (const Change &change : std::exchange(m_changes, {}))
        merged.apply(change);

    const QStringList &paths = merged.paths();
    for (qsizetype i = 0; i < (m_counted ? paths.size() : m_most); ++i)
        settings.PutIniString(section, "fichier" + QString::number(i + 1), paths.value(i));
    if (m_counted)
        settings.PutIniInt(section, "nb_fichier", int(paths.size()));
}
