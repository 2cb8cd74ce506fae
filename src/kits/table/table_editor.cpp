// The field in which a cell is edited: one for each edit, over the cell.
#include <windows.h>

#include <commctrl.h>

#include <utility>

#include "kits/table/table_state.h"
#include "support/foreign_text.h"

static constexpr int longest_text = 511;  // what callers take from a cell

// Ends the edit and goes on to another cell, or out of the table when there is none.
static void leave_by(Table& table, WPARAM key)
{
    const bool forward = key == VK_RETURN || (key == VK_TAB && GetKeyState(VK_SHIFT) >= 0);
    const TableCell before = table.cursor;
    end_edit(table, forward ? EditEnd::confirmed : EditEnd::left);
    if (table.cursor != before)
        return;  // whoever was told of the new text has moved on
    press_key(table, key);
    if (key == VK_TAB && table.cursor == before) {
        end_edit(table, EditEnd::left);
        SendMessageA(GetParent(table.window), WM_NEXTDLGCTL, !forward, FALSE);
    }
}

static LRESULT CALLBACK editor_proc(HWND editor, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const auto table = table_of(GetParent(editor));
    if (!table || table->editor != editor)
        return DefSubclassProc(editor, message, wparam, lparam);

    switch (message) {
    case WM_GETDLGCODE:
        return DLGC_WANTALLKEYS;
    case WM_KILLFOCUS:
        DefSubclassProc(editor, message, wparam, lparam);
        if (IsChild(GetAncestor(editor, GA_ROOT), reinterpret_cast<HWND>(wparam)))  // after a message it goes on
            end_edit(*table, EditEnd::left);
        return 0;
    case WM_MOUSEWHEEL:
        return SendMessageA(table->window, message, wparam, lparam);
    case WM_KEYDOWN:
        if (wparam == VK_ESCAPE)
            return end_edit(*table, EditEnd::taken_back), 0;
        if (wparam == VK_RETURN || wparam == VK_TAB || wparam == VK_UP || wparam == VK_DOWN)
            return leave_by(*table, wparam), 0;
        break;
    case WM_CHAR:
        if (wparam == VK_RETURN || wparam == VK_TAB || wparam == VK_ESCAPE)
            return 0;  // it would beep
        break;
    }
    return DefSubclassProc(editor, message, wparam, lparam);
}

void request_edit(Table& table, TableCell cell, const std::string& text)
{
    end_edit(table, EditEnd::left);
    TableEdit edit{cell.row, cell.column, text};
    SendMessageA(table.window, table_edit_request, 0, reinterpret_cast<LPARAM>(&edit));
}

void open_editor(Table& table, const TableEdit& edit)
{
    end_edit(table, EditEnd::left);
    if (!table.holds(edit.row, edit.column))
        return;
    show_cell(table, {edit.row, edit.column});

    const TableAttr attr = attr_of(table, edit.row, edit.column);
    const DWORD align = attr.align == TableAttr::Align::right    ? ES_RIGHT
                        : attr.align == TableAttr::Align::centre ? ES_CENTER
                                                                 : ES_LEFT;
    HFONT font = font_for(table, attr.text_size);
    RECT client, area = cell_area(table, edit.row, edit.column);
    GetClientRect(table.window, &client);
    area.right = std::min(area.right, client.right);
    const int text_height = text_height_of(font);
    InflateRect(&area, -text_gap_px, 0);
    area.top += std::max<int>((area.bottom - area.top - 1) / 2 - text_height / 2, 1);  // as DrawText centres

    table.editor = CreateWindowExA(0, "EDIT", edit.text.c_str(), WS_CHILD | ES_AUTOHSCROLL | align, area.left, area.top,
                                   area.right - area.left, std::min<int>(text_height, area.bottom - area.top - 2),
                                   table.window, nullptr, nullptr, nullptr);
    if (!table.editor)
        return;
    table.edited = {edit.row, edit.column};
    watch_text_field(table.editor);
    SetWindowSubclass(table.editor, editor_proc, 1, 0);
    SendMessageA(table.editor, WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
    SendMessageA(table.editor, EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, 0);
    SendMessageA(table.editor, EM_LIMITTEXT, longest_text, 0);
    SendMessageA(table.editor, EM_SETSEL, 0, -1);
    ShowWindow(table.editor, SW_SHOW);
    SetFocus(table.editor);
    ask_repaint(table);
}

void end_edit(Table& table, EditEnd how)
{
    if (!table.editor)
        return;
    HWND editor = std::exchange(table.editor, nullptr);  // first, for taking its focus away ends the edit again
    TableEdit edit{table.edited.row, table.edited.column, ui_get_window_text(editor)};
    if (how == EditEnd::confirmed)
        SetFocus(table.window);
    if (how != EditEnd::taken_back)
        SendMessageA(table.window, table_edit_ended, 0, reinterpret_cast<LPARAM>(&edit));
    if (GetFocus() == editor)
        SetFocus(table.window);
    ShowWindow(editor, SW_HIDE);
    PostMessageA(editor, WM_CLOSE, 0, 0);  // it may still be at work on the key that ended it
    ask_repaint(table);
}

void CKTBLStartEdit(HWND window, int row, int column, const std::string& text)
{
    const auto table = table_of(window);
    if (!table || !table->holds(row, column))
        return;
    if (!is_selected(*table, row, column))
        select_cell(*table, {row, column});
    request_edit(*table, {row, column}, text);
}

void CKTBLEndEdit(HWND window, bool keep_text)
{
    if (const auto table = table_of(window))
        end_edit(*table, keep_text ? EditEnd::left : EditEnd::taken_back);
}
