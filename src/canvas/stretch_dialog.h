#pragma once
#include <windows.h>

#include <span>

#include "geometry/aligning.h"

// Stretches the selected elements to edges of the label or its work area, one after the other. False, and nothing has
// changed: one of them cannot be.
bool canvas_stretch_selection(std::span<const SeenSide> edges);

void text_show_zoom_dialog(HWND owner);  // the user chooses the edges for the selected element
