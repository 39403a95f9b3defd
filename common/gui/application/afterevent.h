#pragma once

#include <functional>

class QObject;

// Runs a command of the user once the present event is over, unless `context` has gone. Keys and clicks that
// were typed ahead come first. When one of them has begun long work or opened a dialog, the command is
// dropped: it would run in the middle of another one.
void runAfterEvent(QObject *context, const std::function<void()> &command);

// Whether a command is still on the stack without a dialog on show: its dialog has just closed, it does long
// work, or it drags. A window that goes now may be one that it comes back to.
bool isCommandOnStack();

// Runs `next` at once, or when the command on the stack has returned, unless `context` has gone by then. When
// that command has opened a further dialog meanwhile, `next` is dropped.
void runAfterCommand(QObject *context, const std::function<void()> &next);
