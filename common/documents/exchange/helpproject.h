#pragma once

#include "common/core/markup/uniquenames.h"
#include "common/documents/exchange/exchangefile.h"

// The input of a Windows help compiler: a topic file that begins with a contents topic of links and, for
// AideEdit, a project file (.hpj) and a list of the topics (.lst) beside it.
//
// Add the topics that the contents lists and end it, then start, fill and end one topic after another. An
// export that lists no topics writes its content right away.
class HelpFile
{
public:
    // `path` is the topic file's, which the project names. Other types than AideEdit have no project.
    HelpFile(TypeRtf type, const QString &path, const QString &contentsTitle);

    // A link in the contents and, in the project, its place in the map. Returns the topic's id,
    // which is its own even when two titles are alike. Without a link the topic is in the project only.
    QString addTopic(const QString &title, bool link = true);

    // `backLink`, for ForeHelp: the id that a large title leads back to, empty for no title.
    void startTopic(const QString &title, const QString &id, bool largeTitle, const QString &backLink,
        const QString &backLinkEnd = "\\par");
    void write(const QString &lines);
    void endTopic();

    ExportFiles finish();

private:
    TypeRtf m_type;
    QString m_path;
    UniqueNames m_names;
    QString m_topics, m_project, m_list;
    int m_count = 0;
};

// Why a topic file cannot have this name, or nothing. Ask before exporting for AideEdit.
QString helpFileNameRefusal(const QString &path);
// The project and the list that are written beside the file.
QStringList helpSideFiles(const QString &path);
