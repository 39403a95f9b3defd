#include "velmo/exchange/exportcontext.h"

#include <QFileInfo>

namespace velmo
{

ExportContext exportContext(Session &session, Kind kind)
{
    const QString path = session.document(kind)->path();
    ExportContext context{ .folder = QFileInfo(path).path(), .name = fileStem(path) };
    for (const Kind each : allKinds)
        if (const Document *open = session.document(each))
            context.openFiles << open->path();

    context.lastFormat = { FormatExport(session.options().formatExport), TypeRtf(session.options().typeRtf) };
    context.keepFormat = [&session](const ChosenFormat &chosen) {
        Options options = session.options();
        options.formatExport = int(chosen.format);
        options.typeRtf = int(chosen.typeRtf);
        session.setOptions(options);
    };
    context.exported = [&session](const ExportOrder &order, const QString &written) {
        if (order.format == FormatExport::Html)
            session.lastHtmlExport = written;
        else if (order.format == FormatExport::Rtf && order.typeRtf == TypeRtf::Word)
            session.lastRtfExport = written;
    };
    return context;
}

} // namespace velmo
