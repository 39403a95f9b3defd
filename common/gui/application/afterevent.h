#pragma once

#include <functional>

class QObject;

// Runs a command of the user once the present event is over, unless `context` has gone. Keys and clicks that
// were typed ahead come first. When one of them has begun long work or opened a dialog, the command is
// dropped: it would run in the middle of another one.
void runAfterEvent(QObject *context, const std::function<void()> &command);
