#pragma once
#include <windows.h>

#include "canvas/gesture.h"
#include "canvas/tool_mode.h"

// The mouse on the canvas. Without a button the pointer looks for a handle of the selection; a press takes it, or acts
// by the tool mode, and mostly begins a gesture. Points are canvas pixels.
void canvas_mouse_move(POINT pointer);
void canvas_mouse_press(POINT pointer, bool marks = false);  // Ctrl or Shift: one more, like the right button
void canvas_mouse_release(POINT pointer);
void canvas_mouse_double_click(POINT pointer);
void canvas_right_press(POINT pointer);
void canvas_mouse_leave();
bool canvas_set_cursor(POINT pointer);

void canvas_press_beside(POINT pointer, bool marks);  // on the desk: what is framed is selected, or nothing
void canvas_release_outside(ReleasedOver window);     // the button of a gesture came up there
void canvas_begin_gesture(GesturePtr gesture);        // none: nothing begins
void canvas_drop_gesture();                           // changes nothing
bool canvas_take_press_back();                        // the last corner of a polygon; false: none is being drawn
void canvas_cancel();                                 // Escape: the gesture, or else the tool

// Commands arm a tool with this; it ends what has begun. "Auswählen" and "Texteingabe" are tool modes as well.
void canvas_set_tool(Tool tool);
inline void canvas_set_tool(ToolMode mode) { canvas_set_tool(Tool{mode}); }
