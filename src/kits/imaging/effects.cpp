#include "kits/imaging/effects.h"

const char* const spatial_filter_names[33] = {};

Dib pic_apply_effect(const Dib& dib, Effect, int, const Dib&) { return dib; }
Dib pic_trim_dib(const Dib& dib) { return dib; }
size_t pic_count_colors(const Dib&) { return 0; }
Dib pic_turn_clockwise(const Dib& dib, int, bool) { return dib; }
Dib pic_change_color_resolution(const Dib& dib, const ColorResolution&) { return dib; }
