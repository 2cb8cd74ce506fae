#include "ui/growing_window.h"

#include <commctrl.h>

#include <algorithm>

#include "support/gdi.h"
#include "ui/dialog_parts.h"

namespace {
struct PlacedPart : GrowingPart {
    RECT first;  // its place before anything grew
};
struct GrowingWindow {
    SIZE first_room, smallest;
    std::vector<PlacedPart> parts = {};
};
}  // namespace

constexpr const char* growing_property = "growing";

static SIZE room_of(HWND window)
{
    RECT area;
    GetClientRect(window, &area);
    return {area.right, area.bottom};
}

static void lay_out(HWND window, const GrowingWindow& growing)
{
    const SIZE room = room_of(window);
    const int wider = room.cx - growing.first_room.cx, higher = room.cy - growing.first_room.cy;
    for (const PlacedPart& part : growing.parts) {
        const bool grows = part.how == Follow::grows, widens = grows || part.how == Follow::widens;
        SetWindowPos(part.window, nullptr, part.first.left + (part.how == Follow::corner ? wider : 0),
                     part.first.top + (grows ? 0 : higher), width_of(part.first) + (widens ? wider : 0),
                     height_of(part.first) + (grows ? higher : 0), SWP_NOZORDER | SWP_NOACTIVATE);
    }
    InvalidateRect(window, nullptr, TRUE);
}

static LRESULT CALLBACK sized_window(HWND window, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id,
                                     DWORD_PTR data)
{
    const auto* growing = reinterpret_cast<GrowingWindow*>(data);
    if (message == WM_SIZE && wparam != SIZE_MINIMIZED)
        lay_out(window, *growing);
    if (message == WM_GETMINMAXINFO) {
        reinterpret_cast<MINMAXINFO*>(lparam)->ptMinTrackSize = {growing->smallest.cx, growing->smallest.cy};
        return 0;
    }
    if (message == WM_NCDESTROY) {
        RemovePropA(window, growing_property);
        RemoveWindowSubclass(window, sized_window, id);
        delete growing;
    }
    return DefSubclassProc(window, message, wparam, lparam);
}

static GrowingWindow* make_sizable(HWND window)
{
    constexpr UINT_PTR subclass = 3;
    RECT now;
    GetWindowRect(window, &now);
    auto* growing = new GrowingWindow{room_of(window), {width_of(now), height_of(now)}};
    SetPropA(window, growing_property, growing);
    SetWindowSubclass(window, sized_window, subclass, reinterpret_cast<DWORD_PTR>(growing));
    ui_add_size_grip(window);
    return growing;
}

void ui_let_grow(HWND window, const std::vector<GrowingPart>& parts)
{
    auto* known = static_cast<GrowingWindow*>(GetPropA(window, growing_property));
    GrowingWindow& growing = known ? *known : *make_sizable(window);
    for (const GrowingPart& part : parts)
        if (part.window && std::ranges::find(growing.parts, part.window, &PlacedPart::window) == growing.parts.end())
            growing.parts.push_back({part, ui_place_of(part.window)});
    lay_out(window, growing);
}
