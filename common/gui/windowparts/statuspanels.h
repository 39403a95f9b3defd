#pragma once

class QStatusBar;

// Fills the status bar of a main window: the panel "Msg", which shows the status texts and the window's help
// lines from now on, then "MAJ", "INS" and "NUM", which are greyed while their key is off.
void InitPanelAide(QStatusBar *bar);
