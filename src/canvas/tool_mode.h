#pragma once
#include <windows.h>

#include "doc/element_record.h"
#include "geometry/matching_size.h"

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

// The tool that is armed, with all that its command gives it. It is replaced as a whole, so that the next press finds
// nothing that was meant for another tool.
struct Tool {
    ToolMode mode = ToolMode::select;
    ElementRecord shape = {};             // what a drawing tool draws: an element that lacks only its place
    int picture = -1;                     // that is cropped, or cut out by the polygon being clicked; -1 = none
    SameSize same_size = SameSize::both;  // what pick_same_size copies

    // Texts and the selection need none: the pointer changes between these two modes.
    bool is_armed() const { return mode != ToolMode::type_text && mode != ToolMode::select; }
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
