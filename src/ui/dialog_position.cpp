#include "support/gdi.h"
#include "support/settings.h"
#include "ui/command_bars.h"
#include "ui/dialog_parts.h"
#include "ui/within_reach.h"

RECT ui_room_on(HMONITOR screen)
{
    MONITORINFO info = {};
    info.cbSize = sizeof info;
    GetMonitorInfoA(screen, &info);
    return info.rcWork;
}

RECT ui_room_for(HWND window)
{
    const HWND owner = GetWindow(window, GW_OWNER);
    return ui_room_on(MonitorFromWindow(owner ? owner : window, MONITOR_DEFAULTTOPRIMARY));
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
    const RECT room = ui_room_for(window);
    const SIZE size = window_size(window);
    ui_move_within_reach(window, {(room.left + room.right - size.cx) / 2, (room.top + room.bottom - size.cy) / 2});
}

void ui_restore_dialog_pos(HWND dialog, const char* key)
{
    constexpr int nowhere = -99999;
    const POINT place = {ini_read_int(key, "XPos", nowhere, dialogs_ini),
                         ini_read_int(key, "YPos", nowhere, dialogs_ini)};
    const SIZE size = window_size(dialog);
    const RECT area = {place.x, place.y, place.x + size.cx, place.y + size.cy};
    const bool is_negative = place.x < 0 || place.y < 0;  // as on a screen left of the first, or partly beyond the edge
    if (is_negative && !MonitorFromRect(&area, MONITOR_DEFAULTTONULL))
        ui_center_window(dialog);
    else
        ui_move_within_reach(dialog, place);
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
    const RECT room = ui_room_for(window);
    POINT place = {room.right - window_size(window).cx, room.top};
    if (const HWND owner = GetWindow(window, GW_OWNER)) {
        POINT below_bars = {0, toolbar_height_px};
        ClientToScreen(owner, &below_bars);
        place.y = below_bars.y;
    }
    ui_move_within_reach(window, {ini_read_int(section, "XPos", place.x), ini_read_int(section, "YPos", place.y)});
}

void ui_move_within_reach(HWND window, POINT place)
{
    const RECT room = ui_room_on(MonitorFromPoint(place, MONITOR_DEFAULTTONEAREST));
    const SIZE size = window_size(window);
    move_window(window, std::max(std::min(place.x, room.right - size.cx), room.left),
                std::max(std::min(place.y, room.bottom - size.cy), room.top));
}
