#pragma once

// What keys and clicks do in the dialogs and menus of the program, Qt's own included.
void installDialogKeys();
