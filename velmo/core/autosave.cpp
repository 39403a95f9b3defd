#include "velmo/core/autosave.h"

#include "common/core/host.h"

#include <QDateTime>
#include <QScopeGuard>

namespace velmo
{

constexpr qint64 minute = 60'000;

Autosave::Autosave()
    : now(&QDateTime::currentMSecsSinceEpoch)
{
}

void Autosave::setMinutes(int minutes)
{
    m_minutes = minutes;
    restart();
}

void Autosave::restart()
{
    m_due = now() + m_minutes * minute;
}

void Autosave::tick()
{
    // A clock that was set back must not put the next save off for hours.
    m_due = std::min(m_due, now() + m_minutes * minute);
    if (m_minutes <= 0 || m_saving || now() < m_due || isWorkRunning() || isBlocked())
        return;
    m_saving = true;
    const auto done = qScopeGuard([this] { m_saving = false; });
    const Outcome outcome = saveAll();
    m_due = now() + (outcome ? m_minutes * minute : minute);
    const bool firstFailure = !outcome && !m_failed;
    m_failed = !outcome;
    if (firstFailure)
        ErrorReport("La sauvegarde automatique a échoué. Elle sera tentée de nouveau chaque minute.",
            outcome.reason());
}

} // namespace velmo
