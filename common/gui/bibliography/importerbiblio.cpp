#include "common/gui/bibliography/importerbiblio.h"

#include "common/core/host.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "ui_importerbiblio.h"

#include <QCheckBox>
#include <QDialog>
#include <QLineEdit>
#include <algorithm>

namespace
{

const QString helpTopic = "Importation Bibliographie";

// A field that was merely full would ignore the keys, even when it shows nothing but a blank.
void keepLastTyped(QLineEdit &field)
{
    QObject::connect(&field, &QLineEdit::textEdited, &field, [&field](const QString &text) {
        field.setText(text.mid(std::max(field.cursorPosition() - 1, 0), 1));
    });
}

class ImporterBiblio : public QDialog
{
public:
    using Import = std::function<bool(const QString &, const SeparatedImport &)>;

    explicit ImporterBiblio(const SeparatedColumns &columns);

    void runImport(const Import &import);
    void runExport(const BiblioSource &source, const BiblioExportContext &context);

private:
    void addCheckBox(int position);
    void run(QWidget *themeField, const std::function<void()> &command);
    bool refuses(const QString &refusal, QWidget *field);
    void importFile(const Import &import);
    void exportTheme(const BiblioSource &source, const BiblioExportContext &context);

    SeparatedColumns m_columns; // as they are ticked now
    Ui::ImporterBiblio m_ui;
};

ImporterBiblio::ImporterBiblio(const SeparatedColumns &columns)
    : QDialog(dialogParent())
    , m_columns(columns)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image1, "convert");
    makePale(*m_ui.ListeTheme);
    setHelpTopic(this, helpTopic, "ImportExportMemo");
    connect(m_ui.CommAide, &QPushButton::clicked, this, [] { AfficheAide(helpTopic); });
    keepLastTyped(*m_ui.MaskedEditSeparateur);
    for (int position = 0; position < int(columns.size()); ++position)
        addCheckBox(position);

    QWidget *previous = m_ui.ListeTheme;
    for (QWidget *box : m_ui.ZoneImport->findChildren<QCheckBox *>())
        setTabOrder(std::exchange(previous, box), box);
}

void ImporterBiblio::addCheckBox(int position)
{
    constexpr int rows = 6;
    SeparatedColumn &column = m_columns[size_t(position)];
    auto *number = new QLabel(QString::number(position + 1), m_ui.ZoneImport);
    number->setObjectName("Position_" + QString::number(position));
    number->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    auto *box = new QCheckBox(column.caption, m_ui.ZoneImport);
    box->setObjectName(column.checkBox);
    box->setChecked(column.isTicked);
    connect(box, &QCheckBox::toggled, this, [&column](bool ticked) { column.isTicked = ticked; });

    const int row = position % rows, left = position / rows * 2;
    m_ui.columns->addWidget(number, row, left);
    m_ui.columns->addWidget(box, row, left + 1);
    m_ui.columns->setColumnStretch(left + 1, 1);
}

void ImporterBiblio::runImport(const Import &import)
{
    run(m_ui.TextTheme, [&] { importFile(import); });
}

void ImporterBiblio::runExport(const BiblioSource &source, const BiblioExportContext &context)
{
    const Result<QStringList> themes = source.themes();
    if (!themes)
        return ErrorReport(themes.reason());
    applyWording(*this, context.wording);
    setWindowTitle("Exporter des références bibliographiques");
    m_ui.ZoneImport->setTitle(" Liste des items à exporter ");
    m_ui.ListeTheme->addItems(*themes);
    m_ui.ListeTheme->show();
    m_ui.TextTheme->hide();
    m_ui.Importer->setText("Exporter");
    run(m_ui.ListeTheme, [&] { exportTheme(source, context); });
}

void ImporterBiblio::run(QWidget *themeField, const std::function<void()> &command)
{
    connect(m_ui.Importer, &QPushButton::clicked, this, command);
    m_ui.LabelTheme->setBuddy(themeField);
    themeField->setFocus();
    exec();
}

bool ImporterBiblio::refuses(const QString &refusal, QWidget *field)
{
    if (refusal.isEmpty())
        return false;
    InfoMessage(refusal);
    field->setFocus();
    return true;
}

void ImporterBiblio::importFile(const Import &import)
{
    const SeparatedImport options{ tickedFields(m_columns, &SeparatedColumn::imported),
        m_ui.MaskedEditSeparateur->text(), m_ui.TextTheme->text() };
    if (refuses(separatorRefusal(options.separator), m_ui.MaskedEditSeparateur)
        || refuses(importThemeRefusal(options.theme), m_ui.TextTheme))
        return;
    const QString path = sGetDialogOpenFile(
        "Fichier.txt", "Importer un fichier Bibliographie", textOrAllFilesFilter, ".txt");
    if (!path.isEmpty() && import(path, options))
        accept();
}

void ImporterBiblio::exportTheme(const BiblioSource &source, const BiblioExportContext &context)
{
    const QString separator = m_ui.MaskedEditSeparateur->text();
    if (refuses(separatorRefusal(separator), m_ui.MaskedEditSeparateur)
        || refuses(source.refusal(), m_ui.ListeTheme))
        return;
    const QString theme = m_ui.ListeTheme->currentText();
    const auto references = whileWaiting(biblioExportText, [&] { return source.referencesOfTheme(theme); });
    if (!references)
        return ErrorReport(biblioExportFailure, references.reason());
    exportFile(context.files,
        { .title = "Exportation d'un thème de la Bibliographie.",
            .proposed = fileNameOf(theme) + ".txt",
            .busyText = biblioExportText,
            .failureText = biblioExportFailure,
            .content =
                [&, fields = tickedFields(m_columns, &SeparatedColumn::exported)](const QString &path) {
                    return ExportFiles{ { path,
                        ExporteReferencesSeparees(
                            *references, fields, separator, context.style.references) } };
                } },
        this);
}

} // namespace

SeparatedFields tickedFields(
    const SeparatedColumns &columns, QString ReferenceBiblio::*SeparatedColumn::*direction)
{
    SeparatedFields fields;
    for (const SeparatedColumn &column : columns)
        if (column.isTicked)
            fields.push_back(column.*direction);
    return fields;
}

void showSeparatedImport(const SeparatedColumns &columns, const ImporterBiblio::Import &import)
{
    ImporterBiblio(columns).runImport(import);
}

void showSeparatedExport(const BiblioSource &source, const BiblioExportContext &context)
{
    ImporterBiblio(context.columns).runExport(source, context);
}
