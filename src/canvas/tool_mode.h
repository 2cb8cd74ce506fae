#pragma once
#include <windows.h>

// What the next press on the work surface does. Commands choose it. Handles of selected elements come before it: see
// mouse.h. With a selection the pointer changes between type_text and select by itself.
enum class ToolMode {
    type_text,
    select,
    draw_shape,  // a shape or preset polygon by its box
    freehand,
    polygon_by_clicks,
    crop_picture,
    frame_text_box,
    frame_work_area,
    place_import,  // the box for elements imported from a file
    scale_tool,    // scales the whole selection by its corner
    rotate_about_corner,
    rotate_about_centre,
    rotate_about_far_corner,
    split_text,
    put_clipboard_down,
    pick_same_size,
    toggle_lock,
    help_pointer,  // the next command shows its help page
};

struct ToolModeRow {
    ToolMode mode;
    const char* cursor;                 // resource name or IDC_…
    bool needs_selection = false;       // shows the arrow without one
    bool stays_over_handles = false;    // handles of selected elements cannot be taken meanwhile
    bool ends_by_right_button = false;  // as by "Auswählen"
};
const ToolModeRow& tool_mode_row(ToolMode mode);
HCURSOR canvas_cursor(const char* name);  // of the program's resources or IDC_…
