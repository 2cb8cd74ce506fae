// The window: its class, its procedure and what belongs to it alone.
#include <utility>

#include "kits/table/table_state.h"
#include "support/clipboard.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"
#include "support/window_class.h"

static const char* const class_name = "CKTBL32";

// Dialog templates name the class, so it is there before the first dialog.
static const ATOM table_class = register_window_class({.name = class_name,
                                                       .procedure = CKTBLWindowProc,
                                                       .style = CS_DBLCLKS,
                                                       .own_bytes = sizeof(LONG_PTR),
                                                       .takes_letters = true});

std::shared_ptr<Table> table_of(HWND window)
{
    if (!window || GetClassLongPtrA(window, GCW_ATOM) != table_class)
        return nullptr;
    const auto owner = reinterpret_cast<std::shared_ptr<Table>*>(GetWindowLongPtrA(window, 0));
    return owner ? *owner : nullptr;
}

static void create_state(HWND window)
{
    auto table = std::make_shared<Table>();
    table->window = window;
    SetWindowLongPtrA(window, 0, reinterpret_cast<LONG_PTR>(new std::shared_ptr<Table>(table)));
    // One thin line round every table, whatever its template says.
    SetWindowLongPtrA(window, GWL_STYLE, GetWindowLongPtrA(window, GWL_STYLE) | WS_BORDER | WS_CLIPCHILDREN);
    SetWindowLongPtrA(window, GWL_EXSTYLE,
                      GetWindowLongPtrA(window, GWL_EXSTYLE) & ~(WS_EX_CLIENTEDGE | WS_EX_STATICEDGE));
    set_table_font(*table, table->font);
}

void ask_repaint(Table& table)
{
    if (!std::exchange(table.repaint_asked, true))  // filling a table asks thousands of times
        InvalidateRect(table.window, nullptr, FALSE);
}

int text_height_of(HFONT font)
{
    WindowDc dc(nullptr);
    Selected selected(dc, font);
    TEXTMETRICA metrics;
    GetTextMetricsA(dc, &metrics);
    return metrics.tmHeight;
}

void set_table_font(Table& table, HFONT font)
{
    table.font = font ? font : static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    table.sized_fonts.clear();
    table.font_row_px = text_height_of(table.font) + 6;
    update_scroll_bars(table);
    ask_repaint(table);
}

HFONT font_for(Table& table, int text_size)
{
    if (text_size == 0)
        return table.font;
    UniqueFont& font = table.sized_fonts[text_size];
    if (!font) {
        LOGFONTA log;
        GetObjectA(table.font, sizeof log, &log);
        log.lfHeight = -MulDiv(text_size, GetDeviceCaps(WindowDc(nullptr), LOGPIXELSY), 720);
        log.lfWidth = 0;
        font.reset(CreateFontIndirectA(&log));
    }
    return font.get();
}

void CKTBLSetFlags(HWND window, TableUse use)
{
    const auto table = table_of(window);
    if (!table)
        return;
    table->use = use;
    trim_selection(*table);
    ask_repaint(*table);
}

static void paint_window(Table& table)
{
    table.repaint_asked = false;
    const PaintAtOnce dc(table.window);
    const Selected font(dc, table.font);
    paint_table(table, dc);
}

// Tells by its colour that keys go to the table: it may have no selected cell that shows it.
static void paint_border(HWND window, bool has_focus)
{
    RECT area;
    GetWindowRect(window, &area);
    OffsetRect(&area, -area.left, -area.top);
    HDC dc = GetWindowDC(window);
    FrameRect(dc, &area, GetSysColorBrush(has_focus ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW));
    ReleaseDC(window, dc);
}

void copy_selection(const Table& table)
{
    const std::string text = selected_text(table);
    if (!text.empty())
        write_clipboard_text(table.window, text);
}

LRESULT CALLBACK CKTBLWindowProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_NCCREATE)
        create_state(window);
    const auto table = table_of(window);
    if (!table)
        return DefWindowProcW(window, message, wparam, lparam);

    switch (message) {
    case WM_NCDESTROY:
        delete reinterpret_cast<std::shared_ptr<Table>*>(SetWindowLongPtrA(window, 0, 0));
        break;
    case WM_SETFONT:
        return set_table_font(*table, reinterpret_cast<HFONT>(wparam)), 0;
    case WM_GETFONT:
        return reinterpret_cast<LRESULT>(table->font);
    case WM_SIZE:
        update_scroll_bars(*table);
        ask_repaint(*table);
        return 0;
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        paint_border(window, message == WM_SETFOCUS);
        [[fallthrough]];
    case WM_ENABLE:
        ask_repaint(*table);
        return 0;
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        return paint_window(*table), 0;
    case WM_NCPAINT:
        DefWindowProcW(window, message, wparam, lparam);
        return paint_border(window, GetFocus() == window), 0;
    case WM_GETDLGCODE:
        return wanted_keys(*table, reinterpret_cast<const MSG*>(lparam));
    case WM_KEYDOWN:
        if (press_key(*table, wparam))
            return 0;
        break;
    case WM_CHAR:
        return type_character(*table, wparam), 0;
    case WM_COPY:
        return copy_selection(*table), 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        return press_mouse(*table, mouse_point(lparam), wparam, message == WM_LBUTTONDBLCLK), 0;
    case WM_MOUSEMOVE:
        return drag_mouse(*table, mouse_point(lparam)), 0;
    case WM_TIMER:
        if (wparam == drag_timer)
            return drag_mouse(*table, mouse_point_in(window)), 0;
        break;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        return end_drag(*table), 0;
    case WM_SETCURSOR:
        if (LOWORD(lparam) != HTCLIENT || border_at(*table, mouse_point_in(window)) < 0)
            break;
        return SetCursor(LoadCursorA(nullptr, IDC_SIZEWE)), TRUE;
    case WM_MOUSEWHEEL:
        return turn_wheel(*table, GET_WHEEL_DELTA_WPARAM(wparam)), 0;
    case WM_VSCROLL:
        return move_scroll_bar(*table, SB_VERT, LOWORD(wparam)), 0;
    case WM_HSCROLL:
        return move_scroll_bar(*table, SB_HORZ, LOWORD(wparam)), 0;
    case table_edit_request:
        return open_editor(*table, *reinterpret_cast<const TableEdit*>(lparam)), 0;
    case table_edit_ended: {
        const auto& edit = *reinterpret_cast<const TableEdit*>(lparam);
        return CKTBLSetText(window, edit.row, edit.column, edit.text), 0;
    }
    }
    return DefWindowProcW(window, message, wparam, lparam);
}
