#pragma once
#include <windows.h>

#include "kits/imaging/dib.h"

// Pictures on the system's clipboard
Dib pic_clipboard_picture(HWND owner);  // none when it holds none
bool pic_copy_to_clipboard(HWND owner, const Dib& picture);
