#pragma once
#include <windows.h>

// "Text hinzufügen": puts a text or ordinals before or behind all selected texts. It is one step of undo.
enum class AppendPage { text, ordinals };
void text_show_text_input_sheet(HWND owner, AppendPage first_page);
