#pragma once
#include "geometry/selection_box.h"

// Elements that leave their label and join another, or their own once more.

// Copies in drawing order; partners are counted within the set, and whoever lost his has none.
Elements geo_copy_elements(const Elements& elements, Selection selection);

// Puts copies on top of what is there. Their groups stay apart from those that are there. Gives where they are now.
Selection geo_add_copies(Elements& elements, const Elements& copies);
