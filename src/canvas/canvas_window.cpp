#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "support/gdi.h"

static void paint_label(HWND canvas)
{
    PaintDc dc(canvas);
    RECT area;
    GetClientRect(canvas, &area);
    MemoryDc label(dc, width_of(area), height_of(area));  // painted whole before it is shown: no flicker
    PatBlt(label, 0, 0, width_of(area), height_of(area), WHITENESS);
    BitBlt(dc, 0, 0, width_of(area), height_of(area), label, 0, 0, SRCCOPY);
}

LRESULT CALLBACK TextChildProc(HWND canvas, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint_label(canvas);
        return 0;
    }
    return DefWindowProcA(canvas, message, wparam, lparam);
}
