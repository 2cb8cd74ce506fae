// Wizards that the user can size: the buttons stay at the lower right corner, pages take the new room.
#include <windows.h>

#include <commctrl.h>

#include <algorithm>

#include "support/gdi.h"
#include "support/settings.h"
#include "ui/dialog_parts.h"
#include "ui/growing_window.h"
#include "ui/property_sheet.h"
#include "ui/within_reach.h"

constexpr int id_help = 9, id_back = 12323, id_next = 12324, id_finish = 12325, id_line = 12326;

// At first it lies in the lower right corner, where it leaves most of the label free.
static void restore_size_and_place(HWND sheet, const char* section)
{
    const RECT first = ui_room_for(sheet);
    const POINT place = {ini_read_int(section, "XPos", first.right - 1),
                         ini_read_int(section, "YPos", first.bottom - 1)};
    const RECT room = ui_room_on(MonitorFromPoint(place, MONITOR_DEFAULTTONEAREST));

    RECT smallest;
    GetWindowRect(sheet, &smallest);
    const auto kept = [&](const char* key, int least, int most) {
        return std::max(std::min(ini_read_int(section, key, 0), most), least);
    };
    SetWindowPos(sheet, nullptr, 0, 0, kept("XSize", width_of(smallest), width_of(room)),
                 kept("YSize", height_of(smallest), height_of(room)), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    ui_move_within_reach(sheet, place);
}

static void save_size_and_place(HWND sheet, const char* section)
{
    RECT window;
    GetWindowRect(sheet, &window);
    ini_write(section, "XSize", static_cast<int>(width_of(window)));
    ini_write(section, "YSize", static_cast<int>(height_of(window)));
    ui_save_window_to_ini(sheet, section);
}

static LRESULT CALLBACK kept_sheet(HWND sheet, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id, DWORD_PTR data)
{
    if (message == WM_DESTROY && !IsIconic(sheet))
        save_size_and_place(sheet, reinterpret_cast<const char*>(data));
    if (message == WM_NCDESTROY)
        RemoveWindowSubclass(sheet, kept_sheet, id);
    return DefSubclassProc(sheet, message, wparam, lparam);
}

// The frame gets its sizing border outside of what it has room for.
static void begin_growing(HWND sheet, const char* section)
{
    RECT window;
    GetClientRect(sheet, &window);
    const LONG style = GetWindowLongA(sheet, GWL_STYLE) | WS_THICKFRAME;
    AdjustWindowRectEx(&window, style, FALSE, GetWindowLongA(sheet, GWL_EXSTYLE));
    SetWindowLongA(sheet, GWL_STYLE, style);
    SetWindowPos(sheet, nullptr, 0, 0, width_of(window), height_of(window),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);

    std::vector<GrowingPart> parts = {{GetDlgItem(sheet, id_line), Follow::grows, Follow::moves}};
    for (const int button : {id_help, static_cast<int>(IDCANCEL), id_back, id_next, id_finish})
        parts.push_back({GetDlgItem(sheet, button), Follow::moves, Follow::moves});
    ui_let_grow(sheet, parts);
    if (!section)
        return;
    constexpr UINT_PTR subclass = 4;
    SetWindowSubclass(sheet, kept_sheet, subclass, reinterpret_cast<DWORD_PTR>(section));
    restore_size_and_place(sheet, section);
}

void wizard_let_grow(HWND page, int control, const char* section)
{
    HWND sheet = GetParent(page);
    if (!(GetWindowLongA(sheet, GWL_STYLE) & WS_THICKFRAME))
        begin_growing(sheet, section);
    ui_let_grow(sheet,
                {{page, Follow::grows, Follow::grows}, {GetDlgItem(page, control), Follow::grows, Follow::grows}});
}
