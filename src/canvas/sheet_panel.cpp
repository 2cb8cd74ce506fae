#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/sheet_overview.h"
#include "canvas/work_windows.h"
#include "support/gdi.h"

static constexpr POINT overview_origin = {15, 20};

static void paint(HWND panel)
{
    const PaintDc screen(panel);
    RECT area;
    GetClientRect(panel, &area);
    if (IsRectEmpty(&area))
        return;
    const MemoryDc dc(screen, area.right, area.bottom);  // painted whole before it is shown: no flicker
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    if (!g_canvas.work_hidden)
        view_draw_sheet_overview(dc, overview_origin);
    BitBlt(screen, 0, 0, area.right, area.bottom, dc, 0, 0, SRCCOPY);
}

LRESULT CALLBACK TextMainSelProc(HWND panel, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint(panel);
        return 0;
    case WM_LBUTTONDOWN:
        view_choose_label_at(overview_origin, {LOWORD(lparam), HIWORD(lparam)});
        return 0;
    case WM_LBUTTONUP:
        canvas_release_outside(ReleasedOver::sheet_panel);
        return 0;
    }
    return DefWindowProcA(panel, message, wparam, lparam);
}
