#pragma once
#include <windows.h>

#include <algorithm>

#include "support/gdi.h"

// Whether texts in these boxes cannot be read beside each other. Letters do not fill their box, least of all its
// height.
inline bool geo_run_together(const RECT& a, const RECT& b)
{
    constexpr int touching = 2;
    RECT common;
    return IntersectRect(&common, &a, &b) && width_of(common) > touching &&
           height_of(common) > std::min(height_of(a), height_of(b)) / 3;
}
