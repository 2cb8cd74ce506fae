#pragma once
#include "doc/document.h"
#include "doc/view.h"
#include "geometry/rotation_outline.h"

// Turning elements. Angles are those at which they are seen on the work area, counter-clockwise.

// What an element can take of an angle: texts and pictures all, others quarter turns; lines and shapes do not turn.
int geo_possible_angle(const Document& document, const ElementRecord& element, int angle);

// Turns an element so that its pivot stays where it is. A picture is moved back onto the label when it would leave it,
// and made smaller when it has no room there any more.
// False, and nothing has changed: another element would leave the label, or it does not turn: lines and paired fields.
bool geo_turn_element(const Scene& scene, ElementRecord& element, int angle, Pivot pivot);

// The size of a picture before it is turned; its box follows.
void geo_set_picture_size(ElementRecord& picture, SIZE unturned_dots);
