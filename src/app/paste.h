#pragma once
#include <windows.h>

// From the system's clipboard: a line goes into the text being typed. Otherwise each line becomes a text, one below the
// other, and a picture an element.
enum class Paste { text = 1, picture = 2, all = 3 };
void app_paste_clipboard(HWND owner, Paste what);
