#include "support/message.h"

#include <algorithm>

#include "strings_main.h"
#include "support/foremost.h"

// What users typed or what stands in their tables may be of any length. The buttons below it must stay on the screen.
static std::wstring with_shorter_lines(const std::wstring& text)
{
    constexpr size_t most_letters = 400;  // our own sentences are shorter
    std::wstring shorter;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find(L'\n', start), text.size() - 1) + 1;
        const std::wstring line = text.substr(start, end - start);
        shorter += line.size() <= most_letters ? line : line.substr(0, most_letters) + L" ...\n";
        start = end;
    }
    return shorter;
}

static int message_box(HWND owner, const std::wstring& text, const std::wstring& caption, UINT style)
{
    return MessageBoxW(foremost(owner), with_shorter_lines(text).c_str(), caption.c_str(), style);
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
