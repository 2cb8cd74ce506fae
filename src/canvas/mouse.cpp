#include "canvas/mouse.h"

#include "canvas/canvas_state.h"

void canvas_begin_gesture(std::unique_ptr<Gesture> gesture)
{
    g_canvas.gesture = std::move(gesture);
    SetCapture(g_canvas.canvas);
}

void canvas_drop_gesture()
{
    if (!g_canvas.gesture)
        return;
    g_canvas.gesture.reset();
    if (GetCapture() == g_canvas.canvas)
        ReleaseCapture();
    g_document_events.repaint();
}

void canvas_mouse_lost() { canvas_drop_gesture(); }

void canvas_set_tool(ToolMode mode)
{
    canvas_drop_gesture();
    g_canvas.mode = mode;
}

void canvas_mouse_move(POINT) {}
void canvas_mouse_press(POINT pointer) { g_canvas.clicked = pointer; }
void canvas_mouse_release(POINT) {}
void canvas_mouse_double_click(POINT) {}
void canvas_right_press(POINT) {}
void canvas_right_release(POINT) {}
void canvas_mouse_leave() {}
bool canvas_set_cursor() { return false; }
void canvas_release_outside(ReleasedOver) {}
