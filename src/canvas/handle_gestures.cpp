#include "canvas/gestures.h"

GesturePtr begin_dragging_handle(const Handle&) { return nullptr; }
GesturePtr begin_drawing(ToolMode, POINT) { return nullptr; }
GesturePtr begin_rotation(Pivot, POINT) { return nullptr; }
