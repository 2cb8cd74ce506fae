#include "canvas/mouse.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/element_commands.h"
#include "canvas/gestures.h"
#include "canvas/handles.h"
#include "canvas/new_element.h"
#include "canvas/picking.h"
#include "canvas/rulers.h"
#include "canvas/selecting.h"
#include "canvas/text_click.h"
#include "canvas/text_place.h"
#include "canvas/work_areas.h"
#include "canvas/work_windows.h"
#include "geometry/selection.h"
#include "support/gdi.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

void canvas_begin_gesture(GesturePtr gesture)
{
    if (!gesture)
        return;
    g_canvas.gesture = std::move(gesture);
    SetCapture(g_canvas.canvas);
}

// The canvas is free for dialogs and commands before the gesture acts.
static GesturePtr take_gesture()
{
    GesturePtr gesture = std::exchange(g_canvas.gesture, nullptr);
    if (GetCapture() == g_canvas.canvas)
        ReleaseCapture();
    return gesture;
}

static void repaint_without_outline()
{
    view_ruler_hide_marks();
    doc_show_again();  // the status bar has shown where elements were being taken
}

void canvas_drop_gesture()
{
    if (take_gesture())
        repaint_without_outline();
}

bool canvas_take_press_back()
{
    if (!g_canvas.gesture || !g_canvas.gesture->has_several_presses())
        return false;
    g_canvas.gesture->take_press_back();
    InvalidateRect(g_canvas.canvas, nullptr, FALSE);
    return true;
}

void canvas_set_tool(Tool tool)
{
    canvas_drop_gesture();
    canvas_end_typing();
    if (!g_canvas.tool.is_armed())
        g_canvas.saved_mode = g_canvas.tool.mode;
    g_canvas.tool = std::move(tool);
    g_canvas.handle.reset();
    if (g_canvas.tool.is_armed())
        doc_show_again();  // the status bar tells what the next press does
}

void canvas_cancel()
{
    if (g_canvas.gesture)
        canvas_drop_gesture();
    else if (g_canvas.tool.mode == ToolMode::help_pointer) {  // which would explain any command
        canvas_set_tool(ToolMode::type_text);
        doc_show_again();
    } else if (g_canvas.tool.is_armed())
        ui_run_command(command_select);
    else if (!g_open.selection.empty()) {
        canvas_set_tool(ToolMode::type_text);  // Tab leads to a text, to go on there and not to replace it
        canvas_select({});
    } else if (g_canvas.at_edge)
        canvas_update_caret();  // typing goes on where it was refused
}

// Work areas are drawn beside each other; all else stays in the one in force.
static bool is_open_to_tool(POINT point)
{
    return g_canvas.tool.mode == ToolMode::frame_work_area || canvas_point_in_work_area(point);
}

static POINT kept_on_canvas(POINT point)
{
    return {std::clamp<LONG>(point.x, 0, g_open.view.shown_width_px()),
            std::clamp<LONG>(point.y, 0, g_open.view.shown_height_px())};
}

// Text input and selection change by themselves: over the selection the mouse moves it, elsewhere it types.
static void choose_mode_by_selection(POINT pointer)
{
    if (!g_canvas.tool.is_armed())
        g_canvas.tool = {canvas_is_on_selection(pointer) ? ToolMode::select : ToolMode::type_text};
}

static void hover(POINT pointer)
{
    choose_mode_by_selection(pointer);
    g_canvas.handle.reset();
    if (!g_canvas.filling_in && !tool_mode_row(g_canvas.tool.mode).stays_over_handles)
        g_canvas.handle =
            canvas_find_handle(g_open.scene(), g_open.selection, g_canvas.tool.mode == ToolMode::scale_tool, pointer);
}

void canvas_mouse_move(POINT pointer)
{
    if (!g_canvas.gesture) {
        view_ruler_track(pointer);
        return hover(pointer);
    }
    g_canvas.gesture->move(kept_on_canvas(pointer));
    const auto outline = g_canvas.gesture->outline();
    view_ruler_track(pointer, outline ? &*outline : nullptr);
    canvas_set_cursor(pointer);  // the system does not ask while the mouse is captured
    InvalidateRect(g_canvas.canvas, nullptr, FALSE);
    UpdateWindow(g_canvas.canvas);
}

// Without a drag behind it the press has done what a click does. A drag takes what was pressed, or marks what lies on
// its way from empty ground.
static void click_and_drag(POINT pointer)
{
    if (canvas_click(pointer))
        return canvas_begin_gesture(begin_moving_selection(pointer));
    if (g_canvas.filling_in)
        return;
    const auto text = canvas_typed_text();
    const bool was_there = text && !g_open.document.elements()[*text].text.empty();
    canvas_begin_gesture(was_there ? begin_dragging_text(*text, pointer) : begin_marking(pointer));
}

static void press_with_tool(POINT pointer)
{
    switch (g_canvas.tool.mode) {
    case ToolMode::select:  // the pointer is on the selection
        return canvas_begin_gesture(begin_moving_selection(pointer));
    case ToolMode::split_text:
        return canvas_split_text(pointer);
    case ToolMode::put_clipboard_down:
        canvas_paste_at_point(pointer);
        return;
    case ToolMode::pick_same_size:
        return canvas_pick_same_size(pointer);
    case ToolMode::toggle_lock:
        return canvas_toggle_lock(pointer);
    case ToolMode::rotate_about_corner:
        return canvas_begin_gesture(begin_rotation(Pivot::start, pointer));
    case ToolMode::rotate_about_centre:
        return canvas_begin_gesture(begin_rotation(Pivot::middle, pointer));
    case ToolMode::rotate_about_far_corner:
        return canvas_begin_gesture(begin_rotation(Pivot::far_corner, pointer));
    case ToolMode::type_text:
        return click_and_drag(pointer);
    case ToolMode::scale_tool:
    case ToolMode::help_pointer:
        return canvas_set_tool(ToolMode::type_text);
    default:
        return canvas_begin_gesture(begin_drawing(g_canvas.tool.mode, pointer));
    }
}

// With Ctrl or Shift: a click marks one more, or one less. A drag moves all that is marked, or frames more.
static void mark_more(POINT pointer)
{
    canvas_end_typing();
    const auto hit = geo_find_element_at(g_open.scene(), pointer);
    const bool is_marked = hit && std::ranges::count(g_open.selection, *hit) > 0;
    if (!is_marked)
        canvas_mark(pointer);
    hover(pointer);
    const auto move = [=] { return begin_moving_selection(pointer); };
    canvas_begin_gesture(
        hit ? begin_drag_after_click(pointer, DragKind::coarse, move, is_marked ? canvas_mark : nullptr)
            : begin_frame(pointer, g_open.selection));
}

static void mark_by_right_button(POINT pointer)
{
    canvas_end_typing();
    const Selection before = g_open.selection;
    canvas_mark(pointer);
    void (*click)(POINT) = nullptr;
    if (g_open.selection == before)  // nothing lies there
        click = [](POINT) { canvas_show_object_menu(); };
    hover(pointer);
    canvas_begin_gesture(begin_frame(pointer, {}, click));
}

void canvas_mouse_press(POINT pointer, bool marks)
{
    SetFocus(g_canvas.canvas);
    g_canvas.clicked = pointer;
    if (g_canvas.gesture && GetCapture() != g_canvas.canvas)
        return g_canvas.gesture->press_again(pointer);
    canvas_drop_gesture();
    if (g_canvas.take_text)
        return canvas_give_text(pointer);
    hover(pointer);
    if (g_canvas.commands_refused)
        return;
    if (g_canvas.handle)
        return canvas_begin_gesture(begin_dragging_handle(*g_canvas.handle));
    if (!is_open_to_tool(pointer))
        return;
    if (marks && !g_canvas.tool.is_armed() && !g_canvas.filling_in)
        mark_more(pointer);
    else
        press_with_tool(pointer);
}

void canvas_press_beside(POINT pointer, bool marks)
{
    if (g_canvas.gesture)  // a corner at the edge of the label
        return g_canvas.gesture->press_again(kept_on_canvas(pointer));
    if (g_canvas.tool.is_armed() || g_canvas.filling_in || g_canvas.take_text || g_canvas.commands_refused)
        return;
    SetFocus(g_canvas.canvas);
    canvas_end_typing();
    if (!marks)
        canvas_select({});
    canvas_begin_gesture(begin_frame(kept_on_canvas(pointer), g_open.selection));  // where a picture covers the label
}

// The window of the work surface under a point of the canvas, which may lie beside it; none = the canvas
static std::optional<ReleasedOver> window_at(POINT point)
{
    const auto is_over = [&](HWND window) {
        POINT inside = point;
        RECT area;
        MapWindowPoints(g_canvas.canvas, window, &inside, 1);
        GetClientRect(window, &area);
        return PtInRect(&area, inside) != 0;
    };
    if (is_over(g_canvas.desk))
        return is_over(g_canvas.canvas) ? std::nullopt : std::optional(ReleasedOver::desk);
    return is_over(g_canvas.sheet_panel) ? ReleasedOver::sheet_panel : ReleasedOver::other_window;
}

static void finish_gesture()
{
    GesturePtr gesture = take_gesture();
    repaint_without_outline();  // what finishes it may ask the user
    if (!gesture->finish())
        g_canvas.gesture = std::move(gesture);
    repaint_without_outline();
}

void canvas_mouse_release(POINT pointer)
{
    if (!g_canvas.gesture)
        return;
    if (const auto window = window_at(pointer))
        return canvas_release_outside(*window);
    finish_gesture();
    if (!g_canvas.gesture)
        hover(pointer);
}

void canvas_release_outside(ReleasedOver window)
{
    if (!g_canvas.gesture)
        return;
    if (g_canvas.gesture->has_several_presses())  // one that slips off the label shall not cost those before
        return finish_gesture();
    const GesturePtr gesture = take_gesture();
    repaint_without_outline();
    const bool finished = gesture->finish_over(window);
    repaint_without_outline();
    if (finished)
        return;
    MessageBeep(0);
    canvas_set_tool(window == ReleasedOver::sheet_panel ? ToolMode::select : ToolMode::type_text);
}

void canvas_right_press(POINT pointer)
{
    canvas_drop_gesture();
    if (!canvas_point_in_work_area(pointer)) {
        MessageBeep(0);
        return;
    }
    if (g_canvas.filling_in || g_canvas.take_text)
        return;
    if (tool_mode_row(g_canvas.tool.mode).ends_by_right_button) {
        const bool has_drawn = g_canvas.tool.shape.is_drawn();
        ui_run_command(command_select);
        if (has_drawn)
            canvas_mark(pointer);
    } else if (!g_canvas.tool.is_armed())
        mark_by_right_button(pointer);
}

void canvas_mouse_leave()
{
    g_canvas.handle.reset();
    view_ruler_hide_marks();
}

static const char* cursor_at(POINT pointer)
{
    if (const char* own = g_canvas.gesture ? g_canvas.gesture->cursor() : nullptr)
        return own;
    if (g_canvas.gesture && window_at(pointer) == ReleasedOver::other_window)
        return "NOTDROP";
    if (g_canvas.filling_in)
        return IDC_IBEAM;
    if (g_canvas.handle)
        return canvas_handle_cursor(*g_canvas.handle);
    if (!g_canvas.gesture && !is_open_to_tool(pointer))
        return "NOTDROP";
    if (!g_canvas.gesture && g_canvas.tool.mode == ToolMode::type_text && canvas_find_selectable(pointer))
        return IDC_ARROW;
    const ToolModeRow& tool = tool_mode_row(g_canvas.tool.mode);
    return tool.needs_selection && g_open.selection.empty() ? IDC_ARROW : tool.cursor;
}

bool canvas_set_cursor(POINT pointer)
{
    SetCursor(canvas_cursor(cursor_at(pointer)));
    return true;
}
