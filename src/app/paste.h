#pragma once
#include <windows.h>

// From the system's clipboard: a line goes into the text being typed, a paragraph longer than a line into a text box.
// Otherwise each line becomes a text, one below the other. A picture comes where there is no text that it shows.
enum class Paste { text = 1, picture = 2, all = 3 };
void app_paste_clipboard(HWND owner, Paste what);
