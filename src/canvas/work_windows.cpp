#include "canvas/work_windows.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "render/orientation.h"
#include "support/gdi.h"

static constexpr int toolbar_px = 26, status_bar_px = 24;
static constexpr int smallest_sheet_mm = 210, smallest_turned_sheet_mm = 297;

// The overview shows a millimetre of the sheet as a pixel, of tall sheets as less.
static int sheet_panel_width()
{
    const SheetFormat& format = g_open.document.format;
    const bool upright = g_open.view.is_upright();
    const double width_mm = upright ? format.sheet_width : format.sheet_height;
    const int shown = static_cast<int>(format.sheet_height > 300 ? width_mm / 1.3 : width_mm);
    return std::max(shown, upright ? smallest_sheet_mm : smallest_turned_sheet_mm) + 40;
}

static void divide_frame()
{
    FrameLayout& layout = g_canvas.layout;
    const int whole = std::max(layout.client_width - 8, 0);
    if (g_canvas.fit_page || !g_open.sheet_view || g_open.document.format.hide_sheet_panel) {
        layout.desk_width = whole;
        layout.panel_width = 0;
    } else if (g_canvas.sheet_only) {
        layout.desk_width = 0;
        layout.panel_width = whole;
    } else {
        layout.panel_width = sheet_panel_width();
        layout.desk_width = std::max(layout.client_width - layout.panel_width, 0);
    }
    layout.desk_bottom = layout.client_height - toolbar_px - status_bar_px;
}

static void place_windows()
{
    const FrameLayout& layout = g_canvas.layout;
    const int top = layout.second_bar + toolbar_px;
    const int height = std::max(layout.desk_bottom - layout.second_bar, 0);
    MoveWindow(g_canvas.desk, 0, top, layout.desk_width, height, TRUE);
    MoveWindow(g_canvas.sheet_panel, layout.desk_width, top, layout.panel_width, height, TRUE);
}

// How far the canvas can be scrolled: the desk shows some pixels beyond its end.
static int scroll_range(int canvas_px, int desk_px, int rulers_px)
{
    const int room = desk_px - rulers_px - 15;
    return canvas_px > room ? canvas_px - room + 10 : 0;
}

static void set_scroll_bar(int bar, LONG position, LONG largest)
{
    SCROLLINFO info = {};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_POS | SIF_PAGE;
    info.nMax = largest;
    info.nPos = position;
    SetScrollInfo(g_canvas.desk, bar, &info, TRUE);
}

static void place_canvas()
{
    const FrameLayout& layout = g_canvas.layout;
    const View& view = g_open.view;
    SetWindowPos(g_canvas.canvas, nullptr, layout.canvas_left - g_canvas.scroll.x,
                 layout.canvas_top - g_canvas.scroll.y, view.shown_width_px(), view.shown_height_px(),
                 SWP_NOZORDER | SWP_NOACTIVATE);
}

void canvas_update_layout()
{
    if (!g_canvas.desk)
        return;
    const double zoom_before = g_canvas.laid_out_zoom;
    divide_frame();
    place_windows();
    geo_apply_label_size(g_open.document, g_open.view);

    const FrameLayout& layout = g_canvas.layout;
    const View& view = g_open.view;
    g_canvas.scroll_max = {scroll_range(view.shown_width_px(), layout.desk_width, layout.canvas_left),
                           scroll_range(view.shown_height_px(), layout.desk_bottom, layout.canvas_top)};
    const double grown = zoom_before / view.zoom;
    g_canvas.scroll.x = std::clamp<LONG>(static_cast<LONG>(g_canvas.scroll.x * grown), 0, g_canvas.scroll_max.x);
    g_canvas.scroll.y = std::clamp<LONG>(static_cast<LONG>(g_canvas.scroll.y * grown), 0, g_canvas.scroll_max.y);
    g_canvas.laid_out_zoom = view.zoom;

    set_scroll_bar(SB_VERT, g_canvas.scroll.y, g_canvas.scroll_max.y);
    set_scroll_bar(SB_HORZ, g_canvas.scroll.x, g_canvas.scroll_max.x);
    place_canvas();
    InvalidateRect(g_canvas.desk, nullptr, TRUE);
    canvas_repaint();
}

void canvas_frame_resized(int client_width, int client_height)
{
    g_canvas.layout.client_width = client_width;
    g_canvas.layout.client_height = client_height;
    canvas_update_layout();
}

void canvas_repaint()
{
    InvalidateRect(g_canvas.canvas, nullptr, FALSE);
    InvalidateRect(g_canvas.sheet_panel, nullptr, TRUE);
}

void canvas_hide_windows(bool hidden)
{
    g_canvas.work_hidden = hidden;
    ShowWindow(g_canvas.canvas, hidden ? SW_HIDE : SW_SHOW);
    ShowWindow(g_canvas.desk, hidden ? SW_HIDE : SW_SHOW);
    InvalidateRect(g_canvas.sheet_panel, nullptr, TRUE);
}

static void register_class(HINSTANCE instance, const char* name, UINT style, WNDPROC procedure, int background)
{
    WNDCLASSA window = {};
    window.style = style;
    window.lpfnWndProc = procedure;
    window.hInstance = instance;
    window.hCursor = LoadCursorA(nullptr, IDC_ARROW);
    window.hbrBackground = reinterpret_cast<HBRUSH>(static_cast<INT_PTR>(background + 1));
    window.lpszClassName = name;
    RegisterClassA(&window);
}

void canvas_register_classes(HINSTANCE instance)
{
    register_class(instance, "TextMainWin:Child", 0, TextMainWinProc, COLOR_BTNFACE);
    register_class(instance, "TextMainSel:Child", CS_DBLCLKS, TextMainSelProc, COLOR_BTNFACE);
    register_class(instance, "Text:CHILD", CS_DBLCLKS, TextChildProc, COLOR_WINDOW);
}

static HWND create(const char* name, HWND parent, DWORD style)
{
    return CreateWindowExA(0, name, "text", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | style, 0, 0, 0, 0, parent,
                           nullptr, nullptr, nullptr);
}

void canvas_create_windows(HWND frame)
{
    g_canvas.sheet_panel = create("TextMainSel:Child", frame, 0);
    g_canvas.desk = create("TextMainWin:Child", frame, WS_HSCROLL | WS_VSCROLL);
    g_canvas.canvas = create("Text:CHILD", g_canvas.desk, 0);
    g_document_events.repaint = canvas_repaint;
    g_document_events.layout = canvas_update_layout;
}

static LONG scrolled(LONG position, WORD code, LONG target, LONG largest)
{
    constexpr LONG line_px = 10, page_px = 100;
    switch (code) {
    case SB_LINEUP:
        position -= line_px;
        break;
    case SB_LINEDOWN:
        position += line_px;
        break;
    case SB_PAGEUP:
        position -= page_px;
        break;
    case SB_PAGEDOWN:
        position += page_px;
        break;
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK:
        position = target;
        break;
    case SB_TOP:
        position = 0;
        break;
    case SB_BOTTOM:
        position = largest;
        break;
    }
    return std::clamp<LONG>(position, 0, largest);
}

static void scroll_desk(int bar, WPARAM wparam)
{
    const bool vertical = bar == SB_VERT;
    LONG& position = vertical ? g_canvas.scroll.y : g_canvas.scroll.x;
    const LONG largest = vertical ? g_canvas.scroll_max.y : g_canvas.scroll_max.x;
    const LONG target = scrolled(position, LOWORD(wparam), static_cast<short>(HIWORD(wparam)), largest);
    if (target == position)
        return;
    position = target;
    set_scroll_bar(bar, position, largest);
    place_canvas();
    InvalidateRect(g_canvas.desk, nullptr, TRUE);
    UpdateWindow(g_canvas.desk);
    UpdateWindow(g_canvas.canvas);
}

LRESULT CALLBACK TextMainWinProc(HWND desk, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_PAINT: {
        PaintDc dc(desk);
        draw_work_area_border(
            dc, g_open.view,
            {g_canvas.layout.canvas_left - g_canvas.scroll.x, g_canvas.layout.canvas_top - g_canvas.scroll.y});
        return 0;
    }
    case WM_HSCROLL:
        scroll_desk(SB_HORZ, wparam);
        return 0;
    case WM_VSCROLL:
        scroll_desk(SB_VERT, wparam);
        return 0;
    case WM_MOUSEWHEEL:
        scroll_desk(SB_VERT, static_cast<short>(HIWORD(wparam)) < 0 ? SB_PAGEDOWN : SB_PAGEUP);
        return 0;
    }
    return DefWindowProcA(desk, message, wparam, lparam);
}

LRESULT CALLBACK TextMainSelProc(HWND panel, UINT message, WPARAM wparam, LPARAM lparam)
{
    return DefWindowProcA(panel, message, wparam, lparam);
}
