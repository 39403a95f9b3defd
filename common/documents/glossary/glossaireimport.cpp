#include "common/documents/glossary/glossaireimport.h"

#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"

namespace
{

// Calls visit(line) for each line of the text; an end of line behind the last one starts no further line.
template <class Visit> void forEachLine(const QString &text, Visit visit)
{
    for (qsizetype from = 0; from < text.size();) {
        auto to = text.indexOf('\n', from);
        if (to < 0)
            to = text.size();
        visit(QStringView(text).mid(from, to - from));
        from = to + 1;
    }
}

// A tab stands before a line that must arrive as it is: an empty one, or one with blanks at its ends.
QStringView definitionLine(QStringView line)
{
    if (line.startsWith('\t'))
        return line.mid(1);
    const QStringView trimmed = trimBlanks(line);
    return trimmed.startsWith('\t') ? trimmed.mid(1) : trimmed;
}

class BlockReader
{
public:
    void read(QStringView line)
    {
        if (trimBlanks(line).isEmpty())
            endBlock(true);
        else if (m_mot.isEmpty())
            m_mot = line.trimmed().toString(); // blocks begin at a line that shows something
        else {
            if (m_hasDefinition)
                m_definition += ' ';
            m_hasDefinition = true;
            m_definition += definitionLine(line);
        }
    }

    ImportedGlossaire finish()
    {
        endBlock(false);
        return std::move(m_result);
    }

private:
    void endBlock(bool emptyLineFollows)
    {
        if (m_mot.isEmpty())
            return;
        if (!m_hasDefinition && emptyLineFollows) {
            m_sujet = m_mot;
            m_result.sujets << m_sujet;
        } else {
            m_result.termes.push_back(
                { m_mot, QString(m_definition.constData(), m_definition.size()), m_sujet });
        }
        m_mot.clear();
        m_definition.resize(0);
        m_hasDefinition = false;
    }

    ImportedGlossaire m_result;
    QString m_sujet = rubriqueDivers;
    QString m_mot;
    QString m_definition; // grows once for all: each term gets a copy of its own length
    bool m_hasDefinition = false;
};

} // namespace

ImportedGlossaire parseTermeBlocks(const QString &text)
{
    BlockReader reader;
    forEachLine(text, [&](QStringView line) { reader.read(line); });
    return reader.finish();
}

ImportedGlossaire parseColonTermes(const QString &sujet, const QString &text)
{
    ImportedGlossaire result{ {}, { trimBlanks(sujet) } };
    QString mot, definition;
    const auto endTerme = [&] {
        if (!mot.isEmpty())
            result.termes.push_back({ mot, definition, result.sujets.first() });
    };
    forEachLine(text, [&](QStringView untrimmed) {
        const QStringView line = trimBlanks(untrimmed);
        const auto colon = line.indexOf(':');
        // A French colon has a no-break blank before it, which trimBlanks() would keep.
        const QStringView terme = line.first(qMax(colon, 0)).trimmed();
        if (!terme.isEmpty()) {
            endTerme();
            mot = terme.toString();
            definition = trimBlanks(line.mid(colon + 1)).toString();
        } else if (!line.isEmpty()) {
            if (!definition.isEmpty())
                definition += ' ';
            definition += line;
        }
    });
    endTerme();
    return result;
}

QString colonImportRefusal(const QString &sujet)
{
    return trimBlanks(sujet).isEmpty()
        ? "Vous devez saisir un sujet. Car celui-ci n'est pas détecter dans le fichier importé"
        : QString();
}

Result<ImportedGlossaire> ImporteGlossaireLignesBlanches(const QString &source)
{
    const auto text
        = readImportedText(source, "Erreur de lecture ou d'analyse du fichier, importation interrompue");
    if (!text)
        return Result<ImportedGlossaire>::failed(text.reason());
    return parseTermeBlocks(*text);
}

Result<ImportedGlossaire> ImporteGlossaireDeuxPoints(const QString &sujet, const QString &source)
{
    const auto text
        = readImportedText(source, "Erreur de lecture ou de traitement des données, importation interrompue");
    if (!text)
        return Result<ImportedGlossaire>::failed(text.reason());
    return parseColonTermes(sujet, *text);
}
