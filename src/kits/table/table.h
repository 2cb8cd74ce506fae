#pragma once
#include <windows.h>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "support/text.h"

// The grid control, window class "CKTBL32": CONTROL "", 101, "CKTBL32", WS_TABSTOP, x, y, width, height.
//
// Data rows and columns count from 1. Row 0 holds the titles, column 0 the row numbers. Everywhere the row stands
// before the column. A cell outside the table is read as empty, writing there does nothing.

enum class TableUse {
    show,         // a strip of labels and values: nothing to select, no focus
    select_rows,  // whole rows, with Ctrl and Shift several (where nothing else is said)
    edit,         // single cells and blocks of them; typing, F2 or a double click edits the cell
};

struct TableCell {
    int row, column;
    bool operator==(const TableCell&) const = default;
};

// Cells from the left to the right column and the top to the bottom row, all of them included.
struct TableBlock {
    int left, top, right, bottom;
    bool operator==(const TableBlock&) const = default;
};

// How a cell looks. A member that is not given leaves what the cell has.
struct TableAttr {
    enum class Align : uint8_t { unchanged, left, centre, right };

    COLORREF background = CLR_INVALID;
    uint16_t text_size = 0;  // tenths of a point
    Align align = Align::unchanged;
    bool operator==(const TableAttr&) const = default;
};

void CKTBLSetFlags(HWND table, TableUse use);
void CKTBLSetSize(HWND table, int rows, int columns);  // data rows and columns; cells that stay keep what they hold
int CKTBLGetRowCount(HWND table);
int CKTBLGetColumnCount(HWND table);
void CKTBLSetRowHeight(HWND table, int row, int height_px);      // 0 or less hides
void CKTBLSetColumnWidth(HWND table, int column, int width_px);  // 0 or less hides
void CKTBLSetText(HWND table, int row, int column, const std::string& text);
// A strip of titles and values: makes a line for each title. The value beside it is column 2.
void CKTBLShowTitles(HWND table, int titles_px, const std::vector<UiText>& titles);
std::string CKTBLGetText(HWND table, int row, int column);
void CKTBLShowTopLeft(HWND table);

// Tints a block: CKTBLModifyRectAttr(table, {0, 1, 1, 1}, {.background = RGB(210, 250, 220)});
void CKTBLModifyRectAttr(HWND table, const TableBlock& block, const TableAttr& change);
TableAttr CKTBLGetAttr(HWND table, int row, int column);

// Selected blocks lie in data rows, do not overlap and come from top to bottom.
void CKTBLSetSelection(HWND table, const TableBlock& block);
void CKTBLSelectRows(HWND table, const std::vector<int>& rows);  // these alone
void CKTBLClearSelection(HWND table);
int CKTBLGetSelectionSize(HWND table);  // number of selected cells
std::vector<TableBlock> CKTBLGetSelection(HWND table);
std::vector<int> CKTBLGetSelectedRows(HWND table);  // each row once, rising
std::optional<TableCell> CKTBLHitTest(HWND table, POINT client);

void CKTBLStartEdit(HWND table, int row, int column, const std::string& text);
void CKTBLEndEdit(HWND table, bool keep_text);

// What the table tells: messages that it sends to itself. A window procedure put before CKTBLWindowProc with
// SetWindowLongPtr sees them first and passes them on.
constexpr UINT table_edit_request = 1124;       // TableEdit* in lParam; not passed on: the cell is not edited
constexpr UINT table_edit_ended = 1125;         // TableEdit* in lParam; its text, changed or not, goes into the cell
constexpr UINT table_selection_changed = 1175;  // by the user or by a call
constexpr UINT table_button_down = 1176;        // column, row
constexpr UINT table_double_click = 1177;       // column, row

struct TableEdit {
    int row, column;
    std::string text;
};

// While table_edit_ended is sent the table has the focus if the user confirmed the text with Enter or Tab, and not if
// he went elsewhere.
LRESULT CALLBACK CKTBLWindowProc(HWND table, UINT message, WPARAM wparam, LPARAM lparam);
