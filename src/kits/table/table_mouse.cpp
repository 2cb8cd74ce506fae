#include <utility>

#include "kits/table/table_state.h"
#include "support/scrolling.h"

static void begin_drag(Table& table, Table::Drag drag)
{
    table.drag = drag;
    SetCapture(table.window);
    if (drag == Table::Drag::pressed)
        SetTimer(table.window, drag_timer, 60, nullptr);  // scrolls while the mouse rests outside
}

void end_drag(Table& table)
{
    if (std::exchange(table.drag, Table::Drag::none) == Table::Drag::none)
        return;
    KillTimer(table.window, drag_timer);
    ReleaseCapture();
}

void press_mouse(Table& table, POINT point, WPARAM keys, bool twice)
{
    if (table.use == TableUse::show)
        return;
    table.press = {point};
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
        begin_drag(table, Table::Drag::pressed);
    else if (table.use == TableUse::edit && cell->column > 0 && table.cursor == *cell)
        request_edit(table, *cell, text_of(table, cell->row, cell->column));
}

void drag_mouse(Table& table, POINT point)
{
    if (table.drag == Table::Drag::pressed && table.press.is_far_from(point))  // no click beside the edge of a row
        table.drag = Table::Drag::selecting;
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
        TableCell cell = nearest_cell(table, inside);
        if (point.y < titles)
            cell.row = next_cell(table, {table.top_row, 1}, -1, 0).row;
        if (cell != table.cursor)
            select_to(table, cell);
    }
}

void turn_wheel(Table& table, int delta)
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

void move_scroll_bar(Table& table, int bar, int action)
{
    const bool down = bar == SB_VERT;
    const int position = scrolled_position(table.window, bar, action, down ? 1 : line_px);
    scroll_to(table, down ? position + 1 : table.top_row, down ? table.left_px : position);
}
