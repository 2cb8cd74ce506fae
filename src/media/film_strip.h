#pragma once
#include <vector>

#include "media/film_track.h"

// How a film lies in its viewer: the pictures of each track side by side, at half size and with the border of a film.
// The one in the middle is that of the time shown.

struct StripCell {
    int64_t sample;  // may lie outside of the track
    RECT picture;    // in the viewer
};
constexpr int strip_border_px = 14;  // above and below a picture
int strip_height(const FilmTrack& track);
std::vector<StripCell> strip_cells(const FilmTrack& track, int64_t time_ms, double ms_per_px, int width_px, int top_px);
double strip_ms_per_px(const FilmTrack& track);  // of the track that sets the pace: a picture follows the other

// The samples of a track that the user has marked
struct MarkedSamples {
    int64_t first = 0, count = 0;

    bool has(int64_t sample) const { return sample >= first && sample < first + count; }
};
// What of it lies in the track; grown to cover what was marked before, if that shall stay
MarkedSamples strip_mark(const FilmTrack& track, MarkedSamples marked, MarkedSamples before = {});
MarkedSamples strip_same_time(const FilmTrack& from, MarkedSamples marked, const FilmTrack& to);
