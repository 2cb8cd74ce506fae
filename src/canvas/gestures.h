#pragma once
#include "canvas/gesture.h"
#include "canvas/tool_mode.h"
#include "geometry/rotation_outline.h"
#include "render/selection_marks.h"

// What a press begins. None: the element refuses, and nothing starts.

GesturePtr begin_moving_selection(POINT press);

// Holding a button without moving far is a click; held longer it becomes a gesture of its own.
GesturePtr begin_marking_by_hold();  // adds what the pointer comes over
GesturePtr begin_frame_by_hold(POINT press);

GesturePtr begin_dragging_handle(const Handle& handle);
GesturePtr begin_moving_line_end(const Handle& handle);
GesturePtr begin_drawing(ToolMode tool, POINT press);  // all that is drawn by a box or by points
GesturePtr begin_changing_work_area(POINT fixed_corner);
GesturePtr begin_rotation(Pivot pivot, POINT press);
