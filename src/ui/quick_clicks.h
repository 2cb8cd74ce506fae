#pragma once
#include <windows.h>

// Many people double click everything. From now on the second click of theirs does nothing where one click was enough:
// on a button with a word, which would do its work twice, and on what has come to lie under the mouse by the first one,
// such as another window's X or the button of a question. Signs and pictures are pressed as often as one clicks.
void ui_watch_quick_clicks();                      // once, at the start of the program
void ui_take_each_click(HWND dialog, int button);  // of a button that leads on to the next page, record or element
