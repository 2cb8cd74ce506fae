#include "kits/table/table.h"

#include <gtest/gtest.h>

#include "support/mouse.h"
#include "ui.h"

using Blocks = std::vector<TableBlock>;

static void PrintTo(const TableBlock& b, std::ostream* out)
{
    *out << "(" << b.left << "," << b.top << ")-(" << b.right << "," << b.bottom << ")";
}

// A table of 200 x 4 cells with headings in a window of its own; 9 whole rows of 20 pixels are seen, 100 pixels wide.
class TableTest : public testing::Test {
protected:
    static constexpr int row_px = 20, column_px = 100, row_numbers_px = 30;

    TableTest()
    {
        owner =
            CreateWindowExA(0, "#32770", "", WS_POPUP | WS_VISIBLE, 0, 0, 600, 400, nullptr, nullptr, nullptr, nullptr);
        table = CreateWindowExA(0, "CKTBL32", "", WS_CHILD | WS_VISIBLE, 0, 0, 500, 10 * row_px + 2, owner, nullptr,
                                nullptr, nullptr);
        CKTBLSetSize(table, 200, 4);
        CKTBLSetColumnWidth(table, 0, row_numbers_px);
        for (int column = 1; column <= 4; column++)
            CKTBLSetColumnWidth(table, column, column_px);
        for (int row = 0; row <= 200; row++)
            CKTBLSetRowHeight(table, row, row_px);
        SetFocus(table);
    }
    ~TableTest()
    {
        release_keys();
        DestroyWindow(owner);
    }

    static void hold(int key)
    {
        BYTE state[256]{};
        state[key] = 0x80;
        SetKeyboardState(state);
    }
    static void release_keys()
    {
        BYTE state[256]{};
        SetKeyboardState(state);
    }

    void key(int code) { SendMessageA(GetFocus(), WM_KEYDOWN, code, 1); }
    void type(const char* text)
    {
        for (; *text; text++)
            SendMessageA(GetFocus(), WM_CHAR, static_cast<unsigned char>(*text), 1);
    }
    // In a cell as it lies while nothing is scrolled.
    static LPARAM in_cell(int row, int column)
    {
        const int x = column ? row_numbers_px + (column - 1) * column_px : 0;
        return MAKELPARAM(x + 10, row * row_px + 10);
    }
    void click(int row, int column, WPARAM keys = 0)
    {
        SendMessageA(table, WM_LBUTTONDOWN, MK_LBUTTON | keys, in_cell(row, column));
        SendMessageA(table, WM_LBUTTONUP, keys, in_cell(row, column));
    }
    void drag(int from_row, int from_column, int to_row, int to_column, WPARAM keys = 0)
    {
        SendMessageA(table, WM_LBUTTONDOWN, MK_LBUTTON | keys, in_cell(from_row, from_column));
        SendMessageA(table, WM_MOUSEMOVE, MK_LBUTTON | keys, in_cell(to_row, to_column));
        SendMessageA(table, WM_LBUTTONUP, keys, in_cell(to_row, to_column));
    }

    HWND owner, table;
};

TEST_F(TableTest, AClickThatSlipsIntoTheNextRowSelectsOne)
{
    POINT edge = mouse_point(in_cell(3, 1));
    while (CKTBLHitTest(table, edge)->row == 3)
        --edge.y;
    SendMessageA(table, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(edge.x, edge.y));
    SendMessageA(table, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(edge.x, edge.y + 2));
    SendMessageA(table, WM_LBUTTONUP, 0, MAKELPARAM(edge.x, edge.y + 2));
    EXPECT_EQ(CKTBLGetSelectedRows(table), std::vector{2});
}

TEST_F(TableTest, KeepsWhatStaysInsideWhenItsSizeChanges)
{
    CKTBLSetText(table, 0, 2, "Größe");
    CKTBLSetText(table, 3, 2, "drei");
    CKTBLSetText(table, 3, 4, "weg");
    CKTBLSetText(table, 9, 9, "außerhalb");
    CKTBLSetSelection(table, {0, 2, 4, 9});

    CKTBLSetSize(table, 4, 3);
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 2, 3, 4}}));
    CKTBLSetSize(table, 20, 20);

    EXPECT_EQ(CKTBLGetText(table, 0, 2), "Größe");
    EXPECT_EQ(CKTBLGetText(table, 3, 2), "drei");
    EXPECT_EQ(CKTBLGetText(table, 3, 4), "");
    EXPECT_EQ(CKTBLGetText(table, 9, 9), "");
    EXPECT_EQ(CKTBLGetText(table, -1, 21), "");
}

TEST_F(TableTest, ChangesOfLookKeepWhatTheyDoNotName)
{
    CKTBLModifyRectAttr(table, {0, 0, 1, 500}, {.background = RGB(210, 250, 220)});
    CKTBLModifyRectAttr(table, {1, 1, 1, 1}, {.text_size = 140, .align = TableAttr::Align::right});
    EXPECT_EQ(CKTBLGetAttr(table, 1, 1), (TableAttr{RGB(210, 250, 220), 140, TableAttr::Align::right}));
    EXPECT_EQ(CKTBLGetAttr(table, 0, 1).background, RGB(210, 250, 220));
    EXPECT_EQ(CKTBLGetAttr(table, 1, 2), TableAttr{});

    const WindowPicture plain(table);
    EXPECT_EQ(plain.at(row_numbers_px + 3, row_px + 3), RGB(210, 250, 220));
    EXPECT_EQ(plain.at(row_numbers_px + column_px + 3, row_px + 3), GetSysColor(COLOR_WINDOW));
    CKTBLSetSelection(table, {0, 1, 4, 1});
    const WindowPicture selected(table);
    EXPECT_EQ(selected.at(row_numbers_px + 3, row_px + 3), RGB(210, 250, 220));
    EXPECT_NE(selected.at(row_numbers_px + column_px + 3, row_px + 3), GetSysColor(COLOR_WINDOW));
}

TEST_F(TableTest, SelectsRowsWithMouseCtrlAndShift)
{
    drag(2, 1, 4, 3);
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 2, 4, 4}}));
    drag(2, 1, 4, 5);  // to the free space beside the last column
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 2, 4, 4}}));
    click(3, 2, MK_CONTROL);  // out of the middle
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 2, 4, 2}, {0, 4, 4, 4}}));
    drag(8, 1, 4, 1, MK_CONTROL);
    EXPECT_EQ(CKTBLGetSelectedRows(table), (std::vector{2, 4, 5, 6, 7, 8}));
    EXPECT_EQ(CKTBLGetSelectionSize(table), 6 * 5);
    click(5, 0);
    click(7, 0, MK_SHIFT);
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 5, 4, 7}}));
    click(0, 1);  // titles are not selected
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{0, 5, 4, 7}}));
    CKTBLClearSelection(table);
    EXPECT_EQ(CKTBLGetSelectionSize(table), 0);
}

TEST_F(TableTest, ShowsByItsBorderThatKeysGoToIt)
{
    SetWindowLongA(table, GWL_STYLE, GetWindowLongA(table, GWL_STYLE) | WS_BORDER);
    SetWindowPos(table, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_FRAMECHANGED);
    const auto border = [&] { return WindowPicture(owner).at(0, 0); };
    SetFocus(nullptr);
    const COLORREF without = border();
    SetFocus(table);
    EXPECT_NE(border(), without);
    SetFocus(nullptr);
    EXPECT_EQ(border(), without);
}

TEST_F(TableTest, KeysMoveOverHiddenColumnsAndScroll)
{
    CKTBLSetFlags(table, TableUse::edit);
    CKTBLSetColumnWidth(table, 2, 0);
    const struct {
        int row, column, key, held, to_row, to_column;
    } cases[] = {
        {1, 1, VK_RIGHT, 0, 1, 3},      {1, 3, VK_LEFT, 0, 1, 1},          {5, 3, VK_HOME, 0, 5, 1},
        {5, 1, VK_END, 0, 5, 4},        {5, 3, VK_HOME, VK_CONTROL, 1, 1}, {5, 3, VK_END, VK_CONTROL, 200, 4},
        {5, 3, VK_NEXT, 0, 14, 3},      {5, 3, VK_PRIOR, 0, 1, 3},         {1, 1, VK_UP, 0, 1, 1},
        {200, 4, VK_DOWN, 0, 200, 4},   {5, 1, VK_TAB, 0, 5, 3},           {5, 4, VK_TAB, 0, 6, 1},
        {5, 1, VK_TAB, VK_SHIFT, 4, 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "key " << c.key << " from " << c.row << "," << c.column);
        CKTBLSetSelection(table, {c.column, c.row, c.column, c.row});
        hold(c.held);
        key(c.key);
        EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{c.to_column, c.to_row, c.to_column, c.to_row}}));
    }

    CKTBLSetSelection(table, {1, 200, 1, 200});
    const POINT lowest{row_numbers_px + 5, 9 * row_px + 5};
    EXPECT_EQ(CKTBLHitTest(table, lowest), (TableCell{200, 1}));
    CKTBLShowTopLeft(table);
    EXPECT_EQ(CKTBLHitTest(table, lowest), (TableCell{9, 1}));
}

TEST_F(TableTest, ColumnsAreWidenedAtTheirTitles)
{
    const int border = row_numbers_px + column_px;
    SendMessageA(table, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(border - 1, 5));
    SendMessageA(table, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(border + 40, 5));
    SendMessageA(table, WM_LBUTTONUP, 0, MAKELPARAM(border + 40, 5));
    EXPECT_EQ(CKTBLHitTest(table, {border + 39, 25}), (TableCell{1, 1}));
    EXPECT_EQ(CKTBLHitTest(table, {border + 40, 25}), (TableCell{1, 2}));
    EXPECT_EQ(CKTBLGetSelectionSize(table), 0);
}

TEST_F(TableTest, CopiesVisibleColumnsAsText)
{
    for (int row = 1; row <= 2; row++)
        for (int column = 1; column <= 3; column++)
            CKTBLSetText(table, row, column, "ä" + std::to_string(row * column));
    CKTBLSetColumnWidth(table, 2, 0);
    CKTBLSetSelection(table, {0, 1, 4, 2});
    hold(VK_CONTROL);
    key('C');
    ASSERT_TRUE(OpenClipboard(owner));
    const HANDLE block = GetClipboardData(CF_TEXT);
    EXPECT_STREQ(static_cast<const char*>(GlobalLock(block)), "ä1\tä3\t\r\nä2\tä6\t");
    GlobalUnlock(block);
    CloseClipboard();
}

TEST_F(TableTest, EditsByTypingAndTakesBackWithEscape)
{
    CKTBLSetFlags(table, TableUse::edit);
    CKTBLSetText(table, 1, 1, "alt");
    click(1, 1);
    type("neu");
    key(VK_ESCAPE);
    EXPECT_EQ(CKTBLGetText(table, 1, 1), "alt");
    EXPECT_EQ(GetFocus(), table);

    key(VK_F2);
    key(VK_END);
    type("er Text");
    key(VK_RETURN);  // goes on to the next row
    type("zwei");
    click(5, 1);  // and leaving keeps the text too
    EXPECT_EQ(CKTBLGetText(table, 1, 1), "alter Text");
    EXPECT_EQ(CKTBLGetText(table, 2, 1), "zwei");
}

TEST_F(TableTest, InADialogEnterGoesDownUntilTheLastRow)
{
    CKTBLSetFlags(table, TableUse::edit);
    CKTBLSetSize(table, 2, 1);
    click(1, 1);
    MSG enter = {table, WM_KEYDOWN, VK_RETURN, 1, 0, {}};
    const auto is_wanted = [&] {
        return (SendMessageA(table, WM_GETDLGCODE, VK_RETURN, reinterpret_cast<LPARAM>(&enter)) & DLGC_WANTMESSAGE) !=
               0;
    };
    EXPECT_TRUE(is_wanted());
    IsDialogMessageA(owner, &enter);
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{1, 2, 1, 2}}));
    EXPECT_FALSE(is_wanted());  // the default button gets it
}

TEST_F(TableTest, RowsAreNotEdited)
{
    click(1, 1);
    type("x");
    key(VK_F2);
    EXPECT_EQ(GetFocus(), table);
    EXPECT_EQ(CKTBLGetText(table, 1, 1), "");
}

// A table whose first column alone is edited: whatever is chosen, its label opens, and Enter goes from label to label.
static LRESULT CALLBACK labels_only(HWND table, UINT message, WPARAM wparam, LPARAM lparam)
{
    static std::string before;
    const auto edit = reinterpret_cast<TableEdit*>(lparam);
    if (message == table_edit_request) {
        before = edit->text;
    } else if (message == table_edit_ended && GetFocus() == table) {
        if (edit->column > 1)
            edit->text = before;
        else if (edit->row < CKTBLGetRowCount(table))
            CKTBLSetSelection(table, {2, edit->row + 1, 2, edit->row + 1});
    } else if (message == table_selection_changed && GetFocus() == table) {
        const TableBlock block = CKTBLGetSelection(table).at(0);
        if (block.left > 1) {
            CKTBLSetSelection(table, {1, block.top, 1, block.top});
            CKTBLEndEdit(table, true);
        }
        CKTBLStartEdit(table, block.top, 1, CKTBLGetText(table, block.top, 1));
    }
    return CKTBLWindowProc(table, message, wparam, lparam);
}

TEST_F(TableTest, AProcedureBeforeItsOwnSteersTheEdit)
{
    CKTBLSetFlags(table, TableUse::edit);
    CKTBLSetSize(table, 3, 2);
    SetWindowLongPtrA(table, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(labels_only));
    for (int row = 1; row <= 3; row++)
        CKTBLSetText(table, row, 2, "Inhalt");

    click(1, 2);
    type("Name");
    key(VK_RETURN);
    type("Ort");
    key(VK_TAB);
    type("Land");
    click(1, 2);  // away from the third: it keeps its text and the first one opens
    EXPECT_EQ(CKTBLGetSelection(table), (Blocks{{1, 1, 1, 1}}));
    type("Firma");
    CKTBLEndEdit(table, true);

    for (const auto& [row, label] : {std::pair(1, "Firma"), std::pair(2, "Ort"), std::pair(3, "Land")}) {
        EXPECT_EQ(CKTBLGetText(table, row, 1), label);
        EXPECT_EQ(CKTBLGetText(table, row, 2), "Inhalt");
    }
}

static LRESULT CALLBACK closes_at_a_click(HWND table, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == table_button_down || message == table_edit_ended)
        return DestroyWindow(table);
    return CKTBLWindowProc(table, message, wparam, lparam);
}

TEST_F(TableTest, MayBeClosedByWhomItTells)
{
    SetWindowLongPtrA(table, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(closes_at_a_click));
    click(1, 1);
    EXPECT_FALSE(IsWindow(table));
    EXPECT_EQ(CKTBLGetText(table, 1, 1), "");
}
