#include "render/sheet_control.h"

#include <commctrl.h>

#include <climits>
#include <cstdlib>
#include <vector>

#include "formats/product.h"
#include "support/gdi.h"
#include "support/mouse.h"
#include "ui/painted_control.h"

struct KeyedSheet {
    SheetControl sheet;
    int current = 0;  // place for the next blank: a label, or a part behind the labels
};

static SheetView view_in(HWND control, const SheetControl& sheet)
{
    RECT area;
    GetClientRect(control, &area);
    return sheet.fit(area);
}

static std::vector<RECT> places_of(const SheetView& view, const SheetControl& sheet)
{
    std::vector<RECT> places;
    for (int label = 0; label < sheet.format.label_count(); ++label)
        places.push_back(ovl_get_label_rect(view, sheet.format, label));
    for (size_t part = 0; part < fmt_product(sheet.format.code).parts.size(); ++part)
        places.push_back(ovl_get_part_rect(view, sheet.format, static_cast<int>(part)));
    return places;
}

static POINT middle_of(const RECT& place) { return {(place.left + place.right) / 2, (place.top + place.bottom) / 2}; }

// The nearest one in the direction of an arrow key; the same at the edge of the sheet.
static int neighbour(const std::vector<RECT>& places, int from, WPARAM key)
{
    const POINT start = middle_of(places[from]);
    const bool is_across = key == VK_LEFT || key == VK_RIGHT;
    const int sign = key == VK_RIGHT || key == VK_DOWN ? 1 : -1;
    int nearest = from;
    long least = LONG_MAX;
    for (size_t i = 0; i < places.size(); ++i) {
        const POINT place = middle_of(places[i]);
        const long right = place.x - start.x, down = place.y - start.y;
        const long ahead = sign * (is_across ? right : down), beside = std::abs(is_across ? down : right);
        if (ahead > 0 && ahead + 2 * beside < least)
            nearest = static_cast<int>(i), least = ahead + 2 * beside;
    }
    return nearest;
}

static void on_key(HWND control, KeyedSheet& keyed, WPARAM key)
{
    const SheetView view = view_in(control, keyed.sheet);
    const std::vector<RECT> places = places_of(view, keyed.sheet);
    if (key == VK_SPACE)
        keyed.sheet.pick(view, middle_of(places[keyed.current]));
    else if (key >= VK_LEFT && key <= VK_DOWN)
        keyed.current = neighbour(places, keyed.current, key);
}

static void on_click(HWND control, KeyedSheet& keyed, POINT point)
{
    const SheetView view = view_in(control, keyed.sheet);
    const std::vector<RECT> places = places_of(view, keyed.sheet);
    for (size_t i = 0; i < places.size(); ++i)
        if (PtInRect(&places[i], point))
            keyed.current = static_cast<int>(i);
    SetFocus(control);
    keyed.sheet.pick(view, point);
}

static LRESULT CALLBACK sheet_control(HWND control, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id,
                                      DWORD_PTR data)
{
    auto* keyed = reinterpret_cast<KeyedSheet*>(data);
    switch (message) {
    case WM_NCDESTROY:
        RemoveWindowSubclass(control, sheet_control, id);
        delete keyed;
        break;
    case WM_NCHITTEST:
        return HTCLIENT;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS;
    case WM_KEYDOWN:
        on_key(control, *keyed, wparam);
        InvalidateRect(control, nullptr, FALSE);
        return 0;
    case WM_LBUTTONDBLCLK:  // the same as one click, which has been done
        return 0;
    case WM_LBUTTONDOWN:
        on_click(control, *keyed, mouse_point(lparam));
        [[fallthrough]];
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        InvalidateRect(control, nullptr, FALSE);
        return 0;
    }
    return DefSubclassProc(control, message, wparam, lparam);
}

static void mark(HDC dc, const RECT& place)
{
    const UniquePen frame(CreatePen(PS_INSIDEFRAME, 2, GetSysColor(COLOR_HIGHLIGHT)));
    const Selected pen(dc, frame.get()), no_brush(dc, GetStockObject(NULL_BRUSH));
    Rectangle(dc, place.left - 1, place.top - 1, place.right + 2, place.bottom + 2);
}

void sheet_set_up_control(HWND control, SheetControl sheet)
{
    constexpr UINT_PTR sheet_subclass = 1;
    auto* keyed = new KeyedSheet{std::move(sheet)};
    SetWindowLongPtrA(control, GWL_STYLE, GetWindowLongPtrA(control, GWL_STYLE) | WS_TABSTOP);
    SetWindowSubclass(control, sheet_control, sheet_subclass, reinterpret_cast<DWORD_PTR>(keyed));
    ui_set_painter(control, [control, keyed](HDC dc, const RECT& area) {
        const SheetView view = keyed->sheet.fit(area);
        keyed->sheet.paint(dc, view);
        if (GetFocus() == control)
            mark(dc, places_of(view, keyed->sheet)[keyed->current]);
    });
}
