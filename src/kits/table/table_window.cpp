// The window: its procedure, keys, mouse and clipboard.
#include <cstring>
#include <utility>

#include "kits/table/table_state.h"

static const char* const class_name = "CKTBL32";
static constexpr UINT_PTR drag_timer = 1;
static constexpr int line_px = 20;  // by which the columns are scrolled

// Dialog templates name the class, so it is there before the first dialog.
static const ATOM table_class = [] {
    WNDCLASSA wc{};
    wc.style = CS_DBLCLKS;
    wc.lpfnWndProc = CKTBLWindowProc;
    wc.cbWndExtra = sizeof(LONG_PTR);
    wc.hInstance = GetModuleHandleA(nullptr);
    wc.hCursor = LoadCursorA(nullptr, IDC_ARROW);
    wc.lpszClassName = class_name;
    return RegisterClassA(&wc);
}();

std::shared_ptr<Table> table_of(HWND window)
{
    if (!window || GetClassLongPtrA(window, GCW_ATOM) != table_class)
        return nullptr;
    const auto owner = reinterpret_cast<std::shared_ptr<Table>*>(GetWindowLongPtrA(window, 0));
    return owner ? *owner : nullptr;
}

static bool create_state(HWND window)
{
    auto table = std::make_shared<Table>();
    table->window = window;
    SetWindowLongPtrA(window, 0, reinterpret_cast<LONG_PTR>(new std::shared_ptr<Table>(table)));
    // One thin line round every table, whatever its template says.
    SetWindowLongPtrA(window, GWL_STYLE, GetWindowLongPtrA(window, GWL_STYLE) | WS_BORDER | WS_CLIPCHILDREN);
    SetWindowLongPtrA(window, GWL_EXSTYLE,
                      GetWindowLongPtrA(window, GWL_EXSTYLE) & ~(WS_EX_CLIENTEDGE | WS_EX_STATICEDGE));
    set_table_font(*table, table->font);
    return true;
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
    PaintDc dc(table.window);
    RECT client;
    GetClientRect(table.window, &client);
    MemoryDc picture(dc, std::max(client.right, 1L), std::max(client.bottom, 1L));
    Selected font(picture, table.font);
    paint_table(table, picture);
    BitBlt(dc, 0, 0, client.right, client.bottom, picture, 0, 0, SRCCOPY);
}

static void paint_border(HWND window)
{
    RECT area;
    GetWindowRect(window, &area);
    OffsetRect(&area, -area.left, -area.top);
    HDC dc = GetWindowDC(window);
    FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
    ReleaseDC(window, dc);
}

static void copy_selection(const Table& table)
{
    const std::string text = selected_text(table);
    if (text.empty() || !OpenClipboard(table.window))
        return;
    EmptyClipboard();
    if (HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, text.size() + 1)) {
        std::memcpy(GlobalLock(block), text.c_str(), text.size() + 1);
        GlobalUnlock(block);
        if (!SetClipboardData(CF_TEXT, block))
            GlobalFree(block);
    }
    CloseClipboard();
}

// ---- Keys

// The next row or column that is not hidden, or the one where it started.
template <class Size>
static int next_shown(int from, int step, int last, Size size)
{
    for (int next = from + step; next >= 1 && next <= last; next += step)
        if (size(next) > 0)
            return next;
    return from;
}

static TableCell next_cell(const Table& table, TableCell from, int rows, int columns)
{
    return {
        rows ? next_shown(from.row, rows, table.last_row(), [&](int row) { return row_height(table, row); }) : from.row,
        columns
            ? next_shown(from.column, columns, table.last_column(), [&](int column) { return table.widths_px[column]; })
            : from.column};
}

static TableCell last_cell(const Table& table)
{
    return next_cell(table, {table.last_row() + 1, table.last_column() + 1}, -1, -1);
}
static TableCell first_cell(const Table& table) { return next_cell(table, {0, 0}, 1, 1); }

// The cell that follows in reading order; the same one at the end of the table.
static TableCell cell_after(const Table& table, TableCell cell, int step)
{
    TableCell next = next_cell(table, cell, 0, step);
    if (next != cell)
        return next;
    next = next_cell(table, cell, step, 0);
    if (next != cell)
        next.column = step > 0 ? first_cell(table).column : last_cell(table).column;
    return next;
}

static std::optional<TableCell> cell_by_key(const Table& table, WPARAM key, bool ctrl, bool shift)
{
    const TableCell from = table.cursor, first = first_cell(table), last = last_cell(table);
    const bool by_rows = table.use != TableUse::edit;
    switch (key) {
    case VK_UP:
        return next_cell(table, from, -1, 0);
    case VK_DOWN:
        return next_cell(table, from, 1, 0);
    case VK_LEFT:
        return next_cell(table, from, 0, -1);
    case VK_RIGHT:
        return next_cell(table, from, 0, 1);
    case VK_HOME:
        return TableCell{ctrl || by_rows ? first.row : from.row, first.column};
    case VK_END:
        return TableCell{ctrl || by_rows ? last.row : from.row, by_rows ? from.column : last.column};
    case VK_PRIOR:
        return TableCell{std::max(from.row - rows_on_page(table), first.row), from.column};
    case VK_NEXT:
        return TableCell{std::min(from.row + rows_on_page(table), last.row), from.column};
    case VK_TAB:
        if (!by_rows)
            return cell_after(table, from, shift ? -1 : 1);
    }
    return std::nullopt;
}

bool press_key(Table& table, WPARAM key)
{
    const bool ctrl = GetKeyState(VK_CONTROL) < 0, shift = GetKeyState(VK_SHIFT) < 0;
    if (table.use == TableUse::show || table.last_row() == 0 || table.last_column() == 0)
        return false;
    if (ctrl && key == 'A')
        return select_all(table), true;
    if (ctrl && (key == 'C' || key == VK_INSERT))
        return copy_selection(table), true;
    if (table.use == TableUse::edit && (key == VK_F2 || key == VK_DELETE)) {
        const TableCell cell = table.cursor;
        request_edit(table, cell, key == VK_F2 ? text_of(table, cell.row, cell.column) : "");
        return true;
    }
    if (table.use == TableUse::select_rows && (key == VK_LEFT || key == VK_RIGHT)) {
        scroll_to(table, table.top_row, table.left_px + (key == VK_LEFT ? -line_px : line_px));
        return true;
    }
    const auto cell = cell_by_key(table, key, ctrl, shift);
    if (!cell)
        return false;
    if (shift && key != VK_TAB)
        select_to(table, *cell);
    else
        select_cell(table, *cell);
    return true;
}

static void type_character(Table& table, WPARAM character)
{
    if (table.use != TableUse::edit || !table.holds(table.cursor.row, table.cursor.column) || character < ' ' ||
        (GetKeyState(VK_CONTROL) < 0) != (GetKeyState(VK_MENU) < 0))
        return;  // AltGr counts as both
    request_edit(table, table.cursor, text_of(table, table.cursor.row, table.cursor.column));
    if (table.editor)
        SendMessageA(table.editor, WM_CHAR, character, 0);  // in place of the old text, which is marked
}

// Tab goes from cell to cell and leaves the table after the last one.
static LRESULT wanted_keys(const Table& table, const MSG* key)
{
    const LRESULT wanted = table.use == TableUse::show ? 0 : DLGC_WANTARROWS | DLGC_WANTCHARS;
    if (table.use != TableUse::edit || !key || key->wParam != VK_TAB || GetKeyState(VK_CONTROL) < 0)
        return wanted;
    const int step = GetKeyState(VK_SHIFT) < 0 ? -1 : 1;
    return cell_after(table, table.cursor, step) != table.cursor ? wanted | DLGC_WANTMESSAGE : wanted;
}

// ---- Mouse

static void begin_drag(Table& table, Table::Drag drag)
{
    table.drag = drag;
    SetCapture(table.window);
    if (drag == Table::Drag::selecting)
        SetTimer(table.window, drag_timer, 60, nullptr);  // scrolls while the mouse rests outside
}

static void end_drag(Table& table)
{
    if (std::exchange(table.drag, Table::Drag::none) == Table::Drag::none)
        return;
    KillTimer(table.window, drag_timer);
    ReleaseCapture();
}

static void press_mouse(Table& table, POINT point, WPARAM keys, bool twice)
{
    if (table.use == TableUse::show)
        return;
    end_edit(table, EditEnd::left);
    SetFocus(table.window);
    if (const int column = border_at(table, point); column >= 0) {
        table.dragged_column = column;
        begin_drag(table, Table::Drag::widening);
        return;
    }
    const auto cell = cell_at(table, point);
    if (!cell)
        return;

    if (cell->row > 0 && keys & MK_SHIFT)
        select_to(table, *cell);
    else if (cell->row > 0 && keys & MK_CONTROL)
        toggle_cell(table, *cell);
    else if (cell->row > 0 && !twice)
        select_cell(table, *cell);
    SendMessageA(table.window, twice ? table_double_click : table_button_down, cell->column, cell->row);

    // Whoever was told may have opened a dialog, another cell or an edit.
    if (table.editor || GetFocus() != table.window || cell->row == 0)
        return;
    if (!twice)
        begin_drag(table, Table::Drag::selecting);
    else if (table.use == TableUse::edit && cell->column > 0 && table.cursor == *cell)
        request_edit(table, *cell, text_of(table, cell->row, cell->column));
}

static void drag_mouse(Table& table, POINT point)
{
    if (table.drag == Table::Drag::widening) {
        constexpr int narrowest_px = 8;
        const int left = cell_area(table, 0, table.dragged_column).left;
        CKTBLSetColumnWidth(table.window, table.dragged_column, std::max<int>(point.x - left, narrowest_px));
    } else if (table.drag == Table::Drag::selecting) {
        RECT client;
        GetClientRect(table.window, &client);
        const int titles = row_height(table, 0);
        const POINT inside{
            std::clamp<LONG>(point.x, table.widths_px[0], std::max<LONG>(client.right - 1, table.widths_px[0])),
            std::clamp<LONG>(point.y, titles, std::max<LONG>(client.bottom - 1, titles))};
        TableCell cell = cell_at(table, inside).value_or(last_cell(table));
        if (point.y < titles)
            cell.row = next_cell(table, {table.top_row, 1}, -1, 0).row;
        if (cell != table.cursor)
            select_to(table, cell);
    }
}

static void turn_wheel(Table& table, int delta)
{
    UINT lines = 3;
    SystemParametersInfoA(SPI_GETWHEELSCROLLLINES, 0, &lines, 0);
    const int step = lines == WHEEL_PAGESCROLL ? rows_on_page(table) : static_cast<int>(lines);
    table.wheel_rest += delta * step;
    const int rows = table.wheel_rest / WHEEL_DELTA;
    table.wheel_rest %= WHEEL_DELTA;
    if (rows)
        scroll_to(table, table.top_row - rows, table.left_px);
}

static void move_scroll_bar(Table& table, int bar, int action)
{
    const bool down = bar == SB_VERT;
    SCROLLINFO info{sizeof info, SIF_ALL, 0, 0, 0, 0, 0};
    GetScrollInfo(table.window, bar, &info);
    const int line = down ? 1 : line_px, page = std::max<int>(info.nPage, 1);
    int position = info.nPos;
    switch (action) {
    case SB_LINEUP:
        position -= line;
        break;
    case SB_LINEDOWN:
        position += line;
        break;
    case SB_PAGEUP:
        position -= page;
        break;
    case SB_PAGEDOWN:
        position += page;
        break;
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION:
        position = info.nTrackPos;
        break;
    case SB_TOP:
        position = 0;
        break;
    case SB_BOTTOM:
        position = info.nMax;
        break;
    default:
        return;
    }
    scroll_to(table, down ? position + 1 : table.top_row, down ? table.left_px : position);
}

static POINT point_of(LPARAM lparam)
{
    return {static_cast<short>(LOWORD(lparam)), static_cast<short>(HIWORD(lparam))};
}

LRESULT CALLBACK CKTBLWindowProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_NCCREATE)
        create_state(window);
    const auto table = table_of(window);
    if (!table)
        return DefWindowProcA(window, message, wparam, lparam);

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
    case WM_ENABLE:
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        ask_repaint(*table);
        return 0;
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        return paint_window(*table), 0;
    case WM_NCPAINT:
        DefWindowProcA(window, message, wparam, lparam);
        return paint_border(window), 0;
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
        return press_mouse(*table, point_of(lparam), wparam, message == WM_LBUTTONDBLCLK), 0;
    case WM_MOUSEMOVE:
        return drag_mouse(*table, point_of(lparam)), 0;
    case WM_TIMER:
        if (wparam == drag_timer) {
            POINT point;
            GetCursorPos(&point);
            ScreenToClient(window, &point);
            return drag_mouse(*table, point), 0;
        }
        break;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        return end_drag(*table), 0;
    case WM_SETCURSOR: {
        POINT point;
        GetCursorPos(&point);
        ScreenToClient(window, &point);
        if (LOWORD(lparam) != HTCLIENT || border_at(*table, point) < 0)
            break;
        return SetCursor(LoadCursorA(nullptr, IDC_SIZEWE)), TRUE;
    }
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
    return DefWindowProcA(window, message, wparam, lparam);
}
