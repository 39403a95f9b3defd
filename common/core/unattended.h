#pragma once

// A program that the system is ending has nobody to answer it, and may have no display left: Qt ends the
// process at the next event that it handles. From then on the host is asked nothing. Questions count as
// cancelled, failures go to the log, and `whileWaiting` does its work on the calling thread.
void setUnattended(bool unattended);
bool isUnattended();
