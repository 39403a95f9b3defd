#include "common/core/host.h"

namespace {

Host *installed = nullptr;
int busyDepth = 0;
QString statusShown;

} // namespace

Host &Host::current()
{
    Q_ASSERT_X(installed, "Host", "the program installs its host before anything else");
    return *installed;
}

void Host::install(Host *host)
{
    installed = host;
    busyDepth = 0;
    statusShown.clear();
}

void InfoMessage(const QString &text, const QString &title)
{
    Host::current().inform(text, title.isEmpty() ? "Un message d'information" : title);
}

void ErrorReport(const QString &context, const QString &reason)
{
    Host::current().reportError(reason.isEmpty() ? context : QString(context + "\n\n" + reason));
}

Answer AskQuestion(const QString &text, Answer byDefault, const QString &title)
{
    return Host::current().ask(text, title.isEmpty() ? "Répondez à la question" : title, byDefault);
}

void MainMsg(const QString &text)
{
    if (text == statusShown)
        return;
    statusShown = text;
    Host::current().showStatus(text);
}

BusyScope::BusyScope(const QString &text) : m_before(statusShown)
{
    if (busyDepth++ == 0)
        Host::current().showBusy(true);
    MainMsg(text);
}

BusyScope::~BusyScope()
{
    MainMsg(m_before);
    if (--busyDepth == 0)
        Host::current().showBusy(false);
}

void BusyScope::say(const QString &text)
{
    MainMsg(text);
}

WaitScope::WaitScope(const QString &text)
{
    Host::current().showWaiting(text);
}

WaitScope::~WaitScope()
{
    Host::current().showWaiting({});
}

void WaitScope::say(const QString &text)
{
    Host::current().showWaiting(text);
}
