#pragma once

#include <QStringList>

class IniFile;

// The files of one kind that were read or written last, the newest first.
class RecentFiles
{
public:
    static constexpr int most = 10;

    RecentFiles() = default;
    // A list of fixed slots has no count in the settings: every slot has its key, an empty one too.
    static RecentFiles withSlots(int count);

    const QStringList &paths() const { return m_paths; }
    // Puts a path at the top; one that is there already moves up. An empty path changes nothing.
    void add(const QString &path);
    void remove(const QString &path);

    // "fichier1" (the newest) to "fichier10" and "nb_fichier" of a section: MemoFile, BiblioFile, GlossFile.
    void load(const IniFile &settings, const QString &section);
    // Applies what was added and removed here to the list as it is stored now: another running program may
    // have changed it.
    void store(IniFile &settings, const QString &section);

private:
    struct Change {
        QString path;
        bool isAdded;
    };
    void apply(const Change &change);

    QStringList m_paths;
    QList<Change> m_changes; // since the list was loaded or stored
    int m_most = most;
    bool m_counted = true;
};
