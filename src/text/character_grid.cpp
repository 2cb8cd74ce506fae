#include "text/character_grid.h"

#include <commctrl.h>

#include "support/gdi.h"
#include "ui/dialog_parts.h"

constexpr int id_first_button = 3000, columns = 16;

static int step_of(WPARAM key)
{
    switch (key) {
    case VK_LEFT:
        return -1;
    case VK_RIGHT:
        return 1;
    case VK_UP:
        return -columns;
    case VK_DOWN:
        return columns;
    default:
        return 0;
    }
}

static LRESULT CALLBACK grid_button(HWND button, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const LRESULT result = DefSubclassProc(button, message, wparam, lparam);
    if (message == WM_GETDLGCODE)
        return result | DLGC_WANTARROWS;
    const int step = message == WM_KEYDOWN ? step_of(wparam) : 0;
    if (HWND next = step ? GetDlgItem(GetParent(button), GetDlgCtrlID(button) + step) : nullptr)
        SendMessageA(GetParent(button), WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(next), TRUE);
    return result;
}

void text_add_character_grid(HWND dialog, int place, DWORD button_style)
{
    const HWND frame = GetDlgItem(dialog, place);
    const RECT area = ui_place_of(frame);
    ShowWindow(frame, SW_HIDE);
    const int width = width_of(area) / columns,
              height = height_of(area) / ((last_grid_code - first_grid_code) / columns + 1);
    const LRESULT font = SendMessageA(dialog, WM_GETFONT, 0, 0);
    HWND before = frame;
    for (int code = first_grid_code; code <= last_grid_code; ++code) {
        const int cell = code - first_grid_code;
        const DWORD first_style = cell == 0 ? WS_GROUP | WS_TABSTOP : 0;
        const char text[] = {static_cast<char>(code), code == '&' ? '&' : '\0', '\0'};
        HWND button = CreateWindowExA(
            0, "BUTTON", text, WS_CHILD | WS_VISIBLE | first_style | button_style, area.left + cell % columns * width,
            area.top + cell / columns * height, width, height, dialog,
            reinterpret_cast<HMENU>(static_cast<INT_PTR>(id_first_button + cell)), nullptr, nullptr);
        SendMessageA(button, WM_SETFONT, font, FALSE);
        SetWindowSubclass(button, grid_button, 0, 0);
        SetWindowPos(button, before, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        before = button;
    }
}

HWND text_grid_button(HWND dialog, int code) { return GetDlgItem(dialog, id_first_button + code - first_grid_code); }

std::optional<int> text_code_of_button(int control)
{
    const int code = control - id_first_button + first_grid_code;
    return code >= first_grid_code && code <= last_grid_code ? std::optional(code) : std::nullopt;
}
