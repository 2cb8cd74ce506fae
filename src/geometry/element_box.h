#pragma once
#include <windows.h>

#include <array>
#include <span>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "text/arc_text.h"

// Places of elements in pixels of the view.

RECT geo_get_element_box(const Scene& scene, const ElementRecord& element);         // on the unturned label
RECT geo_get_element_view_box(const Scene& scene, const ElementRecord& element);    // on the work area as it is turned
RECT geo_get_element_screen_box(const Scene& scene, const ElementRecord& element);  // the same, never empty: for clicks
RECT geo_get_exact_box(const Scene& scene, const ElementRecord& element);  // the same without the room beyond letters
// By this box an element is centred and stands on help lines: an arc text by its circle, where the label has room for
// that, so that it surrounds what else is centred there.
RECT geo_get_box_on_circle(const Scene& scene, const ElementRecord& element);

// Texts, fields and boxes for text: `left` and `top` are where their first line begins, at any angle. Of most others
// they are the corner of the box in which they lie turned.
bool geo_turns_about_start(const ElementRecord& element);

// On the work area as it is turned: the corners of a text or edit box (start and end of its first line, then those
// below), the ends of a line or shape, and the points of a polygon
std::array<POINT, 4> geo_get_text_outline(const Scene& scene, const ElementRecord& element);
std::array<POINT, 2> geo_get_line_ends(const Scene& scene, const ElementRecord& element);
LabelPoint geo_get_line_end_at(const View& view, POINT pixel);  // the other way round, on the unturned label
std::vector<POINT> geo_get_polygon_points(const Scene& scene, const ElementRecord& element);
RECT geo_get_shape_box(const Scene& scene, const ElementRecord& element, bool is_square);  // its ends are inside
RECT geo_get_uncut_picture_box(const Scene& scene, const ElementRecord& element);          // of a picture that was cut
POINT geo_get_arc_centre(const Scene& scene, const ElementRecord& text);    // of the circle on which an arc text stands
ArcPlace geo_get_arc_place(const Scene& scene, const ElementRecord& text);  // unless it is mirrored
std::vector<POINT> geo_get_arc_outline(const Scene& scene, const ElementRecord& text);  // round its letters

// Corners of a box that is turned counter-clockwise about the first: start and end of its top side, then those below
std::array<POINT, 4> geo_get_turned_corners(POINT start, SIZE size, int angle);

RECT geo_get_bounds(std::span<const POINT> points);
RECT geo_unite(const RECT& a, const RECT& b);  // also boxes of no width or height, which UnionRect leaves out

// An edit box behind its caption: its corners as above, and where its text begins
std::array<POINT, 4> geo_get_edit_frame(const Scene& scene, const ElementRecord& element);
POINT geo_get_edit_text_start(const Scene& scene, const ElementRecord& element);
