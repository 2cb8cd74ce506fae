#pragma once
#include <windows.h>

#include "doc/element_record.h"

constexpr size_t most_box_letters = 1023;
ElementRecord text_new_box();  // that looks as the user last chose; without text, place and size

// The dialog of text boxes. A new one comes to lie in that frame of the canvas, in its pixels; with a text box selected
// and no frame that one is changed.
void text_show_textbox_dialog(HWND owner, const RECT* frame = nullptr);
