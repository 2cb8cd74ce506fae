#include "canvas/work_windows.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/label_picture.h"
#include "canvas/mouse.h"
#include "canvas/picking.h"
#include "geometry/orientation.h"
#include "geometry/selection.h"
#include "support/gdi.h"
#include "support/scrolling.h"
#include "support/window_class.h"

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

void canvas_divide_frame()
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
    layout.desk_height = std::max(layout.client_height - toolbar_px - status_bar_px - layout.second_bar, 0);
}

static void place_windows()
{
    const FrameLayout& layout = g_canvas.layout;
    const int top = layout.second_bar + toolbar_px;
    MoveWindow(g_canvas.desk, 0, top, layout.desk_width, layout.desk_height, TRUE);
    MoveWindow(g_canvas.sheet_panel, layout.desk_width, top, layout.panel_width, layout.desk_height, TRUE);
}

// How far the canvas can be scrolled: the desk shows some pixels beyond its end.
static int scroll_range(int canvas_px, int desk_px)
{
    const int beyond = g_canvas.rulers ? 60 : 40;
    return canvas_px > desk_px - beyond + 11 ? std::max(canvas_px - desk_px + beyond, 0) : 0;
}

static void set_scroll_bar(int bar, LONG position, LONG largest)
{
    const int shown = bar == SB_VERT ? g_canvas.layout.desk_height : g_canvas.layout.desk_width;
    SCROLLINFO info = {};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_POS | SIF_PAGE;
    info.nMax = largest + std::max(shown - 1, 0);
    info.nPage = shown;  // the last position is then the largest
    info.nPos = position;
    SetScrollInfo(g_canvas.desk, bar, &info, TRUE);
}

// Scrolled away, the canvas leaves the rulers free.
static void place_canvas()
{
    const POINT corner = g_canvas.canvas_corner(), scroll = g_canvas.scroll;
    const int width = g_open.view.shown_width_px(), height = g_open.view.shown_height_px();
    HideCaret(g_canvas.canvas);  // else its picture moves along
    SetWindowPos(g_canvas.canvas, nullptr, corner.x, corner.y, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
    SetWindowRgn(g_canvas.canvas, CreateRectRgn(scroll.x, scroll.y, width, height), TRUE);  // it owns the region
    ShowCaret(g_canvas.canvas);
}

static void canvas_repaint()
{
    canvas_forget_label_picture();
    InvalidateRect(g_canvas.canvas, nullptr, FALSE);
    InvalidateRect(g_canvas.sheet_panel, nullptr, TRUE);
}

void canvas_update_layout()
{
    if (!g_canvas.desk)
        return;
    canvas_drop_gesture();
    canvas_divide_frame();
    place_windows();
    geo_apply_label_size(g_open.document, g_open.view);

    const FrameLayout& layout = g_canvas.layout;
    const View& view = g_open.view;
    g_canvas.scroll_max = {scroll_range(view.shown_width_px(), layout.desk_width),
                           scroll_range(view.shown_height_px(), layout.desk_height)};
    const double grown = g_canvas.laid_out_zoom / view.zoom;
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
    g_document_events.layout();
}

void canvas_repaint_area(const RECT& area)
{
    canvas_forget_label_picture();
    InvalidateRect(g_canvas.canvas, &area, FALSE);
}

void canvas_hide_windows(bool hidden)
{
    g_canvas.work_hidden = hidden;
    ShowWindow(g_canvas.canvas, hidden ? SW_HIDE : SW_SHOW);
    ShowWindow(g_canvas.desk, hidden ? SW_HIDE : SW_SHOW);
    InvalidateRect(g_canvas.sheet_panel, nullptr, TRUE);
}

void canvas_show_object_menu()
{
    POINT pointer;
    GetCursorPos(&pointer);
    g_canvas_events.show_object_menu(pointer);
}

void canvas_show_object_menu_at_element()
{
    RECT place = {}, seen;
    GetClientRect(g_canvas.canvas, &seen);
    if (!g_open.selection.empty()) {
        place = geo_orient_rect(g_open.view, geo_update_selection_box(g_open.scene(), g_open.selection));
    } else if (g_canvas.caret_shown) {
        POINT caret;
        GetCaretPos(&caret);
        constexpr LONG line_px = 20;
        place = {caret.x, caret.y, caret.x, caret.y + line_px};
    }
    POINT corner = {std::clamp(place.left, seen.left, seen.right), std::clamp(place.bottom, seen.top, seen.bottom)};
    ClientToScreen(g_canvas.canvas, &corner);
    g_canvas_events.show_object_menu(corner);
}

static void scroll_to(int bar, LONG target)
{
    const bool vertical = bar == SB_VERT;
    LONG& position = vertical ? g_canvas.scroll.y : g_canvas.scroll.x;
    const LONG largest = vertical ? g_canvas.scroll_max.y : g_canvas.scroll_max.x;
    target = std::clamp<LONG>(target, 0, largest);
    if (target == position)
        return;
    position = target;
    set_scroll_bar(bar, position, largest);
    place_canvas();
    InvalidateRect(g_canvas.desk, nullptr, TRUE);
    UpdateWindow(g_canvas.desk);
    UpdateWindow(g_canvas.canvas);
}

void canvas_scroll_desk(int bar, int code)
{
    constexpr int line_px = 1, page_px = 100;
    scroll_to(bar, scrolled_position(g_canvas.desk, bar, code, line_px, page_px));
}

void canvas_scroll_to_show(const RECT& area)
{
    RECT desk;
    GetClientRect(g_canvas.desk, &desk);
    const auto shown = [](LONG position, LONG first, LONG last, LONG room) {
        return std::min(std::max(position, last - room), first);
    };
    const int taken = g_canvas.rulers_px();
    scroll_to(SB_HORZ, shown(g_canvas.scroll.x, area.left, area.right, desk.right - taken));
    scroll_to(SB_VERT, shown(g_canvas.scroll.y, area.top, area.bottom, desk.bottom - taken));
}

void canvas_register_classes()
{
    const HBRUSH grey = GetSysColorBrush(COLOR_BTNFACE), white = GetSysColorBrush(COLOR_WINDOW);
    register_window_class({"TextMainWin:Child", TextMainWinProc, grey});
    register_window_class({"TextMainSel:Child", TextMainSelProc, grey, CS_DBLCLKS});
    register_window_class({.name = "Text:CHILD",
                           .procedure = TextChildProc,
                           .background = white,
                           .style = CS_DBLCLKS,
                           .takes_letters = true});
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
    g_shows_element_at = canvas_shows_element_at;
    g_document_events.repaint = canvas_repaint;
    g_document_events.layout = canvas_update_layout;
    g_document_events.leave_tool_mode = [] {  // Tab then leads to a text to go on there, or on from what is selected
        canvas_set_tool(g_open.selection.empty() ? ToolMode::type_text : ToolMode::select);
    };
}
