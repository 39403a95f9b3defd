#pragma once

#include "common/core/outcome.h"

#include <QString>

// Programs start with a list of arguments, never through a shell, and nobody waits for them. A start that
// fails gives its reason.

// The desktop's own programs, found by what the desktop opens with them.
enum class DesktopProgram { TextEditor, WordProcessor, WebBrowser, ImageViewer, FileManager, SystemMonitor };

// A menu hides the entries for which there is none.
bool hasDesktopProgram(DesktopProgram program);
// With a file to open when one is given.
Outcome startDesktopProgram(DesktopProgram program, const QString &file = {});

// With the program that the desktop has for this type of document.
Outcome openDocument(const QString &path);

// With the program that the user named in the settings: a path, a name, or a command line whose quotes hold
// blanks together. The desktop's own when it is empty or names no program here.
Outcome openDocumentWith(const QString &program, const QString &path);

// Whether that finds one.
bool hasProgramFor(const QString &program, const QString &path);

// openDocument() with its message.
bool bShellExecuteOpen(const QString &path);
// The same, but a program that the user may run starts, without arguments. A script is a document.
bool runOrOpen(const QString &path);

// A page or web address in the program given, else in the desktop's own; the browser alone for an empty one.
// Shows why it failed.
void OpenInWebBrowser(const QString &target, const QString &program = {});
