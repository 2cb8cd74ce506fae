#pragma once
#include <windows.h>

#include <string>

#include "support/text.h"

// Message boxes. Both give the button pressed (IDOK, IDYES ...).
int ui_message(HWND owner, const UiText& text, const UiText& caption, UINT style = MB_OK | MB_ICONINFORMATION);
int ui_message(HWND owner, const UiText& text);  // captioned "Hinweis"
int ui_error(HWND owner, const UiText& text);    // captioned "Fehler"

// Every message box of the program is shown by this function; tests put their own here.
extern int (*show_message_box)(HWND owner, const std::string& text, const std::string& caption, UINT style);
