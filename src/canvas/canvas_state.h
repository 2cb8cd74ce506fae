#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "canvas/tool_mode.h"
#include "doc/element_record.h"
#include "doc/open_document.h"

// Everything that the mouse does between press and release, in canvas pixels. A new press starts with a fresh one.
struct Gesture {
    bool running = false;
    bool moved = false;          // something was drawn: the release is no plain click
    bool outline_shown = false;  // the inverted outline is on the screen and must be erased
    POINT click = {};            // where the button went down; pasted pictures are placed there too
    POINT start = {}, end = {}, last = {};
    RECT box = {};  // being moved or resized
    POINT grip = {};
    DWORD pressed_at = 0;  // milliseconds

    bool selecting_frame = false;
    bool move_armed = false, move_started = false;
    bool work_area_corner = false;
    int element = -1;            // whose handle is held
    int side_x = 0, side_y = 0;  // -1 left or top, 1 right or bottom
    int point = -1;              // of a polygon or curve
    int start_angle = 0, angle = 0;
};

// Where the frame puts desk, canvas and sheet panel, in pixels of its client area.
struct FrameLayout {
    int client_width = 0, client_height = 0;
    int desk_width = 0, desk_bottom = 0;
    int panel_width = 0;
    int canvas_left = 34, canvas_top = 34;  // room for the rulers
    int second_bar = 0;                     // height of the second toolbar when it is shown
};

// The work surface of the main window. The desk scrolls the canvas, which is exactly as large as the label.
struct CanvasState {
    HWND desk = nullptr, canvas = nullptr, sheet_panel = nullptr;
    FrameLayout layout;
    POINT scroll = {}, scroll_max = {};
    double laid_out_zoom = 1;

    ToolMode mode = ToolMode::select, saved_mode = ToolMode::select;
    Gesture gesture;
    bool left_hold_armed = false, right_hold_armed = false;
    bool shift_down = false;
    std::string drag_text;                // carried by a drag into the label
    std::vector<LabelPoint> draw_points;  // of a freehand line or polygon being drawn
    int same_size_variant = 0;            // 0 both, 2 height, 3 width

    bool fit_page = false, sheet_only = false;  // view "Seitengröße", view "Bogenansicht"
    bool rulers = true, grid = false, dots = false, card_centre = false;
    bool filling_in = false;   // a form with edit boxes is being filled in: only they take keys
    bool commands_refused = false;  // while the window that takes texts from a database is open
    bool work_hidden = false;  // a dialog that takes the whole window has hidden desk and canvas

    int caret_index = 0;  // in the text of the current element
    bool caret_shown = false;
};
extern CanvasState g_canvas;
