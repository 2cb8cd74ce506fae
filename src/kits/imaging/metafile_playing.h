#pragma once
#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>

#include "kits/imaging/dib_conversion.h"

// Metafiles are lists of drawing calls. They are played into a picture at 300 pixels an inch, as sharp as pictures are
// printed. The system trusts what stands in them, so each record is looked at before it is played.

constexpr int metafile_pixels_per_inch = 300;

inline SIZE metafile_size(double wide_inches, double high_inches)
{
    constexpr int usual_inches = 3, most_pixels = 4000;
    if (!(wide_inches > 0) || !(high_inches > 0))
        wide_inches = high_inches = usual_inches;
    const double scale = std::min<double>(metafile_pixels_per_inch, most_pixels / std::max(wide_inches, high_inches));
    const auto pixels = [scale](double inches) {
        return std::clamp(static_cast<LONG>(inches * scale + 0.5), 1L, LONG{most_pixels});
    };
    return {pixels(wide_inches), pixels(high_inches)};
}

// What is drawn on white paper of that size
template <class Draw>
Dib drawn(SIZE size, Draw draw)
{
    const PixelBitmap paper(size.cx, size.cy);
    if (!paper.pixels)
        return {};
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, paper.bitmap.get());
        PatBlt(dc, 0, 0, size.cx, size.cy, WHITENESS);
        draw(dc, size);
    }
    return dib_from_bitmap(paper.bitmap.get());
}

// So many pixels a length has at most, whichever way it lies
inline double pixels_of(HDC dc, double units)
{
    constexpr int probe = 1000;
    POINT ends[] = {{0, 0}, {probe, 0}, {0, probe}};
    if (!LPtoDP(dc, ends, 3))
        return HUGE_VAL;
    const auto length = [&](const POINT& end) {
        return std::hypot(double{1} * end.x - ends[0].x, double{1} * end.y - ends[0].y);
    };
    return std::max(length(ends[1]), length(ends[2])) * std::abs(units) / probe;
}

// Farther away the system's drawing takes for ever or leaves its memory.
constexpr double farthest_pixel = 1 << 17;

// Letters and pens far larger than the picture take time and memory without end: ordinary ones stand in for them. So do
// pens that draw inside the frame of a curve and have no room there, for which the system writes past its memory.
inline void limit_tools(HDC dc, std::span<const POINT> curve_frame = {})
{
    constexpr double most_pixels = 4000;
    LOGFONTA font;
    if (GetObjectA(GetCurrentObject(dc, OBJ_FONT), sizeof font, &font) &&
        std::max(pixels_of(dc, font.lfHeight), pixels_of(dc, font.lfWidth)) > most_pixels)
        SelectObject(dc, GetStockObject(SYSTEM_FONT));
    LONG pen[64];  // both kinds of pens tell their width after their style
    if (!GetObjectA(GetCurrentObject(dc, OBJ_PEN), sizeof pen, pen))
        return;
    const bool is_inside = !curve_frame.empty() && (pen[0] & PS_STYLE_MASK) == PS_INSIDEFRAME;
    const double room = !is_inside ? most_pixels
                                   : std::min(std::abs(double{1} * curve_frame[1].x - curve_frame[0].x),
                                              std::abs(double{1} * curve_frame[1].y - curve_frame[0].y));
    if (pixels_of(dc, pen[1]) > room)
        SelectObject(dc, GetStockObject(BLACK_PEN));
}

// A metafile may only go back to what it has saved itself.
class SavedStates {
public:
    void save() { ++count_; }
    bool may_restore(int32_t which)  // -1 is the last one
    {
        const bool is_there = which < 0 && which >= -count_;
        count_ += is_there ? which : 0;
        return is_there;
    }

private:
    int32_t count_ = 0;
};

// The part of a bitmap that a record copies; its size is negative when it is to be mirrored.
struct CopiedPart {
    int64_t x, y, width, height;
    bool lies_in(const Dib& dib) const
    {
        return x >= 0 && y >= 0 && x + std::abs(width) <= dib.width() && y + std::abs(height) <= dib.height();
    }
};

// Records are played from a copy with room behind it: a short one then reads zeros, not what lies there.
constexpr size_t room_behind = 512;

template <class Record>
std::vector<uint32_t> with_room(const Record* record, size_t size)
{
    std::vector<uint32_t> copy((size + room_behind) / 4 + 1);
    memcpy(copy.data(), record, size);
    return copy;
}
