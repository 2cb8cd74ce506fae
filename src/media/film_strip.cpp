#include "media/film_strip.h"

#include <algorithm>
#include <cmath>

constexpr int header_px = 30, above_px = 10, below_px = 30, side_px = 2;

static SIZE shown_size(const FilmTrack& track) { return {track.picture.cx / 2, track.picture.cy / 2}; }
static int cell_width(const FilmTrack& track) { return shown_size(track).cx + 2 * side_px; }

int strip_height(const FilmTrack& track) { return header_px + above_px + shown_size(track).cy + below_px; }

double strip_ms_per_px(const FilmTrack& track) { return track.sample_ms() / cell_width(track); }

std::vector<StripCell> strip_cells(const FilmTrack& track, int64_t time_ms, double ms_per_px, int width_px, int top_px)
{
    const SIZE size = shown_size(track);
    const int cell = cell_width(track), on_each_side = std::max((width_px - cell) / 2 + cell - 1, 0) / cell;
    const int64_t middle = track.sample_at(time_ms);
    const int top = top_px + header_px + above_px;
    std::vector<StripCell> cells;
    for (int k = -on_each_side; k <= on_each_side; ++k) {
        const int left = width_px / 2 - size.cx / 2 + k * cell;
        const int64_t sample = middle + std::llround(k * cell * ms_per_px / track.sample_ms());
        cells.push_back({sample, {left, top, left + size.cx, top + size.cy}});
    }
    return cells;
}

MarkedSamples strip_mark(const FilmTrack& track, MarkedSamples marked, MarkedSamples before)
{
    int64_t first = std::max(marked.first, track.start), end = std::min(marked.first + marked.count, track.end());
    if (first >= end)
        return before;
    if (before.count) {
        first = std::min(first, before.first);
        end = std::max(end, before.first + before.count);
    }
    return {first, end - first};
}

MarkedSamples strip_same_time(const FilmTrack& from, MarkedSamples marked, const FilmTrack& to)
{
    const int64_t first = to.sample_at(from.ms_of(marked.first)),
                  end = to.sample_at(from.ms_of(marked.first + marked.count));
    return {first, std::max<int64_t>(end - first, 1)};
}
