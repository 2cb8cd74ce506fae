#pragma once
#include <map>
#include <memory>

#include "kits/table/table.h"
#include "support/gdi.h"
#include "support/mouse.h"

// What the files of the grid control share.

struct Row {
    static constexpr int by_font = -1;

    std::string texts;             // of all cells, a zero after each, up to the last one that was written
    std::vector<TableAttr> attrs;  // up to the last one that was changed
    int height_px = by_font;
};

constexpr int line_px = 20;     // by which the columns are scrolled
constexpr int text_gap_px = 4;  // between a text and the edge of its cell

struct Table {
    static constexpr int usual_width_px = 80, row_numbers_px = 26;

    HWND window;
    TableUse use = TableUse::select_rows;
    std::vector<Row> rows{1};
    std::vector<int> widths_px{row_numbers_px};

    HFONT font = static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    std::map<int, UniqueFont> sized_fonts;  // by tenths of a point
    int font_row_px = 0;

    int top_row = 1, left_px = 0;  // first data row and pixel of the data columns that are seen
    int wheel_rest = 0;
    bool repaint_asked = false;

    std::vector<TableBlock> selection;
    std::vector<TableBlock> kept;  // selected before with Ctrl
    bool adds = true;              // or the block between anchor and cursor is taken out
    TableCell anchor{1, 1}, cursor{1, 1};

    enum class Drag { none, pressed, selecting, widening } drag = Drag::none;
    Press press{};
    int dragged_column = 0;

    HWND editor = nullptr;
    TableCell edited{};

    int last_row() const { return static_cast<int>(rows.size()) - 1; }
    int last_column() const { return static_cast<int>(widths_px.size()) - 1; }
    bool holds(int row, int column) const
    {
        return row >= 0 && row <= last_row() && column >= 0 && column <= last_column();
    }
};

std::shared_ptr<Table> table_of(HWND window);  // stays valid when a notification destroys the window

std::string text_of(const Table& table, int row, int column);
TableAttr attr_of(const Table& table, int row, int column);
void ask_repaint(Table& table);
void set_table_font(Table& table, HFONT font);
HFONT font_for(Table& table, int text_size);
int text_height_of(HFONT font);

int row_height(const Table& table, int row);
int column_width(const Table& table, int column);
RECT cell_area(const Table& table, int row, int column);
std::optional<TableCell> cell_at(const Table& table, POINT point);
TableCell nearest_cell(const Table& table, POINT point);  // also beside and below the cells
int border_at(const Table& table, POINT point);           // the column that ends there, -1 = none
int rows_on_page(const Table& table);
void update_scroll_bars(Table& table);
void scroll_to(Table& table, int top_row, int left_px);
void show_cell(Table& table, TableCell cell);

bool is_selected(const Table& table, int row, int column);
void select_to(Table& table, TableCell cursor);  // the block between anchor and cursor
void select_cell(Table& table, TableCell cell);
void toggle_cell(Table& table, TableCell cell);
void select_all(Table& table);
void trim_selection(Table& table);
std::string selected_text(const Table& table);

void request_edit(Table& table, TableCell cell, const std::string& text);
void open_editor(Table& table, const TableEdit& edit);
enum class EditEnd { confirmed, left, taken_back };
void end_edit(Table& table, EditEnd how);

void paint_table(Table& table, HDC dc);
void copy_selection(const Table& table);

bool press_key(Table& table, WPARAM key);  // false: not a key of the table
void type_character(Table& table, WPARAM character);
LRESULT wanted_keys(const Table& table, const MSG* key);                         // for WM_GETDLGCODE
TableCell next_cell(const Table& table, TableCell from, int rows, int columns);  // over what is hidden
TableCell last_cell(const Table& table);

constexpr UINT_PTR drag_timer = 1;
void press_mouse(Table& table, POINT point, WPARAM keys, bool twice);
void drag_mouse(Table& table, POINT point);
void end_drag(Table& table);
void turn_wheel(Table& table, int delta);
void move_scroll_bar(Table& table, int bar, int action);
