#pragma once
#include <windows.h>

// "Textform": bends the one selected text between two curves, or changes text and form of a text shape.
void text_show_text_shape_dialog(HWND owner);
