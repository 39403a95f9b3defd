#include "common/gui/windows/dirdlg.h"

#include "common/core/desktop/volumes.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/dialogs/fileicons.h"
#include "common/gui/widgets/palelist.h"
#include "ui_dirdlg.h"

#include <QApplication>
#include <QDialog>
#include <QFileSystemModel>
#include <QStyle>

namespace
{

QString withFinalSlash(const QString &folder)
{
    return folder.endsWith('/') ? folder : folder + '/';
}

class Lib_DirDlg : public QDialog
{
public:
    Lib_DirDlg(const QString &prompt, const QString &start, QWidget *parent);

    QString openFolder() const { return m_folder; }
    QString answer() const;

private:
    void listVolumes();
    void chooseVolume(int index);
    void open(const QString &folder);
    void revealOnceListed(const QString &parentFolder);

    Ui::Lib_DirDlg m_ui;
    FileIcons m_icons;
    QFileSystemModel m_folders;
    QString m_folder;
    int m_volume = 0;
};

Lib_DirDlg::Lib_DirDlg(const QString &prompt, const QString &start, QWidget *parent)
    : QDialog(parent)
{
    m_ui.setupUi(this);
    if (!prompt.isEmpty())
        m_ui.PanelMessage->setText(prompt);

    QTreeView *list = m_ui.ListeRepertoire;
    makePale(*list);
    m_folders.setIconProvider(&m_icons);
    m_folders.setFilter(QDir::AllDirs | QDir::NoDotAndDotDot);
    m_folders.setRootPath("/");
    list->setModel(&m_folders);
    for (int column = 1; column < m_folders.columnCount(); ++column)
        list->hideColumn(column);

    listVolumes();
    open(start);
    m_ui.TextRepertoire->setText(start);

    connect(m_ui.Lecteurs, &QComboBox::currentIndexChanged, this, &Lib_DirDlg::chooseVolume);
    connect(&m_folders, &QFileSystemModel::directoryLoaded, this, &Lib_DirDlg::revealOnceListed,
        Qt::QueuedConnection);
    connect(list->selectionModel(), &QItemSelectionModel::selectionChanged, this,
        [this](const QItemSelection &selected) {
            if (selected.isEmpty())
                return;
            m_folder = m_folders.filePath(selected.first().topLeft());
            m_ui.TextRepertoire->setText(withFinalSlash(m_folder));
        });
}

void Lib_DirDlg::listVolumes()
{
    for (const Volume &volume : mountedVolumes()) {
        const auto picture
            = volume.type == DriveType::CdRom ? QStyle::SP_DriveCDIcon : QStyle::SP_DriveHDIcon;
        const QString label = volume.label.isEmpty() ? QString() : " [" + volume.label + "]";
        m_ui.Lecteurs->addItem(style()->standardIcon(picture), volume.root + label, volume.root);
    }
}

void Lib_DirDlg::chooseVolume(int index)
{
    if (index == m_volume)
        return;
    const QString root = m_ui.Lecteurs->itemData(index).toString();
    if (!QDir(root).isReadable()) {
        ErrorReport("Positionnement impossible sur le lecteur : " + root);
        m_ui.Lecteurs->setCurrentIndex(m_volume);
        return;
    }
    open(root);
    m_ui.TextRepertoire->setText(withFinalSlash(root));
}

void Lib_DirDlg::open(const QString &folder)
{
    const auto rootOf
        = [this](int index) { return withFinalSlash(m_ui.Lecteurs->itemData(index).toString()); };
    m_folder = folder;
    m_volume = 0;
    for (int index = 1; index < m_ui.Lecteurs->count(); ++index)
        if (withFinalSlash(folder).startsWith(rootOf(index))
            && rootOf(index).size() > rootOf(m_volume).size())
            m_volume = index;
    m_ui.Lecteurs->setCurrentIndex(m_volume);

    QTreeView *list = m_ui.ListeRepertoire;
    const QModelIndex shown = m_folders.index(folder);
    list->setRootIndex(m_folders.index(rootOf(m_volume)));
    list->setCurrentIndex(shown);
    list->expand(shown);
    list->scrollTo(shown);
}

// Folders are listed in the background, and those that arrive push the open one out of sight.
void Lib_DirDlg::revealOnceListed(const QString &parentFolder)
{
    if (m_folder.startsWith(withFinalSlash(parentFolder)))
        m_ui.ListeRepertoire->scrollTo(m_folders.index(m_folder), QAbstractItemView::PositionAtCenter);
}

// A name without a path is a folder within the open one.
QString Lib_DirDlg::answer() const
{
    const QString typed = trimBlanks(m_ui.TextRepertoire->text());
    if (typed == "~" || typed.startsWith("~/"))
        return QDir::homePath() + typed.mid(1);
    return typed.isEmpty() ? typed : QDir(m_folder).absoluteFilePath(typed);
}

} // namespace

QString runFolderChooser(const QString &prompt, const QString &start, QWidget *parent)
{
    static QString lastFolder;
    QString folder = QDir::homePath();
    for (const QString &candidate : { lastFolder, start })
        if (QFileInfo(candidate).isDir())
            folder = QDir(candidate).absolutePath();

    Lib_DirDlg dialog(prompt, folder, parent);
    QApplication::beep();
    const bool accepted = dialog.exec() == QDialog::Accepted;
    lastFolder = dialog.openFolder();
    return accepted ? dialog.answer() : QString();
}
