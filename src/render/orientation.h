#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// The work area may be shown turned. Elements are always stored as they lie on the unturned label.

// Sets what the view shows, the label or the part being edited, and its size in pixels.
void geo_apply_label_size(const Document& document, View& view);

// Stores a new element whose place was given on the turned work area: turns it and moves it to the unturned label.
void geo_place_rotated(const Scene& scene, ElementRecord& element);
void geo_rotate_work_area_row(const View& view, WorkArea& area);

// The way back: an element as it lies on the turned work area, for drawing
ElementRecord geo_orient(const Scene& scene, ElementRecord element);
int geo_add_orientation(const View& view, int angle);          // the angle at which an element is seen
POINT geo_orient_point(const View& view, POINT label_px);      // pixels
RECT geo_orient_rect(const View& view, const RECT& label_px);  // the same for both corners, put in order

// The red line on the desk that shows where the label's top edge lies. `canvas` is the canvas's corner on the desk.
void draw_work_area_border(HDC desk, const View& view, POINT canvas);
