#pragma once
#include <windows.h>

#include <optional>

#include "doc/document.h"
#include "doc/view.h"

// How elements take another size.

// A box after one of its sides or corners was dragged: -1 left or top, 1 right or bottom. What is not dragged stays.
struct BoxSide {
    int x = 0, y = 0;
};
// A dragged corner gives it that ratio of width to height, if any.
RECT geo_drag_box(const RECT& box, BoxSide side, POINT way, SIZE smallest, std::optional<double> ratio);

std::optional<double> geo_kept_ratio(const Scene& scene, const ElementRecord& element);  // when a corner is dragged
SIZE geo_smallest_size(const Scene& scene, const ElementRecord& element);                // as it is seen, pixels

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

// The largest font in which a text is no higher and wider than that, unturned; label units
void geo_fit_text_to_size(const Scene& scene, ElementRecord& text, SIZE size);

// Makes an edit box as high as its letters, and wider when its text needs it. Elements of other kinds stay as they are.
void geo_fit_edit_box_to_font(const Scene& scene, ElementRecord& element);

// Gives a polygon or text shape that is seen upright other points, in units from its present corner.
void geo_set_points(const Scene& scene, ElementRecord& element, PointList points, PointList lower_curve);

// An arc text has got another radius or other letters: its circle has the centre that it had before.
void geo_keep_arc_centre(const Document& document, const ElementRecord& before, ElementRecord& text);

// Turns the circle of an arc text so that its text begins towards a point of the work area, and bends it to reach
// there. False: its letters have no room, or it would leave the label; then it is as it was.
bool geo_bend_arc_text(const Scene& scene, ElementRecord& text, POINT centre, POINT to);
