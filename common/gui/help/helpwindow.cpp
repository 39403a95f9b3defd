#include "common/gui/help/helpwindow.h"

#include "common/core/files.h"
#include "common/gui/windowparts/modeless.h"
#include "ui_helpwindow.h"

#include <QApplication>
#include <QDesktopServices>
#include <QDialog>
#include <QFileInfo>
#include <QKeyEvent>
#include <QPointer>
#include <utility>

namespace
{

const char *topicProperty = "helpTopic";
const char *slashTopicProperty = "slashHelpTopic";
const char *contentsTopic = "Sommaire";

QString commandTopic;

// Whether the key would end up as text in the widget: asked in the way in which Qt asks before it takes a
// key for a shortcut.
bool wouldType(QWidget *widget, const QKeyEvent &key)
{
    QKeyEvent question(QEvent::ShortcutOverride, key.key(), key.modifiers(), key.text());
    question.ignore();
    QCoreApplication::sendEvent(widget, &question);
    return question.isAccepted();
}

QWidget *withTopic(QWidget *widget)
{
    while (widget && !widget->property(topicProperty).isValid())
        widget = widget->parentWidget();
    return widget;
}

class HelpKeys : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool beforeMenus = event->type() == QEvent::ShortcutOverride;
        if ((event->type() != QEvent::KeyPress && !beforeMenus) || !watched->isWidgetType())
            return false;
        auto *widget = static_cast<QWidget *>(watched);
        const auto &key = *static_cast<QKeyEvent *>(event);
        const QWidget *source = withTopic(widget);
        const bool f1 = key.key() == Qt::Key_F1 && key.modifiers() == Qt::NoModifier;
        if (beforeMenus) { // a control's own page comes before the menu's F1, which opens the contents
            if (f1 && source)
                event->accept();
            return f1 && source;
        }
        const bool slash = key.text() == "/" && source && source->isWindow() && !wouldType(widget, key);
        if (!f1 && !slash)
            return false;
        AfficheAide(
            source ? source->property(f1 ? topicProperty : slashTopicProperty).toString() : commandTopic);
        return true;
    }
};

class HelpWindow : public QDialog
{
public:
    explicit HelpWindow(const QString &folder);

    const QString &folder() const { return m_folder; }
    // False when the page is missing; the window then shows what it showed.
    bool showPage(const QUrl &page);

private:
    Ui::HelpWindow m_ui;
    const QString m_folder;
};

HelpWindow::HelpWindow(const QString &folder)
    : QDialog(nullptr, Qt::Window)
    , m_folder(folder)
{
    m_ui.setupUi(this);
    setAttribute(Qt::WA_DeleteOnClose);
    connect(qApp, &QCoreApplication::aboutToQuit, this, &QObject::deleteLater);

    QTextBrowser *page = m_ui.PageAide;
    page->setFocus(); // the arrow and page keys scroll at once
    page->setSearchPaths({ folder });
    connect(m_ui.Sommaire, &QAbstractButton::clicked, this, [this] { AfficheAide({}, m_folder); });
    connect(m_ui.Precedent, &QAbstractButton::clicked, page, &QTextBrowser::backward);
    connect(m_ui.Suivant, &QAbstractButton::clicked, page, &QTextBrowser::forward);
    connect(m_ui.Fermer, &QAbstractButton::clicked, this, &QWidget::close);
    connect(page, &QTextBrowser::backwardAvailable, m_ui.Precedent, &QWidget::setEnabled);
    connect(page, &QTextBrowser::forwardAvailable, m_ui.Suivant, &QWidget::setEnabled);
    connect(page, &QTextBrowser::sourceChanged, this, [=, this] {
        const QString title = page->documentTitle();
        setWindowTitle("Aide de " + Host::current().programTitle() + (title.isEmpty() ? "" : " - " + title));
    });
    connect(page, &QTextBrowser::anchorClicked, this, [=, this](const QUrl &link) {
        if (!link.isRelative())
            QDesktopServices::openUrl(link);
        else if (link.path().isEmpty())
            page->setSource(link); // a place in this page
        else if (!showPage(link))
            InfoMessage("Affichage de l'aide impossible, le fichier d'aide : " + link.path());
    });
}

bool HelpWindow::showPage(const QUrl &page)
{
    if (!FileExists(m_folder + '/' + page.path()))
        return false;
    m_ui.PageAide->setSource(page);
    return true;
}

} // namespace

void AfficheAide(const QString &topic, const QString &folder)
{
    if (folder.isEmpty() || !QFileInfo(folder).isDir()) {
        InfoMessage("Affichage de l'aide impossible, le fichier d'aide (HELP) est inaccessible.");
        return;
    }
    const QString page = (topic.isEmpty() ? contentsTopic : topic) + ".html";
    if (!FileExists(folder + '/' + page)) {
        InfoMessage("Affichage de l'aide impossible, le fichier d'aide : " + folder + '/' + page);
        return;
    }
    static QPointer<HelpWindow> theWindow;
    if (theWindow && theWindow->folder() != folder) // its way back leads through pages of that folder
        theWindow->close();
    if (!theWindow || !theWindow->isVisible())
        theWindow = new HelpWindow(folder);
    theWindow->showPage(QUrl(page));
    showModeless(theWindow);
}

void setHelpTopic(QWidget *window, const QString &topic, const QString &slashTopic)
{
    window->setProperty(topicProperty, topic);
    window->setProperty(slashTopicProperty, slashTopic.isEmpty() ? topic : slashTopic);
}

HelpTopicScope::HelpTopicScope(const QString &topic)
    : m_before(std::exchange(commandTopic, topic))
{
}

HelpTopicScope::~HelpTopicScope()
{
    commandTopic = m_before;
}

void installHelpKeys()
{
    static QPointer<HelpKeys> keys;
    if (!keys) {
        keys = new HelpKeys(qApp);
        qApp->installEventFilter(keys);
    }
}
