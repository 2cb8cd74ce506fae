#pragma once
#include "doc/element_record.h"
#include "doc/view.h"

// Pictures of which only a part is shown. All elements are as they lie on the unturned label.

// The whole picture again, at the place and in the size of before the cut; any other element as it is
ElementRecord shape_uncut_picture(const ElementRecord& element);

// Leaves of a picture, or of one that was cut before, what a shape covers. False, and nothing has changed, when the
// picture is seen turned or the shape lies beside it.
bool shape_crop_picture(const View& view, ElementRecord& picture, const ElementRecord& shape);

// The picture inside a polygon that was drawn over it
ElementRecord shape_make_cutout_element(const ElementRecord& polygon, const ElementRecord& picture);
