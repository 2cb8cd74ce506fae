#pragma once
#include <windows.h>

// What the next press on the work surface does. Hovering over a handle switches to the mode of that handle.
enum class ToolMode : int {
    type_text = 0,
    select = 1,
    draw_shape = 2,  // a shape or preset polygon by its box
    resize_side_x = 4,
    resize_side_y = 5,
    resize_corner = 6,
    resize_other_corner = 7,
    move_line_end = 8,
    drop_text = 9,  // what was dragged out of a list or a text
    split_text = 11,
    put_clipboard_down = 12,
    scale_text = 13,
    pick_same_size = 17,
    freehand = 18,
    rubber_box = 19,  // for a new text box or a work area
    work_area_first_corner = 20,
    work_area_last_corner = 23,
    toggle_lock = 24,
    move_polygon_point = 25,
    polygon_by_clicks = 26,
    turn_arc_text = 27,
    resize_polygon = 28,
    resize_picture_polygon = 29,
    envelope_top = 30,
    envelope_side = 31,
    envelope_bottom = 32,
    move_curve_point = 34,
    rotate_about_corner = 35,
    rotate_about_centre = 36,
    rotate_about_far_corner = 37,
    help_pointer = 39,  // the next command shows its help page
    frame_by_right_hold = 40,
    mark_by_left_hold = 41,
    scale_tool = 42,
    scale_box_corner = 43,
    place_import = 44,
    crop_picture = 45,
    move_by_centre_handle = 47,
    resize_turned = 48,
};

struct ToolModeRow {
    ToolMode mode;
    const char* cursor;         // resource name or IDC_…
    bool by_hover;              // ends when the pointer leaves the handle
    bool needs_selection;       // shows the arrow without one
    bool drops_outside_canvas;  // a gesture released over another window is given up
};
const ToolModeRow& tool_mode_row(ToolMode mode);
HCURSOR tool_cursor(ToolMode mode, int shown_angle);
