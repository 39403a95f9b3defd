#pragma once

// The window on the machine and the programs that run on it. The program goes on beside it; a second call
// brings it to the front.
void showSystemInfo();
