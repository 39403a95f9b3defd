#pragma once

#include <QString>

// The file that this program holds locked: the composer's open base. The system drops the lock as soon as
// the process closes any handle of that file, so nobody else may open it. readFile, writeFile and the copies
// of files.h refuse it by themselves; whoever opens a user's file in another way asks here first.
// True also for another path or link that leads to it. Any thread may ask.
bool isHeldFile(const QString &path);

void holdFile(const QString &path);
void releaseFile(const QString &path);

inline const QString heldFileReason = "Ce fichier est la base ouverte";
