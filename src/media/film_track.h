#pragma once
#include <windows.h>

#include <cmath>
#include <cstdint>

// One track of a film. Its samples are pictures or the smallest portions of sound; `rate` of them last `scale` seconds.
struct FilmTrack {
    int64_t scale = 1, rate = 1;    // above 0
    int64_t start = 0, length = 1;  // samples
    SIZE picture = {};              // in pixels; none of sound

    int64_t end() const { return start + length; }
    double sample_ms() const { return 1000.0 * static_cast<double>(scale) / static_cast<double>(rate); }
    int64_t ms_of(int64_t sample) const { return std::llround(static_cast<double>(sample) * sample_ms()); }
    int64_t sample_at(int64_t ms) const { return std::llround(static_cast<double>(ms) / sample_ms()); }
    int64_t last_ms() const { return ms_of(end() - 1); }
};
