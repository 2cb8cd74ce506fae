#include "ui/frame_parts.h"

#include <commctrl.h>

#include <utility>
#include <vector>

#include "kits/tabs/tabs.h"
#include "support/text.h"
#include "ui/help.h"
#include "ui/property_sheet.h"

static int highlighted, asked_for;  // commands of the open menu

static bool ask_for_help(int command, WPARAM key)
{
    if (command) {
        help_request = {.page = key == VK_F1, .movie = key == VK_F2};
        asked_for = command;
        EndMenu();
    }
    return true;
}

// Enter presses a button once. Else one that is held a little too long answers the next dialog as well.
static bool is_pressing_button(const MSG& message)
{
    return message.wParam == VK_RETURN && !(SendMessageA(message.hwnd, WM_GETDLGCODE, 0, 0) & DLGC_WANTALLKEYS);
}

// Who types on while a question appears means the label: an N would give up all that was written there, and the Enter
// behind a word agree to anything. They answer after a pause in which it could be read.
static bool is_typed_before_reading(const MSG& message)
{
    constexpr int pause_ms = 500;
    constexpr char last_letter[] = "last letter", typed_on[] = "typed on";  // the former at first when it appeared
    const HWND dialog = GetAncestor(message.hwnd, GA_ROOT);
    const auto noted = static_cast<DWORD>(reinterpret_cast<UINT_PTR>(GetPropA(dialog, last_letter)));
    const DWORD before = noted ? noted : message.time;
    const bool is_letter = message.message == WM_CHAR || (message.message == WM_KEYDOWN && message.wParam == VK_SPACE);
    const bool ends_word = message.message == WM_KEYDOWN && message.wParam == VK_RETURN && GetPropA(dialog, typed_on);
    const bool is_early = (is_letter || ends_word) && static_cast<int>(message.time - before) < pause_ms &&
                          SendMessageA(message.hwnd, WM_GETDLGCODE, 0, 0) & DLGC_BUTTON;
    if (!noted || is_early)
        SetPropA(dialog, last_letter, reinterpret_cast<HANDLE>(static_cast<UINT_PTR>(message.time | 1)));
    if (is_early)
        SetPropA(dialog, typed_on, dialog);
    return is_early;
}

// Menus and dialogs read their messages themselves, but show them to this hook first.
static LRESULT CALLBACK read_help_key(int code, WPARAM wparam, LPARAM lparam)
{
    constexpr WPARAM movie_button = 2038;
    const MSG& message = *reinterpret_cast<const MSG*>(lparam);
    const bool is_key = message.message == WM_KEYDOWN;
    if (code == MSGF_MENU && is_key && (message.wParam == VK_F1 || message.wParam == VK_F2))
        return ask_for_help(highlighted, message.wParam);
    if (code == MSGF_DIALOGBOX && is_key && message.wParam == VK_F2)
        PostMessageA(GetAncestor(message.hwnd, GA_ROOT), WM_COMMAND, movie_button, 0);
    if (code == MSGF_DIALOGBOX && is_typed_before_reading(message))
        return TRUE;
    const bool is_held = HIWORD(message.lParam) & KF_REPEAT;
    if (code == MSGF_DIALOGBOX && is_key &&
        ((is_held && is_pressing_button(message)) || sheet_turns_page(message) || tabs_turn_page(message)))
        return TRUE;
    return CallNextHookEx(nullptr, code, wparam, lparam);
}

void ui_watch_help_keys() { SetWindowsHookExA(WH_MSGFILTER, read_help_key, nullptr, GetCurrentThreadId()); }

void ui_watch_menu(HWND frame, UINT message, WPARAM wparam)
{
    if (message == WM_MENUSELECT)
        highlighted = HIWORD(wparam) & (MF_POPUP | MF_SYSMENU) ? 0 : LOWORD(wparam);
    if (message == WM_EXITMENULOOP && asked_for)
        PostMessageA(frame, WM_COMMAND, std::exchange(asked_for, 0), 0);
}

void ui_tell_command(NMHDR& note, int (*tooltip_of)(int command))
{
    if (note.code != TTN_GETDISPINFOA)
        return;
    static std::string text;  // the tooltip reads it after our return
    text = ui_string(tooltip_of(static_cast<int>(note.idFrom)));
    reinterpret_cast<NMTTDISPINFOA&>(note).lpszText = text.data();
}

void ui_show_owned_windows_in_front(HWND frame)
{
    std::vector<HWND> owned;  // the lowest first
    for (HWND window = GetWindow(frame, GW_HWNDLAST); window; window = GetWindow(window, GW_HWNDPREV))
        if (IsWindowVisible(window) && GetWindow(window, GW_OWNER) == frame)
            owned.push_back(window);
    for (HWND window : owned)
        SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_SHOWWINDOW | SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}
