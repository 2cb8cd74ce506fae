// Which cells are selected: blocks that do not overlap, from top to bottom.
#include <tuple>

#include "kits/table/table_state.h"

// What is left of a block when a hole is cut into it.
static void add_rest(std::vector<TableBlock>& rest, const TableBlock& block, const TableBlock& hole)
{
    const int top = std::max(block.top, hole.top), bottom = std::min(block.bottom, hole.bottom);
    if (top > bottom || hole.right < block.left || block.right < hole.left) {
        rest.push_back(block);
        return;
    }
    if (block.top < top)
        rest.push_back({block.left, block.top, block.right, top - 1});
    if (block.left < hole.left)
        rest.push_back({block.left, top, hole.left - 1, bottom});
    if (hole.right < block.right)
        rest.push_back({hole.right + 1, top, block.right, bottom});
    if (bottom < block.bottom)
        rest.push_back({block.left, bottom + 1, block.right, block.bottom});
}

static void set_selection(Table& table, std::vector<TableBlock> blocks)
{
    std::sort(blocks.begin(), blocks.end(),
              [](const auto& a, const auto& b) { return std::tie(a.top, a.left) < std::tie(b.top, b.left); });
    if (blocks == table.selection)
        return;
    table.selection = std::move(blocks);
    ask_repaint(table);
    SendMessageA(table.window, table_selection_changed, 0, 0);
}

// The part of a block that can be selected: data rows, and all of a row where rows are selected.
static std::vector<TableBlock> selectable(const Table& table, TableBlock block)
{
    const bool whole_rows = table.use != TableUse::edit;
    block.left = whole_rows ? 0 : std::max(block.left, 1);
    block.right = whole_rows ? table.last_column() : std::min(block.right, table.last_column());
    block.top = std::max(block.top, 1);
    block.bottom = std::min(block.bottom, table.last_row());
    if (table.use == TableUse::show || block.left > block.right || block.top > block.bottom)
        return {};
    return {block};
}

static TableCell nearest_data_cell(const Table& table, TableCell cell)
{
    return {std::clamp(cell.row, 1, std::max(table.last_row(), 1)),
            std::clamp(cell.column, 1, std::max(table.last_column(), 1))};
}

bool is_selected(const Table& table, int row, int column)
{
    return std::any_of(table.selection.begin(), table.selection.end(), [&](const TableBlock& block) {
        return row >= block.top && row <= block.bottom && column >= block.left && column <= block.right;
    });
}

// Where whole rows are selected the columns stay where the user has put them.
static void show_cursor(Table& table)
{
    show_cell(table, {table.cursor.row, table.use == TableUse::edit ? table.cursor.column : 0});
}

void select_to(Table& table, TableCell cursor)
{
    table.cursor = nearest_data_cell(table, cursor);
    const auto [top, bottom] = std::minmax(table.anchor.row, table.cursor.row);
    const auto [left, right] = std::minmax(table.anchor.column, table.cursor.column);

    std::vector<TableBlock> blocks = selectable(table, {left, top, right, bottom});
    if (blocks.empty())
        return;
    const TableBlock block = blocks.front();
    if (!table.adds)
        blocks.clear();
    for (const TableBlock& other : table.kept)
        add_rest(blocks, other, block);
    show_cursor(table);
    set_selection(table, std::move(blocks));
}

void select_cell(Table& table, TableCell cell)
{
    table.kept.clear();
    table.adds = true;
    table.anchor = nearest_data_cell(table, cell);
    select_to(table, cell);
}

void toggle_cell(Table& table, TableCell cell)
{
    table.kept = table.selection;
    table.adds = !is_selected(table, cell.row, cell.column);
    table.anchor = nearest_data_cell(table, cell);
    select_to(table, cell);
}

void select_all(Table& table) { CKTBLSetSelection(table.window, {0, 1, table.last_column(), table.last_row()}); }

void trim_selection(Table& table)
{
    table.kept.clear();
    table.anchor = nearest_data_cell(table, table.anchor);
    table.cursor = nearest_data_cell(table, table.cursor);
    std::vector<TableBlock> blocks;
    for (const TableBlock& block : table.selection)
        for (const TableBlock& rest : selectable(table, block))
            blocks.push_back(rest);
    set_selection(table, std::move(blocks));
}

void CKTBLSetSelection(HWND window, const TableBlock& block)
{
    const auto table = table_of(window);
    if (!table)
        return;
    table->kept.clear();
    table->adds = true;
    table->anchor = table->cursor = nearest_data_cell(*table, {block.top, block.left});
    if (block.top == block.bottom)
        show_cursor(*table);
    set_selection(*table, selectable(*table, block));
}

void CKTBLSelectRows(HWND window, const std::vector<int>& rows)
{
    const auto table = table_of(window);
    if (!table)
        return;
    table->kept.clear();
    std::vector<TableBlock> blocks;
    for (const int row : rows)
        for (const TableBlock& block : selectable(*table, {0, row, table->last_column(), row}))
            blocks.push_back(block);
    set_selection(*table, std::move(blocks));
}

void CKTBLClearSelection(HWND window)
{
    const auto table = table_of(window);
    if (!table)
        return;
    table->kept.clear();
    set_selection(*table, {});
}

int CKTBLGetSelectionSize(HWND window)
{
    int cells = 0;
    for (const TableBlock& block : CKTBLGetSelection(window))
        cells += (block.right - block.left + 1) * (block.bottom - block.top + 1);
    return cells;
}

std::vector<TableBlock> CKTBLGetSelection(HWND window)
{
    const auto table = table_of(window);
    return table ? table->selection : std::vector<TableBlock>();
}

std::vector<int> CKTBLGetSelectedRows(HWND window)
{
    std::vector<int> rows;
    for (const TableBlock& block : CKTBLGetSelection(window))
        for (int row = block.top; row <= block.bottom; row++)
            rows.push_back(row);
    std::sort(rows.begin(), rows.end());
    rows.erase(std::unique(rows.begin(), rows.end()), rows.end());
    return rows;
}

std::string selected_text(const Table& table)
{
    std::string text;
    for (const TableBlock& block : table.selection)
        for (int row = block.top; row <= block.bottom; row++) {
            std::string line;
            for (int column = std::max(block.left, 1); column <= block.right; column++)
                if (table.widths_px[column] > 0)
                    line += "\t" + text_of(table, row, column);
            text += (text.empty() ? "" : "\r\n") + line.substr(std::min<size_t>(line.size(), 1));
        }
    return text;
}
