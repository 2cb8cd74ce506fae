#pragma once
#include <algorithm>

#include "support/measure.h"

// In label units. A single dot of a good printer can hardly be seen, so on paper no line is as thin as that.
constexpr double thinnest_line = 0.5, screen_line = 1;

// Pixels of the device; the zoom is that of a View.
inline int line_width_px(double units, double zoom) { return std::max(rounded(units / zoom), 1); }
