#include "ui/quick_clicks.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

#include "support/foreign_text.h"

static constexpr const char* takes_each_click = "takes each click";

static bool is_press(UINT message)
{
    return message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK || message == WM_NCLBUTTONDOWN;
}

// The system calls two clicks a double click only when both meet the same window.
static bool is_second_click(const MSG& before, const MSG& press)
{
    return press.time - before.time <= GetDoubleClickTime() &&
           std::abs(press.pt.x - before.pt.x) <= GetSystemMetrics(SM_CXDOUBLECLK) &&
           std::abs(press.pt.y - before.pt.y) <= GetSystemMetrics(SM_CYDOUBLECLK);
}

// Closed, hidden, or waiting for a dialog
static bool is_out_of_reach(HWND window)
{
    return !IsWindowVisible(window) || !IsWindowEnabled(GetAncestor(window, GA_ROOT));
}

static bool is_pressed_once(HWND window)
{
    return SendMessageA(window, WM_GETDLGCODE, 0, 0) & DLGC_BUTTON && !GetPropA(window, takes_each_click) &&
           std::ranges::any_of(ui_get_window_text(window), [](char letter) { return IsCharAlphaA(letter) != 0; });
}

static LRESULT CALLBACK read_click(int code, WPARAM removed, LPARAM lparam)
{
    static MSG last;
    MSG& message = *reinterpret_cast<MSG*>(lparam);
    if (code == HC_ACTION && removed == PM_REMOVE && is_press(message.message)) {
        const MSG before = std::exchange(last, message);
        const bool is_too_much = message.message == WM_LBUTTONDBLCLK
                                     ? is_pressed_once(message.hwnd)
                                     : is_second_click(before, message) && is_out_of_reach(before.hwnd);
        if (is_too_much) {
            last = {};
            message.message = WM_NULL;
        }
    }
    return CallNextHookEx(nullptr, code, removed, lparam);
}

void ui_watch_quick_clicks() { SetWindowsHookExA(WH_GETMESSAGE, read_click, nullptr, GetCurrentThreadId()); }

void ui_take_each_click(HWND dialog, int button)
{
    SetPropA(GetDlgItem(dialog, button), takes_each_click, GetDlgItem(dialog, button));
}
