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
    const QString added = trimBlanks(path);
    if (added.isEmpty())
        return;
    m_paths.removeAll(added);
    m_paths.prepend(added);
    while (m_paths.size() > m_most)
        m_paths.removeLast();
}

void RecentFiles::remove(const QString &path)
{
    m_paths.removeAll(trimBlanks(path));
}

void RecentFiles::load(const IniFile &settings, const QString &section)
{
    m_paths.clear();
    const int count = m_counted ? std::min(settings.iGetIniInt(section, "nb_fichier", 0), m_most) : m_most;
    for (int i = count; i >= 1; --i)
        add(settings.sGetIniString(section, "fichier" + QString::number(i)));
}

void RecentFiles::store(IniFile &settings, const QString &section) const
{
    for (qsizetype i = 0; i < (m_counted ? m_paths.size() : m_most); ++i)
        settings.PutIniString(section, "fichier" + QString::number(i + 1), m_paths.value(i));
    if (m_counted)
        settings.PutIniInt(section, "nb_fichier", int(m_paths.size()));
}
