#include "support/message.h"

#include "strings_main.h"

static int message_box(HWND owner, const std::string& text, const std::string& caption, UINT style)
{
    return MessageBoxA(owner, text.c_str(), caption.c_str(), style);
}
int (*show_message_box)(HWND, const std::string&, const std::string&, UINT) = message_box;

int ui_message(HWND owner, const UiText& text, const UiText& caption, UINT style)
{
    return show_message_box(owner, text.value, caption.value, style);
}

int ui_message(HWND owner, const UiText& text) { return ui_message(owner, text, txt::hinweis); }
int ui_error(HWND owner, const UiText& text) { return ui_message(owner, text, txt::fehler); }
