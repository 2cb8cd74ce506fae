#pragma once
#include "doc/element_record.h"

// A picture that has got other proportions, by the user or by another program, is shown without distortion: as large as
// it can be within its frame, in the middle of it. The frame stays the same for those that follow, until the user gives
// one another size. What was cut out of it goes on filling its outline.
void geo_take_new_proportions(ElementRecord& picture, SIZE pixels_before);

// Another picture in place of one of which a part is shown: the same part when it has the same proportions, else as
// much of its middle as fills the outline.
void geo_show_part_of_next(ElementRecord& picture, SIZE pixels_before);
