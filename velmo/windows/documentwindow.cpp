#include "velmo/windows/documentwindow.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/widgets/leftfield.h"
#include "common/gui/widgets/pathlabel.h"

#include <QApplication>
#include <QCloseEvent>

namespace velmo
{

DocumentWindow::DocumentWindow(Session &session, Kind kind, QWidget *parent)
    : QWidget(parent)
    , m_session(session)
    , m_kind(kind)
    , m_leftField(new LeftField(this))
{
    session.setPendingEntry(kind, this);
}

DocumentWindow::~DocumentWindow() = default;

void DocumentWindow::serve(Command command, std::function<void()> run, Test applies)
{
    m_commands[command] = { std::move(run), std::move(applies) };
}

bool DocumentWindow::canRun(Command command) const
{
    const auto served = m_commands.constFind(command);
    return served != m_commands.constEnd() && served->applies();
}

void DocumentWindow::run(Command command)
{
    if (canRun(command))
        m_commands[command].run();
}

bool DocumentWindow::mayDropEntry(const QString &question) const
{
    if (!hasPendingEntry() || confirmed(question, Answer::No))
        return true;
    m_leftField->resume();
    return false;
}

std::nullopt_t DocumentWindow::refuse(const QString &text, QWidget *field)
{
    InfoMessage(text);
    field->setFocus();
    return std::nullopt;
}

void DocumentWindow::leaveFieldsFor(QWidget &list)
{
    QWidget *front = window()->focusWidget();
    list.setFocus();
    if (front && !isAncestorOf(front))
        front->setFocus();
}

void DocumentWindow::showPath(PathLabel &label)
{
    const Document *document = m_session.document(m_kind);
    const auto show = [document, &label] { label.setPath(document->path()); };
    connect(document, &Document::pathChanged, &label, show);
    show();
}

std::optional<QString> DocumentWindow::askNewName(
    const QString &nameWord, const QString &groupWord, const QString &current, const QStringList &all) const
{
    const auto answer
        = GetDialogSaisie("Saisissez le nouveau " + nameWord + " du " + groupWord + " :", current);
    if (!answer)
        return {};
    const QString name = trimBlanks(*answer);
    if (name.isEmpty()) {
        InfoMessage("Le " + nameWord + " du " + groupWord + " ne peut pas être vide.");
        return {};
    }
    if (name == current
        || (all.contains(name)
            && !confirmed("Le " + groupWord + " <" + name + "> existe déjà. Souhaitez-vous réunir les deux "
                    + groupWord + "s ?",
                Answer::No)))
        return {};
    return name;
}

// Qt passes the focus on when it hides a window to minimise it: the user would come back to another control.
void DocumentWindow::hideEvent(QHideEvent *event)
{
    if (!event->spontaneous() && isAncestorOf(QApplication::focusWidget()))
        window()->setFocus();
}

void DocumentWindow::closeEvent(QCloseEvent *event)
{
    // The session decides, and asks first; when the document goes, this window goes with it.
    event->ignore();
    // Qt lets the closing key through when it was typed before a dialog had the keyboard.
    if (!QApplication::activeModalWidget())
        emit closeRequested();
}

} // namespace velmo
