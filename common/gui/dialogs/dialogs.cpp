#include "common/gui/dialogs/dialogs.h"

#include "common/core/text.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/filechooser.h"
#include "common/gui/windows/dirdlg.h"
#include "ui_saisie.h"
#include "ui_select.h"

#include <QApplication>
#include <QDialog>
#include <QRadioButton>
#include <QStyle>

namespace
{

void setQuestionIcon(QLabel *picture)
{
    QStyle *style = picture->style();
    picture->setPixmap(style->standardIcon(QStyle::SP_MessageBoxQuestion).pixmap(32));
}

bool accepted(QDialog &dialog)
{
    const DialogPause pause;
    QApplication::beep();
    return dialog.exec() == QDialog::Accepted;
}

QString ask(FileQuestion::Kind kind, const QString &proposed, const QString &title, const QString &filter,
    const QString &suffix)
{
    return Host::current().chooseFile({ kind, proposed, title, filter, suffix });
}

} // namespace

QString sGetDialogOpenFile(
    const QString &proposed, const QString &title, const QString &filter, const QString &suffix)
{
    return ask(FileQuestion::Open, proposed, title.isEmpty() ? "Sélectionnez un fichier" : title,
        filter.isEmpty() ? textOrAllFilesFilter : filter, suffix.isEmpty() ? ".txt" : suffix);
}

QString sGetDialogSaveFile(
    const QString &proposed, const QString &title, const QString &filter, const QString &suffix)
{
    return ask(FileQuestion::Save, proposed, title, filter, suffix);
}

QString sGetDialogNewFile(
    const QString &proposed, const QString &title, const QString &filter, const QString &suffix)
{
    return ask(FileQuestion::New, proposed, title, filter, suffix);
}

QString sGetDialogDirectory(const QString &prompt, const QString &start)
{
    return Host::current().chooseFolder(prompt, start);
}

std::optional<QString> GetDialogSaisie(const QString &prompt, const QString &text)
{
    // A field keeps the line ends of what is pasted into it.
    const std::optional<QString> answer = Host::current().askText(prompt, text);
    return answer ? std::optional(oneLine(*answer)) : std::nullopt;
}

std::optional<int> iGetDialogSelect(const QString &prompt, const QStringList &options, int initial)
{
    return Host::current().askChoice(prompt, options, initial);
}

QString GuiHost::chooseFile(const FileQuestion &question)
{
    const DialogPause pause;
    return runFileChooser(question, dialogParent());
}

QString GuiHost::chooseFolder(const QString &prompt, const QString &start)
{
    const DialogPause pause;
    return runFolderChooser(prompt, start, dialogParent());
}

std::optional<QString> GuiHost::askText(const QString &prompt, const QString &text)
{
    QDialog dialog(dialogParent());
    Ui::Lib_SaisieDlg ui;
    ui.setupUi(&dialog);
    setQuestionIcon(ui.Picture2);
    ui.Label->setText(shownText(prompt));
    ui.TextReponse->setText(text);
    ui.TextReponse->selectAll();
    if (!accepted(dialog))
        return {};
    return ui.TextReponse->text();
}

std::optional<int> GuiHost::askChoice(const QString &prompt, const QStringList &options, int initial)
{
    QDialog dialog(dialogParent());
    Ui::Lib_SelectDlg ui;
    ui.setupUi(&dialog);
    setQuestionIcon(ui.Picture2);
    ui.Label->setText(shownText(prompt));
    const QList<QRadioButton *> buttons{ ui.SelOptions_0, ui.SelOptions_1, ui.SelOptions_2 };
    for (int index = 0; index < buttons.size(); ++index) {
        buttons[index]->setVisible(index < options.size());
        buttons[index]->setText(options.value(index));
        buttons[index]->setChecked(index == initial);
    }
    if (!accepted(dialog))
        return {};
    for (int index = 0; index < options.size(); ++index)
        if (buttons[index]->isChecked())
            return index;
    return {};
}
