#include "kits/table/table_state.h"

// The next row or column that is not hidden, or the one where it started.
template <class Size>
static int next_shown(int from, int step, int last, Size size)
{
    for (int next = from + step; next >= 1 && next <= last; next += step)
        if (size(next) > 0)
            return next;
    return from;
}

TableCell next_cell(const Table& table, TableCell from, int rows, int columns)
{
    return {
        rows ? next_shown(from.row, rows, table.last_row(), [&](int row) { return row_height(table, row); }) : from.row,
        columns
            ? next_shown(from.column, columns, table.last_column(), [&](int column) { return table.widths_px[column]; })
            : from.column};
}

TableCell last_cell(const Table& table)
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
        break;
    case VK_RETURN:
        if (!by_rows)
            return next_cell(table, from, 1, 0);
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

void type_character(Table& table, WPARAM character)
{
    if (table.use != TableUse::edit || !table.holds(table.cursor.row, table.cursor.column) || character < ' ' ||
        (GetKeyState(VK_CONTROL) < 0) != (GetKeyState(VK_MENU) < 0))
        return;  // AltGr counts as both
    request_edit(table, table.cursor, text_of(table, table.cursor.row, table.cursor.column));
    if (table.editor)
        SendMessageW(table.editor, WM_CHAR, character, 0);  // in place of the old text, which is marked
}

// Tab and Enter go from cell to cell; after the last one they are the dialog's.
LRESULT wanted_keys(const Table& table, const MSG* key)
{
    const LRESULT wanted = table.use == TableUse::show ? 0 : DLGC_WANTARROWS | DLGC_WANTCHARS;
    if (table.use != TableUse::edit || !key || (key->wParam != VK_TAB && key->wParam != VK_RETURN) ||
        GetKeyState(VK_CONTROL) < 0)
        return wanted;
    const auto next = cell_by_key(table, key->wParam, false, GetKeyState(VK_SHIFT) < 0);
    return next != table.cursor ? wanted | DLGC_WANTMESSAGE : wanted;
}
