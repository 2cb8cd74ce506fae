#include <algorithm>
#include <cmath>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_remap.h"
#include "kits/imaging/dib_transform.h"

constexpr COLORREF white = RGB(255, 255, 255);

Dib pic_mirror_dib(const Dib& dib)
{
    const int last = dib.width() - 1;
    return remapped(dib, dib.width(), dib.height(), [last](int x, int y) { return POINT{last - x, y}; });
}

Dib pic_flip_dib(const Dib& dib)
{
    const int last = dib.height() - 1;
    return remapped(dib, dib.width(), dib.height(), [last](int x, int y) { return POINT{x, last - y}; });
}

Dib pic_crop_dib(const Dib& dib, const RECT& part)
{
    const RECT whole = {0, 0, dib.width(), dib.height()};
    RECT kept;
    if (!IntersectRect(&kept, &part, &whole))
        return {};
    return remapped(dib, kept.right - kept.left, kept.bottom - kept.top, [kept](int x, int y) {
        return POINT{x + kept.left, y + kept.top};
    });
}

static Dib quarter_turned(const Dib& dib, int turns)
{
    const int right = dib.width() - 1, bottom = dib.height() - 1;
    switch (turns) {
    case 0:
        return dib;
    case 1:
        return remapped(dib, dib.height(), dib.width(), [right](int x, int y) { return POINT{right - y, x}; });
    case 2:
        return remapped(dib, dib.width(), dib.height(), [right, bottom](int x, int y) {
            return POINT{right - x, bottom - y};
        });
    }
    return remapped(dib, dib.height(), dib.width(), [bottom](int x, int y) { return POINT{y, bottom - x}; });
}

// Finds for each pixel of the turned picture the place in the unturned one, in pixels and parts of them.
struct Turn {
    Turn(const Dib& dib, double degrees)
        : sine(std::sin(degrees * M_PI / 180)),
          cosine(std::cos(degrees * M_PI / 180)),
          old_width(dib.width()),
          old_height(dib.height()),
          width(extent(old_width, cosine, old_height, sine)),
          height(extent(old_width, sine, old_height, cosine))
    {
    }
    static int extent(int a, double factor_a, int b, double factor_b)
    {
        return static_cast<int>(std::ceil(a * std::abs(factor_a) + b * std::abs(factor_b) - 1e-6));
    }
    struct Place {
        double x, y;
    };
    Place source(int x, int y) const  // of the pixel's middle
    {
        const double dx = x + 0.5 - width / 2.0, dy = y + 0.5 - height / 2.0;
        return {dx * cosine - dy * sine + old_width / 2.0 - 0.5, dx * sine + dy * cosine + old_height / 2.0 - 0.5};
    }

    double sine, cosine;
    int old_width, old_height, width, height;
};

static bool lies_in(const Dib& dib, Turn::Place place)
{
    return place.x >= -0.5 && place.y >= -0.5 && place.x < dib.width() - 0.5 && place.y < dib.height() - 0.5;
}

static Dib turned_exactly(const Dib& dib, const Turn& turn)
{
    DibDraft draft = DibDraft::like(dib, turn.width, turn.height);
    if (!draft)
        return {};
    const uint32_t white_value = draft.nearest(white);
    for (int y = 0; y < turn.height; y++)
        for (int x = 0; x < turn.width; x++) {
            const Turn::Place place = turn.source(x, y);
            draft.set(x, y,
                      lies_in(dib, place) ? dib.value(static_cast<int>(place.x + 0.5), static_cast<int>(place.y + 0.5))
                                          : white_value);
        }
    return draft.finish();
}

// The colour between four pixels of a picture of 24 bits
static uint32_t mixed(const Dib& dib, Turn::Place place)
{
    const int left = static_cast<int>(std::floor(place.x)), top = static_cast<int>(std::floor(place.y));
    const int right_part = static_cast<int>((place.x - left) * 256);
    const int lower_part = static_cast<int>((place.y - top) * 256);
    uint32_t red = 0, green = 0, blue = 0;
    for (int i = 0; i < 4; i++) {
        const int x = std::clamp(left + i % 2, 0, dib.width() - 1), y = std::clamp(top + i / 2, 0, dib.height() - 1);
        const uint32_t part = (i % 2 ? right_part : 256 - right_part) * (i / 2 ? lower_part : 256 - lower_part);
        const uint32_t value = dib.value(x, y);
        red += part * (value >> 16);
        green += part * (value >> 8 & 255);
        blue += part * (value & 255);
    }
    return red >> 16 << 16 | green >> 16 << 8 | blue >> 16;
}

static Dib turned_smoothly(const Dib& dib, const Turn& turn, Corners corners)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft draft(turn.width, turn.height, 24);
    if (!colored || !draft)
        return {};
    for (int y = 0; y < turn.height; y++)
        for (int x = 0; x < turn.width; x++) {
            const Turn::Place place = turn.source(x, y);
            const bool is_corner = corners == Corners::white && !lies_in(dib, place);
            draft.set(x, y, is_corner ? rgb_value(white) : mixed(colored, place));
        }
    return draft.finish();
}

Dib pic_rotate_dib(const Dib& dib, double degrees, Corners corners)
{
    const double quarters = degrees / 90;
    if (!dib || quarters == std::floor(quarters))
        return dib ? quarter_turned(dib, (static_cast<int>(quarters) % 4 + 4) % 4) : dib;
    const Turn turn(dib, degrees);
    return dib.bits_per_pixel() == 1 ? turned_exactly(dib, turn) : turned_smoothly(dib, turn, corners);
}

SIZE pic_rotated_size(const Dib& dib, int degrees)
{
    const Turn turn(dib, degrees);
    return {turn.width, turn.height};
}
