#include "text/character_grid.h"

#include "support/gdi.h"

constexpr int id_first_button = 3000, columns = 16;

void text_add_character_grid(HWND dialog, int place, DWORD button_style)
{
    const HWND frame = GetDlgItem(dialog, place);
    RECT area;
    GetWindowRect(frame, &area);
    MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&area), 2);
    ShowWindow(frame, SW_HIDE);
    const int width = width_of(area) / columns,
              height = height_of(area) / ((last_grid_code - first_grid_code) / columns + 1);
    const LRESULT font = SendMessageA(dialog, WM_GETFONT, 0, 0);
    for (int code = first_grid_code; code <= last_grid_code; ++code) {
        const int cell = code - first_grid_code;
        const DWORD first_style = cell == 0 ? WS_GROUP | WS_TABSTOP : 0;
        const char text[] = {static_cast<char>(code), code == '&' ? '&' : '\0', '\0'};
        HWND button = CreateWindowExA(
            0, "BUTTON", text, WS_CHILD | WS_VISIBLE | first_style | button_style, area.left + cell % columns * width,
            area.top + cell / columns * height, width, height, dialog,
            reinterpret_cast<HMENU>(static_cast<INT_PTR>(id_first_button + cell)), nullptr, nullptr);
        SendMessageA(button, WM_SETFONT, font, FALSE);
    }
}

HWND text_grid_button(HWND dialog, int code) { return GetDlgItem(dialog, id_first_button + code - first_grid_code); }

std::optional<int> text_code_of_button(int control)
{
    const int code = control - id_first_button + first_grid_code;
    return code >= first_grid_code && code <= last_grid_code ? std::optional(code) : std::nullopt;
}
