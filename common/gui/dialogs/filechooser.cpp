#include "common/gui/dialogs/filechooser.h"

#include "common/gui/dialogs/fileicons.h"

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QHeaderView>
#include <QLineEdit>
#include <QListView>
#include <QMimeDatabase>
#include <QRegularExpression>
#include <QSplitter>
#include <QStandardPaths>
#include <QStringList>
#include <QTreeView>
#include <QUrl>

namespace
{

// Where the next chooser starts when nothing else is proposed.
QString lastFolder;

struct Filter {
    QString label;
    QStringList patterns;
};

QList<Filter> filtersOf(const QString &text)
{
    QList<Filter> filters;
    const QStringList parts = text.split('|');
    for (qsizetype at = 0; at + 1 < parts.size(); at += 2) {
        QStringList patterns = parts[at + 1].split(';', Qt::SkipEmptyParts);
        for (QString &pattern : patterns)
            pattern
                = pattern.trimmed() == "*.*" ? "*" : pattern.trimmed(); // files without a dot are files too
        filters << Filter{ parts[at].trimmed(), patterns };
    }
    return filters;
}

// "mmo" of "*.MMO"; nothing of "*".
QString suffixOf(const Filter &filter)
{
    const QString first = filter.patterns.value(0);
    return first.startsWith("*.") && !first.mid(2).contains('*') ? first.mid(2) : QString();
}

// The place of the first filter that lists such a file; 0 when none does.
qsizetype filterShowing(const QList<Filter> &filters, const QString &fileName)
{
    const auto shows = [&](const Filter &filter) { return QDir::match(filter.patterns, fileName); };
    const auto found = std::ranges::find_if(filters, shows);
    return found == filters.end() ? 0 : found - filters.begin();
}

QString startFolder(const QString &proposed)
{
    const QFileInfo file(proposed);
    if (!proposed.isEmpty() && file.isAbsolute()) {
        if (file.isDir())
            return file.absoluteFilePath();
        if (file.dir().exists())
            return file.absolutePath();
    }
    if (!lastFolder.isEmpty() && QFileInfo(lastFolder).isDir())
        return lastFolder;
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QFileInfo(documents).isDir() ? documents : QDir::homePath();
}

// The name in `folder` that differs from `name` in letter case only, or nothing.
QString sameNameIn(const QDir &folder, const QString &name)
{
    for (const QString &entry : folder.entryList(QDir::Files | QDir::Hidden))
        if (entry.compare(name, Qt::CaseInsensitive) == 0)
            return entry;
    return {};
}

class FileChooser : public QFileDialog
{
public:
    FileChooser(const FileQuestion &question, FileIcons &icons, QWidget *parent);

protected:
    void accept() override;

private:
    void showEverything();
    void complete(QLineEdit &name);

    bool hasSuffix(const QString &name) const;

    FileQuestion::Kind m_kind;
    QString m_suffix;
};

FileChooser::FileChooser(const FileQuestion &question, FileIcons &icons, QWidget *parent)
    : QFileDialog(parent, question.title)
    , m_kind(question.kind)
{
    setObjectName("QFileDialog");
    setOption(DontUseNativeDialog);
    setIconProvider(&icons);
    setOption(HideNameFilterDetails); // the labels name their patterns themselves
    setFileMode(m_kind == FileQuestion::Open ? ExistingFile : AnyFile);
    setAcceptMode(m_kind == FileQuestion::Open ? AcceptOpen : AcceptSave);

    const QList<Filter> filters = filtersOf(question.filter);
    QStringList names;
    for (const Filter &filter : filters)
        names << filter.label + " (" + filter.patterns.join(' ') + ')';
    setNameFilters(names);
    const QString suffix = question.suffix.startsWith('.') ? question.suffix.mid(1) : question.suffix;
    m_suffix = suffix;
    connect(this, &QFileDialog::filterSelected, this, [=, this](const QString &label) {
        const auto chosen = std::ranges::find(filters, label, &Filter::label);
        const QString own = chosen == filters.end() ? QString() : suffixOf(*chosen);
        m_suffix = own.isEmpty() ? suffix : own;
    });

    showEverything();
    setDirectory(startFolder(question.proposed));
    if (m_kind == FileQuestion::Open && question.proposed.isEmpty() && !names.isEmpty())
        selectNameFilter(names.last()); // the first would hide a photo among files of other kinds
    const QFileInfo proposed(question.proposed);
    if (question.proposed.isEmpty() || proposed.isDir())
        return;
    if (m_kind == FileQuestion::Open)
        selectNameFilter(names.value(filterShowing(filters, proposed.fileName())));
    selectFile(proposed.fileName());
}

// Qt lays its dialog out for shorter words than the French ones.
void FileChooser::showEverything()
{
    QList<QUrl> places = sidebarUrls();
    const QUrl documents
        = QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation));
    if (!places.contains(documents) && QFileInfo(documents.toLocalFile()).isDir())
        places << documents;
    setSidebarUrls(places);
    resize(820, 500);
    if (auto *splitter = findChild<QSplitter *>())
        splitter->setSizes({ 150, 650 });
    if (auto *files = findChild<QTreeView *>("treeView")) {
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        files->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    }
}

// Whether what follows the last dot names a kind of file: one of those asked for, or one that the desktop
// knows.
bool FileChooser::hasSuffix(const QString &name) const
{
    const QString suffix = QFileInfo(name).suffix();
    static const QRegularExpression word("^[a-z][a-z0-9]*$", QRegularExpression::CaseInsensitiveOption);
    if (!word.match(suffix).hasMatch())
        return false;
    return suffix.compare(m_suffix, Qt::CaseInsensitive) == 0
        || nameFilters().join(' ').contains("*." + suffix, Qt::CaseInsensitive)
        || !QMimeDatabase().mimeTypeForFile(name, QMimeDatabase::MatchExtension).isDefault();
}

// Gives the name its suffix; Qt's own way of it keeps files without a suffix from opening, and leaves
// "Notes du 3.12" as it is. On a system that tells "NOTES.MMO" from "notes.mmo" a user who types one means
// the other when it is there.
void FileChooser::complete(QLineEdit &name)
{
    const QString typed = name.text().trimmed();
    const bool isAtHome = typed.startsWith("~/");
    const QFileInfo file(directory(), isAtHome ? QDir::homePath() + typed.mid(1) : typed);
    const bool isAtOtherHome = typed.startsWith('~') && !isAtHome; // "~marie/Cours", which only Qt can find
    if (file.fileName().isEmpty() || isAtOtherHome || file.exists())
        return;
    QString complete = file.fileName();
    if (m_kind != FileQuestion::Open)
        complete.replace('"', '\''); // Qt takes quotes for a list of names, and keeps only the first
    if (!m_suffix.isEmpty() && !hasSuffix(complete))
        complete += (complete.endsWith('.') ? "" : ".") + m_suffix;
    if (const QString there = sameNameIn(file.dir(), complete); !there.isEmpty())
        complete = there;
    else if (m_kind == FileQuestion::Open)
        return;
    name.setText(typed.left(typed.size() - file.fileName().size()) + complete);
}

void FileChooser::accept()
{
    if (auto *name = findChild<QLineEdit *>("fileNameEdit")) {
        complete(*name);
        // While a path is typed Qt selects the folders on its way, and would open the last one, not the file.
        auto *list = findChild<QListView *>("listView");
        if (list && QFileInfo(directory(), name->text()).isFile())
            list->clearSelection();
    }
    const QStringList files = selectedFiles();
    if (m_kind == FileQuestion::New && files.size() == 1 && !QFileInfo::exists(files.first())
        && !confirmed(
            "Ce fichier n'existe pas, voulez-vous le créer : " + QFileInfo(files.first()).fileName() + " ?"))
        return;
    QFileDialog::accept();
}

} // namespace

QString runFileChooser(const FileQuestion &question, QWidget *parent)
{
    FileIcons icons; // outlives the chooser and the thread that lists its folders
    FileChooser chooser(question, icons, parent);
    const int answer = chooser.exec();
    // A question and the chooser close in one go. The window manager then hands the keyboard to the chooser,
    // which is gone, and no window has it.
    if (parent)
        parent->activateWindow();
    if (answer != QDialog::Accepted)
        return {};
    const QString path = chooser.selectedFiles().value(0);
    lastFolder = QFileInfo(path).absolutePath();
    return path;
}
