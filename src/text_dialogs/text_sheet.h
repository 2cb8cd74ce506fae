#pragma once
#include <windows.h>

// The sheet "Text" for the selected texts. Its pages act at once; together they are one step of undo.
enum class TextPage { font, spacing, attributes, text, position };
void text_show_text_property_sheet(HWND owner, TextPage first_page);

// The font page alone, with OK and Cancel
void text_show_font_dialog(HWND owner);
// The position page alone, for selections that hold more than texts
void text_show_picture_position_dialog(HWND owner);
