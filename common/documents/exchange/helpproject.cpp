#include "common/documents/exchange/helpproject.h"

#include "common/core/files.h"
#include "common/core/markup/rtfwriter.h"

namespace
{

const QStringList sideExtensions{ ".hpj", ".lst", ".log" }; // the compiler writes the last one

} // namespace

HelpFile::HelpFile(TypeRtf type, const QString &path, const QString &contentsTitle)
    : m_type(type)
    , m_path(path)
{
    const QString id = m_names.unique(sRtfTopicId(contentsTitle));
    write(sRtfHeader() + '\n' + sRtfFontTable() + '\n' + sRtfColorTable());
    if (m_type != TypeRtf::AideEdit) {
        write(sRtfHelpStyleSheet());
        write(sRtfHelpTopicTitle(contentsTitle, id) + "}}}");
        return;
    }
    write(sRtfHelpTopic(contentsTitle, true, id));
    m_project = "[OPTIONS]\nERRORLOG=" + withExtension(path, ".log") + "\nCONTENTS=" + id + "\n\n[FILES]\n"
        + path + "\n\n[MAP]\n";
    m_list = id + '\n';
}

QString HelpFile::addTopic(const QString &title, bool link)
{
    const QString id = m_names.unique(sRtfTopicId(title));
    if (link)
        write(sRtfHelpHotSpot(title, id));
    m_project += id + ' ' + QString::number(++m_count) + '\n';
    m_list += id + '\n';
    return id;
}

void HelpFile::startTopic(const QString &title, const QString &id, bool largeTitle, const QString &backLink,
    const QString &backLinkEnd)
{
    if (m_type == TypeRtf::AideEdit) {
        write(sRtfHelpTopic(title, largeTitle, id));
        return;
    }
    const QString typed = rtfEscape(title);
    write("\\page \\pard\\s0 {${\\footnote $ " + typed + "}}");
    write("{#{\\footnote # " + id + "}}");
    if (largeTitle)
        write("{\\plain {\\uldb {\\fs28 " + typed + "}}{\\v " + backLink + '}' + backLinkEnd + '}');
}

void HelpFile::write(const QString &lines)
{
    m_topics += lines;
    m_topics += '\n';
}

void HelpFile::endTopic()
{
    write("\\page");
}

ExportFiles HelpFile::finish()
{
    write("}");
    if (m_type != TypeRtf::AideEdit)
        return { { m_path, m_topics } };
    return { { m_path, m_topics },
        { withExtension(m_path, ".hpj"), m_project + "\n[WINDOWS]\nmain=,,0,,(192,192,192)\n\n" },
        { withExtension(m_path, ".lst"), m_list } };
}

QString helpFileNameRefusal(const QString &path)
{
    for (const QString &extension : sideExtensions)
        if (path.compare(withExtension(path, extension), Qt::CaseInsensitive) == 0)
            return "Le fichier d'aide ne peut pas s'appeler <" + fileNamePart(path)
                + "> : ce nom est celui d'un fichier qui l'accompagne. Choisissez un autre nom.";
    return {};
}

QStringList helpSideFiles(const QString &path)
{
    return { withExtension(path, ".hpj"), withExtension(path, ".lst") };
}
