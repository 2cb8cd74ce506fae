#include "ui/growing_window.h"

#include <commctrl.h>

#include <algorithm>

#include "support/gdi.h"
#include "ui/dialog_parts.h"

namespace {
struct PlacedPart {
    GrowingPart part;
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
    // Painted only when all have moved: a wider one would leave traces on what still lies beside it.
    for (const auto& [part, first] : growing.parts)
        MoveWindow(part.window, first.left + (part.across == Follow::moves ? wider : 0),
                   first.top + (part.down == Follow::moves ? higher : 0),
                   width_of(first) + (part.across == Follow::grows ? wider : 0),
                   height_of(first) + (part.down == Follow::grows ? higher : 0), FALSE);
    RedrawWindow(window, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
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
        if (part.window &&
            std::ranges::none_of(growing.parts, [&](const auto& p) { return p.part.window == part.window; }))
            growing.parts.push_back({part, ui_place_of(part.window)});
    lay_out(window, growing);
}
