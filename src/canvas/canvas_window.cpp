#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "render/centring.h"
#include "render/label_painter.h"
#include "support/gdi.h"

static void paint_label(HWND canvas)
{
    const PaintDc dc(canvas);
    const RECT& area = dc.area();
    if (IsRectEmpty(&area))
        return;
    geo_settle_elements(g_open.document, g_open.document.elements());

    const MemoryDc label(dc, width_of(area), height_of(area));  // painted whole before it is shown: no flicker
    SetViewportOrgEx(label, -area.left, -area.top, nullptr);
    LabelMarks marks;
    marks.selection = g_open.selection;
    marks.scale_tool = g_canvas.mode == ToolMode::scale_tool || g_canvas.mode == ToolMode::scale_box_corner;
    marks.filling_in = g_canvas.filling_in;
    draw_label(label, g_open.scene(), marks);
    BitBlt(dc, area.left, area.top, width_of(area), height_of(area), label, area.left, area.top, SRCCOPY);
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
