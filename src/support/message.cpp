#include "support/message.h"

#include "strings_main.h"

static int message_box(HWND owner, const std::wstring& text, const std::wstring& caption, UINT style)
{
    return MessageBoxW(owner, text.c_str(), caption.c_str(), style);
}
int (*show_message_box)(HWND, const std::wstring&, const std::wstring&, UINT) = message_box;

int ui_message(HWND owner, const UiText& text, const UiText& caption, UINT style)
{
    return show_message_box(owner, to_wide(text.value), to_wide(caption.value), style);
}

int ui_message(HWND owner, const UiText& text) { return ui_message(owner, text, txt::hinweis); }
int ui_message(HWND owner, const std::wstring& text)
{
    return show_message_box(owner, text, to_wide(ui_string(txt::hinweis)), MB_OK | MB_ICONINFORMATION);
}
int ui_error(HWND owner, const UiText& text) { return ui_message(owner, text, txt::fehler); }
