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
    Turn(SIZE size, double degrees)
        : sine(std::sin(degrees * M_PI / 180)),
          cosine(std::cos(degrees * M_PI / 180)),
          old_width(size.cx),
          old_height(size.cy),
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

// Each pixel is mixed of the four round its place; beside the picture lies the ground.
template <int channels>
static Dib turned_smoothly(const Dib& dib, const Turn& turn, uint8_t ground)
{
    DibDraft draft(turn.width, turn.height, channels * 8);
    if (!dib || !draft)
        return {};
    constexpr double one = 4294967296.0;  // places in steps of 1 / 2^32, so that a row adds up to the right end
    const auto step_x = static_cast<int64_t>(turn.cosine * one), step_y = static_cast<int64_t>(turn.sine * one);
    const int width = dib.width(), height = dib.height();
    const uint8_t* upper_row = dib.row(0);
    const ptrdiff_t row_size = dib_row_size(width, channels * 8);
    uint8_t beside[channels];
    std::fill_n(beside, channels, ground);
    const auto pixel = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < width && y < height ? upper_row - row_size * y + x * channels : beside;
    };
    for (int y = 0; y < turn.height; y++) {
        const Turn::Place start = turn.source(0, y);
        auto from_x = static_cast<int64_t>(start.x * one), from_y = static_cast<int64_t>(start.y * one);
        uint8_t* to = draft.row(y);
        for (int x = 0; x < turn.width; x++, from_x += step_x, from_y += step_y, to += channels) {
            const int left = static_cast<int>(from_x >> 32), top = static_cast<int>(from_y >> 32);
            if (left < -1 || top < -1 || left >= width || top >= height) {
                std::copy_n(beside, channels, to);
                continue;
            }
            const uint8_t *a = pixel(left, top), *b = pixel(left + 1, top), *c = pixel(left, top + 1),
                          *d = pixel(left + 1, top + 1);
            const int right = from_x >> 24 & 255, lower = from_y >> 24 & 255;
            for (int i = 0; i < channels; i++)
                to[i] = static_cast<uint8_t>(((a[i] * (256 - right) + b[i] * right) * (256 - lower) +
                                              (c[i] * (256 - right) + d[i] * right) * lower) >>
                                             16);
        }
    }
    return draft.finish();
}

Dib pic_rotate_dib(const Dib& dib, double degrees, Corners corners)
{
    const double quarters = degrees / 90;
    if (!dib || quarters == std::floor(quarters))
        return dib ? quarter_turned(dib, (static_cast<int>(quarters) % 4 + 4) % 4) : dib;
    const Turn turn(SIZE{dib.width(), dib.height()}, degrees);
    if (corners == Corners::free)
        return turned_smoothly<4>(dib, turn, 0);
    return dib.bits_per_pixel() == 1 ? turned_exactly(dib, turn)
                                     : turned_smoothly<3>(pic_convert_dib(dib, 24), turn, 255);
}

SIZE pic_rotated_size(SIZE size, int degrees)
{
    const Turn turn(size, degrees);
    return {turn.width, turn.height};
}
