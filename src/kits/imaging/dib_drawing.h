#pragma once
#include <optional>

#include "kits/imaging/dib.h"

// Pictures on screen and paper alike. Printer drivers know plain copies and filled areas only, so what shines through
// is left out by a clip region. Places are in logical units, and the clip region in force holds. All give false when
// there is nothing to draw or the device refuses.

// How a picture lies on its place.
struct PictureLook {
    int angle = 0;  // counter-clockwise; the place is that of the turned picture
    bool mirrored = false;
    std::optional<COLORREF> transparent = {};
    std::optional<RECT> part = {};  // shown alone, in pixels of the picture as it is stored

    bool operator==(const PictureLook& other) const;
};

// Pictures of 1 bit never draw their white, so bars and drawings lie on what is there. They are sharp at any size. What
// the picture needs to be drawn so is kept with it: painting it again costs one copy.
bool draw_picture(HDC dc, const Dib& dib, const RECT& place, const PictureLook& look = {});

// All of the picture, white as well.
bool draw_dib_stretched(HDC dc, const Dib& dib, const RECT& place);
