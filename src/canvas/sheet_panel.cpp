#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/sheet_overview.h"
#include "canvas/work_windows.h"
#include "support/gdi.h"

static constexpr POINT overview_origin = {15, 20};

LRESULT CALLBACK TextMainSelProc(HWND panel, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_PAINT: {
        const PaintDc dc(panel);
        view_draw_sheet_overview(dc, overview_origin);
        return 0;
    }
    case WM_LBUTTONDOWN:
        view_choose_label_at(overview_origin, {LOWORD(lparam), HIWORD(lparam)});
        return 0;
    case WM_LBUTTONUP:
        canvas_release_outside(ReleasedOver::sheet_panel);
        return 0;
    }
    return DefWindowProcA(panel, message, wparam, lparam);
}
