// Wizards that the user can size: the buttons stay at the lower right corner, pages take the new room.
#include <windows.h>

#include <commctrl.h>

#include <algorithm>
#include <initializer_list>
#include <vector>

#include "support/gdi.h"
#include "support/settings.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

constexpr int id_help = 9, id_back = 12323, id_next = 12324, id_finish = 12325, id_line = 12326;
constexpr const char* growing_property = "growing";
constexpr UINT_PTR size_subclass = 3;

namespace {
struct Part {
    HWND window;
    RECT first;          // its place before anything grew
    bool moves, widens;  // to the right; a part that does neither grows both ways
};
struct GrowingWizard {
    SIZE first_room, smallest_window;
    std::vector<Part> parts;
    const char* section = nullptr;  // of the settings, for its size and place
};
}  // namespace

static SIZE room_of(HWND window)
{
    RECT area;
    GetClientRect(window, &area);
    return {area.right, area.bottom};
}

static RECT place_in_parent(HWND window)
{
    RECT place;
    GetWindowRect(window, &place);
    MapWindowPoints(nullptr, GetParent(window), reinterpret_cast<POINT*>(&place), 2);
    return place;
}

static void lay_out(HWND sheet, const GrowingWizard& wizard)
{
    const SIZE room = room_of(sheet);
    const int wider = room.cx - wizard.first_room.cx, higher = room.cy - wizard.first_room.cy;
    for (const Part& part : wizard.parts) {
        const bool grows = !part.moves && !part.widens;
        SetWindowPos(part.window, nullptr, part.first.left + (part.moves ? wider : 0),
                     part.first.top + (grows ? 0 : higher), width_of(part.first) + (part.moves ? 0 : wider),
                     height_of(part.first) + (grows ? higher : 0), SWP_NOZORDER | SWP_NOACTIVATE);
    }
    InvalidateRect(sheet, nullptr, TRUE);
}

// At first it lies in the lower right corner, where it leaves most of the label free.
static void restore_size_and_place(HWND sheet, const GrowingWizard& wizard)
{
    const auto kept = [&](const char* key, int otherwise, int least, int most) {
        return std::max(std::min(ini_read_int(wizard.section, key, otherwise), most), least);
    };
    RECT desktop;
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &desktop, 0);
    const int width = kept("XSize", 0, wizard.smallest_window.cx, width_of(desktop));
    const int height = kept("YSize", 0, wizard.smallest_window.cy, height_of(desktop));
    SetWindowPos(sheet, nullptr, kept("XPos", desktop.right, desktop.left, desktop.right - width),
                 kept("YPos", desktop.bottom, desktop.top, desktop.bottom - height), width, height,
                 SWP_NOZORDER | SWP_NOACTIVATE);
}

static void save_size_and_place(HWND sheet, const GrowingWizard& wizard)
{
    RECT window;
    GetWindowRect(sheet, &window);
    ini_write(wizard.section, "XSize", static_cast<int>(width_of(window)));
    ini_write(wizard.section, "YSize", static_cast<int>(height_of(window)));
    ui_save_window_to_ini(sheet, wizard.section);
}

static LRESULT CALLBACK sized_sheet(HWND sheet, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id, DWORD_PTR data)
{
    const auto* wizard = reinterpret_cast<GrowingWizard*>(data);
    if (message == WM_SIZE && wparam != SIZE_MINIMIZED)
        lay_out(sheet, *wizard);
    if (message == WM_GETMINMAXINFO) {
        const SIZE smallest = wizard->smallest_window;
        reinterpret_cast<MINMAXINFO*>(lparam)->ptMinTrackSize = {smallest.cx, smallest.cy};
        return 0;
    }
    if (message == WM_DESTROY && wizard->section && !IsIconic(sheet))
        save_size_and_place(sheet, *wizard);
    if (message == WM_NCDESTROY) {
        RemovePropA(sheet, growing_property);
        RemoveWindowSubclass(sheet, sized_sheet, id);
        delete wizard;
    }
    return DefSubclassProc(sheet, message, wparam, lparam);
}

static GrowingWizard& make_sizable(HWND sheet, const char* section)
{
    auto* wizard = new GrowingWizard{room_of(sheet), {}, {}, section};
    for (const int button : {id_help, static_cast<int>(IDCANCEL), id_back, id_next, id_finish})
        if (HWND window = GetDlgItem(sheet, button))
            wizard->parts.push_back({window, place_in_parent(window), true, false});
    if (HWND line = GetDlgItem(sheet, id_line))
        wizard->parts.push_back({line, place_in_parent(line), false, true});

    const LONG style = GetWindowLongA(sheet, GWL_STYLE) | WS_THICKFRAME;
    RECT window = {0, 0, wizard->first_room.cx, wizard->first_room.cy};
    AdjustWindowRectEx(&window, style, FALSE, GetWindowLongA(sheet, GWL_EXSTYLE));
    wizard->smallest_window = {width_of(window), height_of(window)};
    SetWindowLongA(sheet, GWL_STYLE, style);
    SetWindowPos(sheet, nullptr, 0, 0, width_of(window), height_of(window),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    SetPropA(sheet, growing_property, wizard);
    SetWindowSubclass(sheet, sized_sheet, size_subclass, reinterpret_cast<DWORD_PTR>(wizard));
    ui_add_size_grip(sheet);
    if (section)
        restore_size_and_place(sheet, *wizard);
    return *wizard;
}

void wizard_let_grow(HWND page, int control, const char* section)
{
    HWND sheet = GetParent(page);
    auto* known = static_cast<GrowingWizard*>(GetPropA(sheet, growing_property));
    GrowingWizard& wizard = known ? *known : make_sizable(sheet, section);
    const auto is_page = [=](const Part& part) { return part.window == page; };
    if (std::none_of(wizard.parts.begin(), wizard.parts.end(), is_page))
        for (HWND window : {page, GetDlgItem(page, control)})
            wizard.parts.push_back({window, place_in_parent(window), false, false});
    lay_out(sheet, wizard);
}
