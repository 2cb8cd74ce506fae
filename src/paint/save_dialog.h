#pragma once
#include <windows.h>

#include "kits/imaging/dib.h"

// "Speichern" of the picture editor: saves under a name and in a kind that the user chooses, and tells him what went
// wrong. False when nothing was saved. The name proposed next time is the one chosen last.
bool pic_save_copy(HWND owner, const Dib& picture);
