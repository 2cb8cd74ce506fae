#pragma once
#include <windows.h>

#include <string>

#include "support/text.h"

// Message boxes. All give the button pressed (IDOK, IDYES ...).
int ui_message(HWND owner, const UiText& text, const UiText& caption, UINT style = MB_OK | MB_ICONINFORMATION);
int ui_message(HWND owner, const UiText& text);        // captioned "Hinweis"
int ui_message(HWND owner, const std::wstring& text);  // the same, with letters that the program's own texts lack
int ui_error(HWND owner, const UiText& text);          // captioned "Fehler"

// Every message box of the program is shown by this function; tests put their own here.
extern int (*show_message_box)(HWND owner, const std::wstring& text, const std::wstring& caption, UINT style);
