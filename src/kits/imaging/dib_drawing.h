#pragma once
#include <functional>
#include <optional>

#include "kits/imaging/dib.h"

// Pictures on screen and paper alike. Screens blend them with what they cover; printer drivers know plain copies and
// filled areas only, so there a clip region leaves out what shines through, or the picture is copied together with its
// ground. Places are in logical units, and the clip region in force holds. All give false when there is nothing to draw
// or the device refuses.

// How a picture lies on its place.
struct PictureLook {
    int angle = 0;  // counter-clockwise; the place is that of the turned picture
    bool mirrored = false;
    std::optional<COLORREF> transparent = {};  // with those that come near it
    std::optional<RECT> part = {};             // shown alone, in pixels of the picture as it is stored
    std::optional<SIZE> form = {};             // whose proportions it had before a free angle turned it; none: its own
    bool whole_ink = false;                    // codes: black or nothing, sharp at any size

    bool operator==(const PictureLook& other) const;
};

// What already lies at a place of paper, for pictures with more holes than a region can have; none = only white.
using GroundOf = std::function<Dib(const RECT& place)>;

// Pictures of 1 bit never draw their white, so drawings lie on what is there. What the picture needs to be drawn so is
// kept with it: painting it again costs one copy.
bool draw_picture(HDC dc, const Dib& dib, const RECT& place, PictureLook look = {}, const GroundOf& ground_of = {});

// All that the picture covers, white as well.
bool draw_dib_stretched(HDC dc, const Dib& dib, const RECT& place);
