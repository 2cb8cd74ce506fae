#pragma once
#include <vector>

#include "kits/imaging/dib.h"
#include "kits/imaging/region.h"

// A picture in the picture editor. Commands get `dib` and the selection as a mask, and give a new picture.
struct EditedPicture {
    Dib dib;
    Region selection = {};  // none: commands change all of the picture
    Dib covered = {};       // what lay in the selection's box before it was moved there; none while it was not moved

    std::vector<Dib> steps = {};  // back, the last one newest

    Dib mask() const { return selection.mask(dib.width(), dib.height()); }
};

// The same picture, with 24 bits when its colour table lacks this colour
Dib pic_with_room_for(const Dib& dib, COLORREF color);

void pic_take_change(EditedPicture& picture, const Dib& changed);  // a step back leads to how it was
bool pic_step_back(EditedPicture& picture);                        // false when none is kept

// The selection taken out of the picture, to be moved.
struct LiftedSelection {
    Dib below;     // the picture without it; a selection that was not moved before leaves a copy of itself
    Dib contents;  // of its box
    Region shape;
};
LiftedSelection pic_lift_selection(const EditedPicture& picture);
void pic_put_down(EditedPicture& picture, const LiftedSelection& lifted, POINT distance);

void pic_drop_selection(EditedPicture& picture);     // what was moved stays where it is
void pic_release_selection(EditedPicture& picture);  // what was moved gives way to what lay there
bool pic_cut_to_selection(EditedPicture& picture);   // nothing else remains, and no white borders
