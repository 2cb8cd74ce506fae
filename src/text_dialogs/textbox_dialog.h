#pragma once
#include <windows.h>

// The dialog of text boxes. A new one comes to lie in that frame of the canvas, in its pixels; with a text box selected
// and no frame that one is changed.
void text_show_textbox_dialog(HWND owner, const RECT* frame = nullptr);
