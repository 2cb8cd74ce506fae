#include "database/drag_list.h"

#include <commctrl.h>

#include "canvas/drop.h"

static LRESULT CALLBACK drag_proc(HWND list, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR data)
{
    const LRESULT result = DefSubclassProc(list, message, wparam, lparam);
    if (message != WM_LBUTTONDOWN)
        return result;
    const LRESULT hit = SendMessageA(list, LB_ITEMFROMPOINT, 0, lparam);
    const bool is_beside_rows = HIWORD(hit) != 0;
    if (!is_beside_rows && LOWORD(hit) < SendMessageA(list, LB_GETCOUNT, 0, 0))
        canvas_begin_drop({reinterpret_cast<ElementRecord (*)(int)>(data)(LOWORD(hit))});
    return result;
}

void dbs_let_drag(HWND list, ElementRecord (*element_of_row)(int row))
{
    SetWindowSubclass(list, drag_proc, 1, reinterpret_cast<DWORD_PTR>(element_of_row));
}
