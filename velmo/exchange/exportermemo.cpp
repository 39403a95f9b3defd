#include "velmo/exchange/exportermemo.h"

#include "common/core/host.h"
#include "common/documents/memo/memoexport.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/htmloptions.h"
#include "ui_exportermemo.h"
#include "velmo/exchange/exportcontext.h"

#include <QDialog>
#include <optional>

namespace velmo
{

namespace
{

const QString memoExportTopic = "Exportation Zozi";

class ExporterMemo : public QDialog
{
public:
    explicit ExporterMemo(Session &session);

private:
    void exportMemoAs(const MemoExportOptions &options);

    Session &m_session;
    Ui::ExporterMemo m_ui;
    std::optional<FormatChoice> m_format;
};

ExporterMemo::ExporterMemo(Session &session)
    : QDialog(dialogParent())
    , m_session(session)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image2, "memo");
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, memoExportTopic, "ImportExportMemo");
    m_format.emplace(*this, exportContext(session, Kind::Memo));
    m_ui.Exporter->setFocus();
    connect(m_ui.Exporter, &QAbstractButton::clicked, this, [this] {
        exportMemoAs({ m_format->format(), m_format->typeRtf() });
    });
    connect(m_ui.CommAide, &QAbstractButton::clicked, this, [] { AfficheAide(memoExportTopic); });
}

QString busyText(const MemoExportOptions &options)
{
    switch (options.format) {
    case FormatExport::Texte:
        return "Exportation d'un arbre Zozi au format TXT en cours...";
    case FormatExport::Html:
        return "Exportation d'un arbre Zozi au format HTML en cours...";
    case FormatExport::Rtf:
        break;
    }
    switch (options.typeRtf) {
    case TypeRtf::Word:
        return "Exportation d'un arbre Zozi au format RTF pour Word 6.x, en cours...";
    case TypeRtf::AideEdit:
        return "Exportation d'un arbre Zozi au format RTF pour AideEdit 4.x, en cours...";
    case TypeRtf::ForeHelp:
        break;
    }
    return "Exportation d'un arbre Zozi au format RTF pour ForeHelp 1.0, en cours...";
}

QString failureText(FormatExport format)
{
    switch (format) {
    case FormatExport::Texte:
        return "Erreur d'écriture des données, exportation impossible";
    case FormatExport::Html:
        return "Erreur d'écriture des données dans le fichier <%1> ,exportation impossible";
    case FormatExport::Rtf:
        break;
    }
    return "Erreur de récupération des données, exportation impossible";
}

void ExporterMemo::exportMemoAs(const MemoExportOptions &options)
{
    const MemoDocument &memo = *m_session.memo();
    const bool isHelp = options.format == FormatExport::Rtf && options.typeRtf != TypeRtf::Word;
    exportFile(exportContext(m_session, Kind::Memo),
        { .format = options.format,
            .typeRtf = options.typeRtf,
            .title = "Exporter une Base Zozi",
            .proposed = exportName(memo.path(), exportExtension(options.format)),
            .busyText = busyText(options),
            .failureText = failureText(options.format),
            .fileFailureText = isHelp ? helpFileFailure : QString(),
            .content = [&options, content = memo.content(), html = currentHtmlOptions()](
                           const QString &path) { return exportMemo(content, options, html, path); } },
        this);
}

} // namespace

void showMemoExport(Session &session)
{
    if (const QString refusal = memoExportRefusal(*session.memo()); !refusal.isEmpty())
        return InfoMessage(refusal);
    ExporterMemo(session).exec();
}

} // namespace velmo
