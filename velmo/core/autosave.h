#pragma once

#include "common/core/outcome.h"

#include <functional>

namespace velmo
{

// When the open documents are saved by themselves. Minutes count by the clock, not by ticks, so that a
// long dialog or a sleeping machine only delays a save that is due.
class Autosave
{
public:
    // Minutes between two saves; 0 turns it off. Starts the count anew.
    void setMinutes(int minutes);
    void restart();

    // Called every few seconds. Saves when it is time and nothing is in the way.
    void tick();

    // Writes what is modified and has a file. A failure is told once, and tried again every minute.
    std::function<Outcome()> saveAll;
    std::function<bool()> isBlocked = [] { return false; }; // a dialog is open
    std::function<qint64()> now; // milliseconds; tests bring their own clock

    Autosave();

private:
    int m_minutes = 0;
    qint64 m_due = 0;
    bool m_saving = false;
    bool m_failed = false;
};

} // namespace velmo
