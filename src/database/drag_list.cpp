#include "database/drag_list.h"

#include <commctrl.h>

#include <algorithm>
#include <vector>

#include "canvas/drop.h"
#include "ui/list_rows.h"

static Elements elements_of(const std::vector<int>& rows, DWORD_PTR element_of_row)
{
    Elements elements;
    std::ranges::transform(rows, std::back_inserter(elements),
                           reinterpret_cast<ElementRecord (*)(int)>(element_of_row));
    return elements;
}

static void put_on_label(HWND list, DWORD_PTR element_of_row)
{
    std::vector<int> rows = ui_selected_rows(list);
    if (const int row = ui_chosen_row(list); rows.empty() && row >= 0)  // only one can be selected
        rows = {row};
    canvas_put_below(elements_of(rows, element_of_row));
    SetFocus(list);  // for the next one
}

static bool is_enter(const MSG* key) { return key && key->message == WM_KEYDOWN && key->wParam == VK_RETURN; }

static LRESULT CALLBACK drag_proc(HWND list, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR data)
{
    if (message == WM_GETDLGCODE && is_enter(reinterpret_cast<const MSG*>(lparam)))
        return DLGC_WANTMESSAGE;
    if (message == WM_LBUTTONDBLCLK || (message == WM_KEYDOWN && wparam == VK_RETURN))
        return put_on_label(list, data), 0;
    if (message != WM_LBUTTONDOWN)
        return DefSubclassProc(list, message, wparam, lparam);
    std::vector<int> rows = ui_selected_rows(list);  // a press on one of them leaves that one alone selected
    const LRESULT result = DefSubclassProc(list, message, wparam, lparam);
    if (wparam & (MK_SHIFT | MK_CONTROL))
        rows = ui_selected_rows(list);
    const LRESULT hit = SendMessageA(list, LB_ITEMFROMPOINT, 0, lparam);
    const int pressed = LOWORD(hit);
    const bool is_beside_rows = HIWORD(hit) != 0;
    if (is_beside_rows || pressed >= SendMessageA(list, LB_GETCOUNT, 0, 0))
        return result;
    if (!std::ranges::count(rows, pressed))
        rows = {pressed};
    canvas_begin_drop(elements_of(rows, data));
    return result;
}

void dbs_let_drag(HWND list, ElementRecord (*element_of_row)(int row))
{
    SetWindowSubclass(list, drag_proc, 1, reinterpret_cast<DWORD_PTR>(element_of_row));
}
