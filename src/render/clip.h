#pragma once
#include <windows.h>

#include "support/gdi.h"

// Keeps a device context to a region given in its logical units, within the clip region in force, until its SavedDc
// ends.
inline void clip_to_region(HDC dc, UniqueRegion region)
{
    POINT origin = {0, 0};
    LPtoDP(dc, &origin, 1);  // regions know device units only
    OffsetRgn(region.get(), origin.x, origin.y);
    ExtSelectClipRgn(dc, region.get(), RGN_AND);
}
