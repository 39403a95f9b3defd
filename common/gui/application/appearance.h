#pragma once

// Both programs draw with fixed colours: dark ink in icons and captions, pale lists, the colours that a user
// gave a text. None of these can be read on a dark ground, so a dark desktop's palette is replaced by a light
// one. Any other palette stays.
void keepPaletteLight();

// The desktop's style, with our own pictures in message boxes, with Qt's standard buttons as plain as those
// of our own dialogs, and with a menu bar that Alt alone does not open.
void installProgramStyle();
