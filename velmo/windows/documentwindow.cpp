#include "velmo/windows/documentwindow.h"

#include "common/core/host.h"

#include <QCloseEvent>

namespace velmo
{

DocumentWindow::DocumentWindow(Session &session, Kind kind, QWidget *parent)
    : QWidget(parent)
    , m_session(session)
    , m_kind(kind)
{
    session.setPendingEntry(kind, this);
}

DocumentWindow::~DocumentWindow() = default;

void DocumentWindow::serve(const QString &entry, std::function<void()> run, Test applies)
{
    m_commands[entry] = { std::move(run), std::move(applies) };
}

bool DocumentWindow::canRun(const QString &entry) const
{
    const auto command = m_commands.constFind(entry);
    return command != m_commands.constEnd() && command->applies();
}

void DocumentWindow::run(const QString &entry)
{
    if (canRun(entry))
        m_commands[entry].run();
}

bool DocumentWindow::mayDropEntry() const
{
    return !hasPendingEntry() || confirmed(saisieNonValidee, Answer::No);
}

void DocumentWindow::closeEvent(QCloseEvent *event)
{
    // The session decides, and asks first; when the document goes, this window goes with it.
    event->ignore();
    emit closeRequested();
}

} // namespace velmo
