#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Arc texts and their circles.

// An arc text has got another radius or other letters: its circle has the centre that it had before.
void geo_keep_arc_centre(const Document& document, const ElementRecord& before, ElementRecord& text);

// Turns the circle of an arc text so that its text begins towards a point of the work area, and bends it to reach
// there. False: its letters have no room, or it would leave the label; then it is as it was.
bool geo_bend_arc_text(const Scene& scene, ElementRecord& text, POINT centre, POINT to);
