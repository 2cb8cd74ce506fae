#pragma once
#include <functional>
#include <span>

#include "doc/document.h"
#include "doc/view.h"

// Whether elements have room where they lie: on the label or its part that is edited, and there in the work area. They
// count as wide as they ever become on any label, but for names of columns.

// How far an element reaches beyond each side, as it is seen; label units. Below 0 it has that much room there, as have
// on all sides those that may leave the label and the lettering round a disc.
struct Overhang {
    int left = 0, top = 0, right = 0, bottom = 0;
};
constexpr Overhang unlimited_room = {-INT16_MAX, -INT16_MAX, -INT16_MAX, -INT16_MAX};
Overhang geo_get_overhang(const Scene& scene, const ElementRecord& element);
Overhang geo_get_overhang(const Scene& scene, std::span<const int> elements);  // of the one that reaches farthest

bool geo_lies_on_label(const Scene& scene, const ElementRecord& element);
// What stuck out before a change may still do so, but not farther.
bool geo_stays_on_label(const Scene& scene, const ElementRecord& before, const ElementRecord& changed);
// Whether a thick line has room for half its pen on each side, and can be seen there
bool geo_line_lies_on_label(const Scene& scene, const ElementRecord& shape);
// Moves what must not stick out back as little as it takes. False when it is too large; then it begins at the edge.
// Several stay beside each other.
bool geo_bring_onto_label(const Scene& scene, std::span<ElementRecord> elements);
bool geo_bring_onto_label(const Scene& scene, ElementRecord& element);
bool geo_bring_onto_label(const Scene& scene, const ElementRecord& before, ElementRecord& changed);  // as far as it was

// What is left of a way, as it is seen, for something that reaches so far. What sticks out can only come back.
POINT geo_limit_way(const Overhang& overhang, POINT way);
// The same for any change that follows the mouse: as much of its way as still fits, to the side and then up or down
POINT geo_longest_way(POINT way, const std::function<bool(POINT)>& fits);

// Puts new elements one below the other, beginning at a place as it is seen. The first may move back onto the label,
// those that follow not over the one before. False: it has no room there, and the column has not grown.
struct ElementColumn {
    LabelPoint next;
    bool is_empty = true;
};
bool geo_add_to_column(const Scene& scene, ElementColumn& column, ElementRecord& element);
