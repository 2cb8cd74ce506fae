#pragma once
#include <windows.h>

#include <memory>
#include <optional>
#include <string>

#include "canvas/gesture.h"
#include "canvas/tool_mode.h"
#include "doc/open_document.h"
#include "render/selection_marks.h"

// The work surface of the main window and what its windows pass on:
//
//   desk         TextMainWinProc (desk.cpp)          painting: rulers.h; scrolls the canvas
//   canvas       TextChildProc (canvas_window.cpp)   mouse: mouse.h; keys: keyboard.h, which gives characters and caret
//                                                    keys to text_input.h; painting: the label, then the gesture
//   sheet panel  TextMainSelProc (sheet_panel.cpp)   painting and clicks: sheet_overview.h

// Where the frame puts desk, canvas and sheet panel, in pixels of its client area.
struct FrameLayout {
    int client_width = 0, client_height = 0;
    int desk_width = 0, desk_height = 0;
    int panel_width = 0;
    int second_bar = 0;  // height of the second toolbar when it is shown
};

// Lines or points over the label that elements can be placed on. They last until the program ends.
struct HelpGrid {
    bool shown = false;
    double step = 20;  // label units
    bool centred = false;

    bool operator==(const HelpGrid&) const = default;
};

// The desk scrolls the canvas, which is exactly as large as the label.
struct CanvasState {
    HWND desk = nullptr, canvas = nullptr, sheet_panel = nullptr;
    FrameLayout layout;
    POINT scroll = {}, scroll_max = {};
    double laid_out_zoom = 1;

    Tool tool;
    ToolMode saved_mode = ToolMode::select;  // comes back after a tool
    std::optional<Handle> handle;            // under the pointer: the next press takes it
    std::unique_ptr<Gesture> gesture;        // between press and release
    POINT clicked = {};                      // where the left button last went down

    // Of a dialog beside the canvas that wants the texts that are pressed; nothing else happens here meanwhile
    void (*take_text)(int element) = nullptr;

    bool fit_page = false, sheet_only = false;  // view "Seitengröße", view "Bogenansicht"
    bool rulers = true, card_centre = false;
    HelpGrid grid, dots;                              // at most one is shown
    bool desk_picture = false, sheet_preview = true;  // settings of the user
    bool filling_in = false;                          // a form with edit boxes is being filled in: only they take keys
    bool commands_refused = false;                    // while the window that takes texts from a database is open
    bool work_hidden = false;                         // a dialog that takes the whole window has hidden desk and canvas

    int caret_index = 0;  // in the text of the current element
    bool caret_shown = false;
    std::optional<int> typed;  // since the caret came: the step of undo for it
    int at_edge = 0;           // why no letter goes there: the text that tells. Narrower ones would make another word

    int rulers_px() const { return rulers ? 34 : 5; }  // room on the desk left of the canvas and above it
    POINT canvas_corner() const { return {rulers_px() - scroll.x, rulers_px() - scroll.y}; }  // on the desk
};
extern CanvasState g_canvas;

// What the main frame does for the work surface. It fills them in at start.
struct CanvasEvents {
    void (*show_object_menu)(POINT screen) = [](POINT) {};
    void (*text_box_framed)(const RECT& frame) = [](const RECT&) {};  // in pixels of the canvas
    void (*show_record)() = [] {};                                    // in a form, after another label was chosen
    void (*show_place)(LabelPoint place) = [](LabelPoint) {};         // of what is being moved, for the status bar
};
extern CanvasEvents g_canvas_events;
