#pragma once
#include <windows.h>

#include <span>
#include <vector>

#include "doc/view.h"

// A place on the work area where the mouse takes hold of a selected element. What is drawn and what can be grabbed is
// this same list.
struct Handle {
    enum Role {
        box_side,                 // resizes by a side or corner, see below
        font_size,                // scales a text
        turned_font_size,         // the same for one that is seen turned; not drawn
        line_end,                 // of a line or shape; `point` is 0 or 1
        text_box_corner,          // the same
        middle,                   // moves a thin element
        polygon_point,            // also of the upper curve of a text shape
        lower_curve_point,        // of a text shape
        arc_end,                  // turns and bends an arc text
        group_corner,             // scales a group
        scaled_selection_corner,  // of the scale tool
        work_area_corner          // while nothing is selected; not in this list
    };
    Role role = box_side;
    int element = -1;  // index; the group's number for its corner
    POINT at = {};
    POINT fixed = {};            // what stays when this handle is moved
    int side_x = 0, side_y = 0;  // -1 left or top, 1 right or bottom
    int point = -1;              // of a list of points
};
std::vector<Handle> geo_get_handles(const Scene& scene, std::span<const int> selection, bool scale_tool = false);

// Frames of the selected elements and groups, and their handles
void draw_selection_marks(HDC dc, const Scene& scene, std::span<const int> selection, bool scale_tool = false);
