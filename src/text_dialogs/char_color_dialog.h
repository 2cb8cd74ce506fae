#pragma once
#include <windows.h>

// A colour for each character of the selected texts, database fields and years. It is one step of undo.
struct ElementRecord;
bool text_can_have_char_colors(const ElementRecord& element);
void text_show_char_color_dialog(HWND owner);
