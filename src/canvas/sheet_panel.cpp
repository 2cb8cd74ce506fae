#include "canvas/backdrop.h"
#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/sheet_overview.h"
#include "canvas/work_windows.h"
#include "support/gdi.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"

static constexpr POINT overview_origin = {15, 20};
static constexpr int margin_px = 5;

static SIZE size_of_bitmap(HBITMAP bitmap)
{
    BITMAP info = {};
    GetObjectA(bitmap, sizeof info, &info);
    return {info.bmWidth, info.bmHeight};
}

static void draw_bitmap(HDC dc, HBITMAP bitmap, POINT place)
{
    const SIZE size = size_of_bitmap(bitmap);
    const MemoryDc picture(dc, bitmap);
    BitBlt(dc, place.x, place.y, size.cx, size.cy, picture, 0, 0, SRCCOPY);
}

static HBITMAP load_bitmap(const char* name)
{
    return static_cast<HBITMAP>(LoadImageA(GetModuleHandleA(nullptr), name, IMAGE_BITMAP, 0, 0, 0));
}

// The arrow in the lower left corner opens and closes the view of the whole sheet.
static HBITMAP arrow()
{
    static const HBITMAP open = load_bitmap("ZOOM_LINKS"), close = load_bitmap("ZOOM_RECHTS");
    return g_canvas.sheet_only ? close : open;
}

static RECT arrow_place(HWND panel)
{
    RECT area;
    GetClientRect(panel, &area);
    const SIZE size = size_of_bitmap(arrow());
    return {1, area.bottom - size.cy - margin_px, 1 + size.cx, area.bottom - margin_px};
}

static void paint(HWND panel)
{
    const PaintAtOnce dc(panel);
    const RECT& area = dc.area();
    canvas_paint_backdrop(dc, area);
    if (!g_canvas.work_hidden) {
        static const HBITMAP name = load_bitmap(MAKEINTRESOURCEA(211));
        const SIZE size = size_of_bitmap(name);
        if (!g_canvas.sheet_only)
            draw_bitmap(dc, name, {area.right - 20 - size.cx, area.bottom - size.cy - margin_px});
        const RECT place = arrow_place(panel);
        draw_bitmap(dc, arrow(), {place.left, place.top});
        view_draw_sheet_overview(dc, overview_origin);
    }
}

static void click(HWND panel, POINT point)
{
    const RECT place = arrow_place(panel);
    if (!PtInRect(&place, point))
        view_choose_label_at(overview_origin, point);
    else
        ui_run_command(command_sheet_view);
}

LRESULT CALLBACK TextMainSelProc(HWND panel, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint(panel);
        return 0;
    case WM_LBUTTONDOWN:
        click(panel, mouse_point(lparam));
        return 0;
    case WM_LBUTTONDBLCLK:
        if (g_canvas.sheet_only && mouse_point(lparam).y < arrow_place(panel).top)  // on the arrow one click is enough
            ui_run_command(command_sheet_view);
        return 0;
    case WM_LBUTTONUP:
        canvas_release_outside(ReleasedOver::sheet_panel);
        return 0;
    case WM_RBUTTONDOWN:
        view_choose_label_at(overview_origin, mouse_point(lparam));  // whose menu it is
        canvas_show_object_menu();
        return 0;
    case WM_HELP:
        help_show_topic(panel, "Firma.htm");
        return 0;
    }
    return DefWindowProcA(panel, message, wparam, lparam);
}
