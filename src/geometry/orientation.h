#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// The work area may be shown turned. Elements are always stored as they lie on the unturned label; drawers, marks and
// mouse use the places of element_box.h, which are those on the turned work area.

// Sets what the view shows, the label or the part being edited, and its size in pixels.
void geo_apply_label_size(const Document& document, View& view);
void geo_apply_label_size(const SheetFormat& format, int shown_part, View& view);  // -1 = the whole label
View geo_unit_view(const Document& document, int orientation = 0);                 // where a pixel is a label unit

// Where elements may lie, the label or its work area, as it is seen in a view whose pixels are label units
RECT geo_get_room(const Document& document, const View& units);

// Users mean places, sizes, angles and directions as they see them. Commands that change such fields of an element, a
// work area or the background take it as it is seen, as if the label were not turned, and put it back afterwards:
//     ElementRecord text = geo_as_seen(scene, element);
//     ...
//     geo_place_rotated(scene, text);
// What is new was made as it shall be seen and only needs the second step.
template <class Stored>
Stored geo_as_seen(const Scene& scene, Stored stored);
template <class Stored>
void geo_place_rotated(const Scene& scene, Stored& seen);

// Both turn it with the label: to where it lies in a view whose pixels are label units.
void geo_turn_with_label(const Scene& units, ElementRecord& element);
void geo_turn_with_label(const Scene& units, WorkArea& area);
void geo_turn_with_label(const Scene& units, LabelBackground& background);
View geo_seen_from_work_area(const View& view);  // the other way round: shows what is seen as it is stored

template <class Stored>
Stored geo_as_seen(const Scene& scene, Stored stored)
{
    geo_turn_with_label({scene.document, geo_unit_view(scene.document, scene.view.orientation)}, stored);
    return stored;
}
template <class Stored>
void geo_place_rotated(const Scene& scene, Stored& seen)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    geo_turn_with_label({scene.document, geo_seen_from_work_area(units)}, seen);
}

int geo_add_orientation(const View& view, int angle);  // the angle at which an element is seen

// From the unturned label to the work area: points and boxes in pixels of the view
POINT geo_orient_point(const View& view, POINT point);
RECT geo_orient_rect(const View& view, const RECT& box);
// ...and back
POINT geo_label_point(const View& view, POINT point);
RECT geo_label_rect(const View& view, const RECT& box);
POINT geo_label_direction(const View& view, POINT way);  // of a move
