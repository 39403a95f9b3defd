#pragma once

// What keys and clicks do in the dialogs of the program, Qt's own included.
void installDialogKeys();
