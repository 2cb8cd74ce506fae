#pragma once
#include <optional>
#include <string>
#include <vector>

#include "canvas/own_contents.h"
#include "doc/view.h"

// What labels keep of their own looks like the copies it is kept instead of, and stands where they do, as far as it had
// that in common with most other labels: some may be different on purpose.

// Gives the names of texts whose new letters have no room there. `before_changes`: what the copies were like, as far as
// that is known.
std::vector<std::string> doc_adapt_kept(const Scene& units, const Elements& copies, const Elements& before_changes,
                                        const ChosenLabels& chosen, const OwnContents& own, Document& document);

struct KeptPlace {  // by what of its box an element stands where the copy does; nullptr: it stays
    int (*sideways)(const RECT& box) = nullptr;
    int (*in_height)(const RECT& box) = nullptr;
    std::optional<int> turned_from;  // the angle of a text until now, if the copy was turned
};
// For each label, and there for each element of the open one. What has been moved there brings all others along: else
// the first place would stand above its class on one medal and below it on the next.
std::vector<std::vector<KeptPlace>> doc_find_kept_places(const Scene& units, const Elements& copies,
                                                         const OwnContents& own);
// Lines that make room go to the height of the copy in any case.
LabelPoint doc_way_of_kept(const Scene& units, const ElementRecord& copy, const ElementRecord& kept, KeptPlace place,
                           bool makes_room);
// What a label has more goes with the copies that it is flush with.
void doc_move_with_copies(const Scene& units, const Elements& before, const std::vector<int>& counterparts,
                          Elements& label);
