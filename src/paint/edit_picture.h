#pragma once
#include "kits/imaging/dib.h"
#include "kits/imaging/region.h"

// A picture in the picture editor. Commands get `dib` and the selection as a mask, and give a new picture.
struct EditedPicture {
    Dib dib;
    Region selection = {};  // none: commands change all of the picture
};
