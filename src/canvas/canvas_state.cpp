#include "canvas/canvas_state.h"

CanvasState g_canvas;
