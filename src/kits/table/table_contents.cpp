// Sizes, texts and looks of the cells.
#include "kits/table/table_state.h"

// Where the text of a column begins in the texts of its row; behind them when it was never written.
static size_t start_of(const std::string& texts, int column)
{
    size_t start = 0;
    for (; column > 0 && start < texts.size(); column--)
        start = texts.find('\0', start) + 1;
    return start;
}

// The same for a cell that is to be written; it and those before it are added where they are missing.
static size_t start_to_write(std::string& texts, int column)
{
    for (size_t start = 0;; column--) {
        if (start == texts.size())
            texts += '\0';
        if (column == 0)
            return start;
        start = texts.find('\0', start) + 1;
    }
}

std::string text_of(const Table& table, int row, int column)
{
    if (!table.holds(row, column))
        return {};
    const std::string& texts = table.rows[row].texts;
    return texts.c_str() + start_of(texts, column);
}

TableAttr attr_of(const Table& table, int row, int column)
{
    if (!table.holds(row, column) || column >= static_cast<int>(table.rows[row].attrs.size()))
        return {};
    return table.rows[row].attrs[column];
}

static TableAttr& attr_to_write(Table& table, int row, int column)
{
    std::vector<TableAttr>& attrs = table.rows[row].attrs;
    if (column >= static_cast<int>(attrs.size()))
        attrs.resize(column + 1);
    return attrs[column];
}

void CKTBLSetSize(HWND window, int rows, int columns)
{
    const auto table = table_of(window);
    if (!table)
        return;
    const size_t with_headings = std::max(columns, 0) + 1;
    if (with_headings < table->widths_px.size())
        for (Row& row : table->rows) {
            row.texts.resize(start_of(row.texts, with_headings));
            row.attrs.resize(std::min(row.attrs.size(), with_headings));
        }
    table->widths_px.resize(with_headings, Table::usual_width_px);
    table->rows.resize(std::max(rows, 0) + 1);

    if (table->editor && !table->holds(table->edited.row, table->edited.column))
        end_edit(*table, EditEnd::taken_back);
    trim_selection(*table);
    update_scroll_bars(*table);
    ask_repaint(*table);
}

int CKTBLGetRowCount(HWND window)
{
    const auto table = table_of(window);
    return table ? table->last_row() : 0;
}

int CKTBLGetColumnCount(HWND window)
{
    const auto table = table_of(window);
    return table ? table->last_column() : 0;
}

void CKTBLSetRowHeight(HWND window, int row, int height_px)
{
    const auto table = table_of(window);
    if (!table || !table->holds(row, 0))
        return;
    table->rows[row].height_px = std::max(height_px, 0);
    update_scroll_bars(*table);
    ask_repaint(*table);
}

void CKTBLSetColumnWidth(HWND window, int column, int width_px)
{
    const auto table = table_of(window);
    if (!table || !table->holds(0, column))
        return;
    table->widths_px[column] = std::max(width_px, 0);
    update_scroll_bars(*table);
    ask_repaint(*table);
}

void CKTBLSetText(HWND window, int row, int column, const std::string& text)
{
    const auto table = table_of(window);
    if (!table || !table->holds(row, column) || text_of(*table, row, column) == text)
        return;
    std::string& texts = table->rows[row].texts;
    const size_t start = start_to_write(texts, column);
    texts.replace(start, texts.find('\0', start) - start, text.c_str());
    ask_repaint(*table);
}

std::string CKTBLGetText(HWND window, int row, int column)
{
    const auto table = table_of(window);
    return table ? text_of(*table, row, column) : std::string();
}

void CKTBLModifyRectAttr(HWND window, const TableBlock& block, const TableAttr& change)
{
    const auto table = table_of(window);
    if (!table)
        return;
    for (int row = std::max(block.top, 0); row <= std::min(block.bottom, table->last_row()); row++)
        for (int column = std::max(block.left, 0); column <= std::min(block.right, table->last_column()); column++) {
            TableAttr& attr = attr_to_write(*table, row, column);
            if (change.background != CLR_INVALID)
                attr.background = change.background;
            if (change.text_size)
                attr.text_size = change.text_size;
            if (change.align != TableAttr::Align::unchanged)
                attr.align = change.align;
        }
    ask_repaint(*table);
}

TableAttr CKTBLGetAttr(HWND window, int row, int column)
{
    const auto table = table_of(window);
    return table ? attr_of(*table, row, column) : TableAttr{};
}

void CKTBLShowTitles(HWND table, int titles_px, const std::vector<UiText>& titles)
{
    RECT room;
    GetClientRect(table, &room);
    CKTBLSetFlags(table, TableUse::show);
    CKTBLSetSize(table, static_cast<int>(titles.size()), 2);
    CKTBLSetRowHeight(table, 0, 0);
    CKTBLSetColumnWidth(table, 0, 0);
    CKTBLSetColumnWidth(table, 1, titles_px);
    CKTBLSetColumnWidth(table, 2, room.right - titles_px);
    for (size_t i = 0; i < titles.size(); ++i)
        CKTBLSetText(table, static_cast<int>(i) + 1, 1, titles[i].value);
}
