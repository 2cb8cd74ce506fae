#include "support/gdi.h"
#include "support/settings.h"
#include "ui/dialog_parts.h"
#include "ui/within_reach.h"

static SIZE screen_size()  // without the task bar
{
    RECT area;
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &area, 0);
    return {area.right, area.bottom};
}

static SIZE window_size(HWND window)
{
    RECT area;
    GetWindowRect(window, &area);
    return {width_of(area), height_of(area)};
}

static void move_window(HWND window, int x, int y)
{
    SetWindowPos(window, nullptr, x, y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void ui_center_window(HWND window)
{
    const SIZE screen = screen_size(), size = window_size(window);
    ui_move_within_reach(window, {screen.cx / 2 - size.cx / 2, screen.cy / 2 - size.cy / 2});
}

void ui_restore_dialog_pos(HWND dialog, const char* key)
{
    const SIZE screen = screen_size(), size = window_size(dialog);
    const long x = std::min<long>(ini_read_int(key, "XPos", -1, dialogs_ini), screen.cx - size.cx);
    const long y = std::min<long>(ini_read_int(key, "YPos", 0, dialogs_ini), screen.cy - size.cy);
    if (x < 0 || y < 0)
        ui_center_window(dialog);
    else
        move_window(dialog, x, y);
}

static void save_position(HWND window, const char* section, const char* file)
{
    RECT area;
    if (IsIconic(window) || !GetWindowRect(window, &area))
        return;
    ini_write(section, "XPos", static_cast<int>(area.left), file);
    ini_write(section, "YPos", static_cast<int>(area.top), file);
}

void ui_save_dialog_pos(HWND dialog, const char* key) { save_position(dialog, key, dialogs_ini); }
void ui_save_window_to_ini(HWND window, const char* section) { save_position(window, section, program_ini); }

void ui_place_window_from_ini(HWND window, const char* section)
{
    const LONG right_edge = screen_size().cx - window_size(window).cx;
    ui_move_within_reach(window, {ini_read_int(section, "XPos", right_edge), ini_read_int(section, "YPos", 0)});
}

void ui_move_within_reach(HWND window, POINT place)
{
    MONITORINFO screen = {};
    screen.cbSize = sizeof screen;
    GetMonitorInfoA(MonitorFromPoint(place, MONITOR_DEFAULTTONEAREST), &screen);
    const RECT& room = screen.rcWork;
    const SIZE size = window_size(window);
    move_window(window, std::max(std::min(place.x, room.right - size.cx), room.left),
                std::max(std::min(place.y, room.bottom - size.cy), room.top));
}
