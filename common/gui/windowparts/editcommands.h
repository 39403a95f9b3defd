#pragma once

// The commands of an Edition menu, for whichever editor has the focus. One that is read-only stays as it is.
void SendUndo();
void SendCut();
void SendCopy();
void SendPaste();
void SendSelectAll();
