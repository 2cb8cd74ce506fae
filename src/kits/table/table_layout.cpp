// Where the cells lie in the window, and scrolling: by whole rows and by pixels of the columns. Row 0 and column 0
// stay.
#include "kits/table/table_state.h"

int row_height(const Table& table, int row)
{
    const int height = table.rows[row].height_px;
    return height == Row::by_font ? table.font_row_px : height;
}

static SIZE client_size(const Table& table)
{
    RECT client;
    GetClientRect(table.window, &client);
    return {client.right, client.bottom};
}

// The last column of a strip reaches to its edge; its line lies outside.
int column_width(const Table& table, int column)
{
    const int width = table.widths_px[column];
    if (table.use != TableUse::show || column != table.last_column())
        return width;
    int before = 0;
    for (int other = 0; other < column; other++)
        before += table.widths_px[other];
    return std::max<int>(width, client_size(table).cx + 1 - before);
}

static int data_width(const Table& table)
{
    int width = 0;
    for (int column = 1; column <= table.last_column(); column++)
        width += table.widths_px[column];
    return width;
}

RECT cell_area(const Table& table, int row, int column)
{
    RECT area{};
    if (column > 0) {
        area.left = table.widths_px[0] - table.left_px;
        for (int before = 1; before < column; before++)
            area.left += table.widths_px[before];
    }
    if (row > 0) {
        area.top = row_height(table, 0);
        for (int before = table.top_row; before < row; before++)
            area.top += row_height(table, before);
        for (int above = row; above < table.top_row; above++)
            area.top -= row_height(table, above);
    }
    area.right = area.left + column_width(table, column);
    area.bottom = area.top + row_height(table, row);
    return area;
}

// The row and the column of a point; the number after the last one where the table ends before it.
static TableCell place_at(const Table& table, POINT point)
{
    int row = 0;
    if (int bottom = row_height(table, 0); point.y >= bottom)
        for (row = table.top_row; row <= table.last_row() && point.y >= (bottom += row_height(table, row));)
            row++;
    int column = 0;
    if (int right = table.widths_px[0]; point.x >= right)
        for (column = 1, right -= table.left_px;
             column <= table.last_column() && point.x >= (right += column_width(table, column));)
            column++;
    return {row, column};
}

std::optional<TableCell> cell_at(const Table& table, POINT point)
{
    const TableCell place = place_at(table, point);
    const bool is_cell = point.x >= 0 && point.y >= 0 && table.holds(place.row, place.column);
    return is_cell ? std::optional(place) : std::nullopt;
}

TableCell nearest_cell(const Table& table, POINT point)
{
    const TableCell place = place_at(table, point), last = last_cell(table);
    return {std::min(place.row, last.row), std::min(place.column, last.column)};
}

int border_at(const Table& table, POINT point)
{
    constexpr int reach_px = 4;
    if (table.use == TableUse::show || point.y < 0 || point.y >= row_height(table, 0))
        return -1;
    int right = table.widths_px[0];
    for (int column = 0; column <= table.last_column(); column++) {
        if (column == 1)
            right -= table.left_px;
        if (column > 0)
            right += table.widths_px[column];
        const bool covered = column > 0 && right < table.widths_px[0];
        if (table.widths_px[column] > 0 && !covered && std::abs(point.x - right) <= reach_px)
            return column;
    }
    return -1;
}

static int rows_that_fit(const Table& table, int last, int height)
{
    int count = 0;
    for (int row = last; row >= 1 && (height -= row_height(table, row)) >= 0; row--)
        count++;
    return count;
}

int rows_on_page(const Table& table)
{
    const int height = client_size(table).cy - row_height(table, 0);
    return std::max(rows_that_fit(table, table.last_row(), height), 1);
}

static void set_scroll_bar(HWND window, int bar, bool needed, int most, int page, int position)
{
    const SCROLLINFO wanted{sizeof wanted,
                            SIF_RANGE | SIF_PAGE | SIF_POS,
                            0,
                            needed ? most : 0,
                            needed ? static_cast<UINT>(page) : 1,
                            needed ? position : 0,
                            0};
    SCROLLINFO present{sizeof present, SIF_RANGE | SIF_PAGE | SIF_POS, 0, 0, 0, 0, 0};
    GetScrollInfo(window, bar, &present);
    if (present.nMax != wanted.nMax || present.nPage != wanted.nPage || present.nPos != wanted.nPos)
        SetScrollInfo(window, bar, &wanted, TRUE);
}

void update_scroll_bars(Table& table)
{
    const LONG style = GetWindowLongA(table.window, GWL_STYLE);
    const int bar_width = GetSystemMetrics(SM_CXVSCROLL), bar_height = GetSystemMetrics(SM_CYHSCROLL);
    SIZE room = client_size(table);  // without any bar
    room.cx += style & WS_VSCROLL ? bar_width : 0;
    room.cy += style & WS_HSCROLL ? bar_height : 0;
    room.cx -= table.widths_px[0];
    room.cy -= row_height(table, 0);

    const int width = data_width(table);
    bool across = width > room.cx;
    const bool down = rows_that_fit(table, table.last_row(), room.cy - (across ? bar_height : 0)) < table.last_row();
    room.cx -= down ? bar_width : 0;
    across = across || width > room.cx;
    room.cy -= across ? bar_height : 0;

    const int page = std::max(rows_that_fit(table, table.last_row(), room.cy), 1);
    table.top_row = std::clamp(table.top_row, 1, std::max(table.last_row() - page + 1, 1));
    table.left_px = std::clamp(table.left_px, 0, std::max<int>(width - room.cx, 0));
    set_scroll_bar(table.window, SB_VERT, down, table.last_row() - 1, page, table.top_row - 1);
    set_scroll_bar(table.window, SB_HORZ, across, width - 1, std::max<int>(room.cx, 1), table.left_px);
}

void scroll_to(Table& table, int top_row, int left_px)
{
    end_edit(table, EditEnd::left);
    table.top_row = top_row;
    table.left_px = left_px;
    update_scroll_bars(table);
    ask_repaint(table);
}

void show_cell(Table& table, TableCell cell)
{
    if (!table.holds(cell.row, cell.column) || cell.row == 0)
        return;
    const SIZE client = client_size(table);
    int top_row = std::min(table.top_row, cell.row);
    const int fitting = rows_that_fit(table, cell.row, client.cy - row_height(table, 0));
    top_row = std::max(top_row, cell.row - std::max(fitting, 1) + 1);

    int left_px = table.left_px;
    if (cell.column > 0) {
        const RECT area = cell_area(table, cell.row, cell.column);
        if (area.right > client.cx)
            left_px += area.right - client.cx;
        if (area.left - (left_px - table.left_px) < table.widths_px[0])
            left_px = area.left + table.left_px - table.widths_px[0];
    }
    if (top_row != table.top_row || left_px != table.left_px)
        scroll_to(table, top_row, left_px);
}

void CKTBLShowTopLeft(HWND window)
{
    if (const auto table = table_of(window))
        scroll_to(*table, 1, 0);
}

std::optional<TableCell> CKTBLHitTest(HWND window, POINT client)
{
    const auto table = table_of(window);
    return table ? cell_at(*table, client) : std::nullopt;
}
