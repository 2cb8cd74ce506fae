#pragma once
#include <climits>

#include "geometry/selection_box.h"

// Elements that leave their label and join another, or their own once more.

// Copies in drawing order; partners are counted within the set, and whoever lost his has none.
Elements geo_copy_elements(const Elements& elements, Selection selection);

// Puts copies on top of what is there. Their groups stay apart from those that are there. Gives where they are now.
Selection geo_add_copies(Elements& elements, const Elements& copies);

bool geo_are_of_one_kind(const ElementRecord& a, const ElementRecord& b);  // cropped pictures are still pictures
bool geo_is_like(const ElementRecord& copy, const ElementRecord& other);   // and in the same place, whatever it shows

// The same on another label of their sheet, where the like of some may stand already: copied before, and changed since.
// Each copy takes the place of its like, also in the order of drawing, and a new one lies below the same elements as on
// its own label. Series are there with a number of their own, and stay.
enum class Likes { replaced, kept };
void geo_merge_copies(Elements& elements, Elements copies, Likes likes = Likes::replaced);
