#pragma once
#include <vector>

#include "doc/element_record.h"
#include "doc/view.h"

// Pictures of which only a part is shown. All elements are as they lie on the unturned label.

// A part that was cut out, as a picture that shows nothing else: these turn by any angle.
ElementRecord shape_cropped_picture(const ElementRecord& cut_picture);

// What such a picture shows, when that is not all of its box: points from its middle, as shares of its unturned sides
struct SidePart {
    double across, down;
};
std::vector<SidePart> shape_picture_outline(const ElementRecord& picture);

// The whole picture again, at the place and in the size of before the cut; any other element as it is
ElementRecord shape_uncut_picture(const ElementRecord& element);

// Whether it has parts to cut out. What the program draws itself, such as the Euro sign, has no file that one could be
// loaded from again.
bool shape_has_parts(const ElementRecord& picture);

// Whether a polygon can cut one out, and whether a box can, which must not be turned against it as it is seen
bool shape_can_be_cut_out(const ElementRecord& picture);
bool shape_can_be_cropped(const View& view, const ElementRecord& picture);

// Leave of a picture, or of one that was cut before, what a shape or a polygon covers. False, and nothing has changed,
// when it cannot be cut so or lies beside.
bool shape_crop_picture(const View& view, ElementRecord& picture, const ElementRecord& shape);
bool shape_cut_out_picture(ElementRecord& picture, const ElementRecord& polygon);
