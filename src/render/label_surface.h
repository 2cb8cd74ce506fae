#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// What lies below the elements. The label's corner is the origin of the device context.

// The label's own background over its whole area: colour, gradient or picture, within the clip region in force
void draw_label_background(HDC dc, const Scene& scene);

// On the work area only: outline and colour of the label, its die-cut shape, the picture below it, the work area
void draw_label_surface(HDC dc, const Scene& scene, bool filling_in);

void clip_to_label(HDC dc, const Scene& scene);  // until the SavedDc of the caller ends

// Above the elements: hole and rings of discs, and the label's own border inside an enlarged work surface
void draw_label_rings(HDC dc, const Scene& scene);
