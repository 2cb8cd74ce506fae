#pragma once
#include "canvas/gesture.h"
#include "canvas/tool_mode.h"
#include "geometry/rotation_outline.h"
#include "geometry/selection_box.h"
#include "render/selection_marks.h"

// What a press begins. None: the element refuses, and nothing starts.

GesturePtr begin_moving_selection(POINT press);

// These follow a click that has done its part already, when it becomes a drag.
GesturePtr begin_dragging_text(int text, POINT press);  // with its group
GesturePtr begin_marking(POINT press);                  // adds what the pointer comes over
GesturePtr begin_frame(POINT press, Selection more = {}, void (*click)(POINT press) = nullptr);  // `more` stays marked

GesturePtr begin_dragging_handle(const Handle& handle);
GesturePtr begin_moving_line_end(const Handle& handle);
GesturePtr begin_drawing(ToolMode tool, POINT press);  // all that is drawn by a box or by points
GesturePtr begin_framing(ToolMode tool, POINT press);  // boxes that are no element themselves
GesturePtr begin_changing_work_area(POINT fixed_corner);
GesturePtr begin_rotation(Pivot pivot, POINT press);
