#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// How elements take another size.

// Which side or corner is dragged: -1 left or top, 1 right or bottom
struct BoxSide {
    int x = 0, y = 0;
};

// Gives an element the size of a box on the work area, as far as its kind can. The corner opposite the dragged side
// stays. Both boxes are pixels of the view: as it lies and as it shall lie.
void geo_resize_element(const Scene& scene, ElementRecord& element, const RECT& from, const RECT& to, BoxSide side);

// Scales an element with its place, font and points about a point of the unturned label.
void geo_scale_element(const Scene& scene, ElementRecord& element, double factor, LabelPoint pivot);

// Moves an element to where it belongs on a label that has become that much wider and higher. Lines, rectangles and
// text boxes are stretched with it; all else keeps its proportions and grows by the smaller factor, so that nothing
// leaves the label or runs into its neighbour. The pivot is the label's corner.
struct LabelGrowth {
    double x = 1, y = 1;
};
void geo_scale_with_label(const Scene& scene, ElementRecord& element, LabelGrowth growth, LabelPoint pivot);
bool geo_is_stretched(const ElementRecord& element);  // with the label
bool geo_is_sign(const ElementRecord& element);       // a picture, or drawn and keeps its proportions, such as a star

// The largest font in which a text is no higher and wider than that, unturned; label units
void geo_fit_text_to_size(const Scene& scene, ElementRecord& text, SIZE size);

// Makes an edit box as high as its letters, and wider when its text needs it. Elements of other kinds stay as they are.
void geo_fit_edit_box_to_font(const Scene& scene, ElementRecord& element);

// Gives a polygon or text shape that is seen upright other points, in units from its present corner.
void geo_set_points(const Scene& scene, ElementRecord& element, PointList points, PointList lower_curve);
