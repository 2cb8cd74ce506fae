#include "canvas/canvas_state.h"

CanvasState g_canvas;
CanvasEvents g_canvas_events;
