#pragma once
#include "doc/element_record.h"

// A picture that has got other proportions, by the user or by another program, is shown without distortion: as large as
// it can be within its frame, in the middle of it. What was cut out of it goes on filling its outline.
void geo_take_new_proportions(ElementRecord& picture, SIZE pixels_before);
