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

// Each pixel is mixed of the four round its place; beside the picture all is white.
static Dib turned_smoothly(const Dib& dib, const Turn& turn)
{
    constexpr int channels = 3;
    DibDraft draft(turn.width, turn.height, channels * 8);
    if (!dib || !draft)
        return {};
    constexpr double one = 4294967296.0;  // places in steps of 1 / 2^32, so that a row adds up to the right end
    const auto step_x = static_cast<int64_t>(turn.cosine * one), step_y = static_cast<int64_t>(turn.sine * one);
    const int width = dib.width(), height = dib.height();
    const uint8_t* upper_row = dib.row(0);
    const ptrdiff_t row_size = dib_row_size(width, channels * 8);
    constexpr uint8_t beside[channels] = {255, 255, 255};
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

Dib pic_rotate_dib(const Dib& dib, double degrees)
{
    const double quarters = degrees / 90;
    if (!dib || quarters == std::floor(quarters))
        return dib ? quarter_turned(dib, (static_cast<int>(quarters) % 4 + 4) % 4) : dib;
    const Turn turn(SIZE{dib.width(), dib.height()}, degrees);
    return dib.bits_per_pixel() == 1 ? turned_exactly(dib, turn) : turned_smoothly(pic_convert_dib(dib, 24), turn);
}

TurnedPlace::TurnedPlace(SIZE picture, int angle, bool mirrored, SIZE place) : picture_(picture)
{
    const double sine = std::sin(angle * M_PI / 180), cosine = std::cos(angle * M_PI / 180);
    const double width = picture.cx * std::abs(cosine) + picture.cy * std::abs(sine);
    const double height = picture.cx * std::abs(sine) + picture.cy * std::abs(cosine);
    const auto turned_back = [&](double x, double y) {
        constexpr double one = 4294967296.0;
        const double across = x * cosine - y * sine, down = x * sine + y * cosine;
        return Point{static_cast<int64_t>((mirrored ? -across : across) * one), static_cast<int64_t>(down * one)};
    };
    right_ = turned_back(width / place.cx / 2, 0);
    below_ = turned_back(0, height / place.cy / 2);
    corner_ = Point{int64_t{picture.cx} << 31, int64_t{picture.cy} << 31} + right_ * -place.cx + below_ * -place.cy;
}

RECT TurnedPlace::source(const RECT& part) const
{
    const Point corners[] = {at(2 * part.left, 2 * part.top), at(2 * part.right, 2 * part.top),
                             at(2 * part.left, 2 * part.bottom), at(2 * part.right, 2 * part.bottom)};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Point::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &Point::y);
    const auto whole = [](int64_t place) { return static_cast<LONG>(place >> 32); };
    const RECT all = {0, 0, picture_.cx, picture_.cy};
    const RECT seen = {whole(left.x) - 1, whole(top.y) - 1, whole(right.x) + 2, whole(bottom.y) + 2};
    RECT source;
    IntersectRect(&source, &seen, &all);
    return source;
}

static uint32_t mixed(uint32_t a, uint32_t b, uint32_t share_of_b)  // of 256
{
    constexpr uint32_t every_other = 0xFF00FF;
    const auto mix = [&](uint32_t a, uint32_t b) { return a * (256 - share_of_b) + b * share_of_b; };
    return (mix(a & every_other, b & every_other) >> 8 & every_other) |
           (mix(a >> 8 & every_other, b >> 8 & every_other) & ~every_other);
}

// Each pixel is mixed of the four round its place.
Dib TurnedPlace::show(const Dib& seen, const RECT& part) const
{
    DibDraft draft(part.right - part.left, part.bottom - part.top, 32);
    if (!draft || !seen)
        return draft.finish();
    const RECT from = source(part);
    const int width = seen.width(), height = seen.height();
    const auto* upper_row = reinterpret_cast<const uint32_t*>(seen.row(0));
    const auto pixel = [=](int x, int y) {
        return x >= 0 && y >= 0 && x < width && y < height ? upper_row[x - ptrdiff_t{1} * width * y] : 0;
    };
    constexpr int64_t half = int64_t{1} << 31;
    const Point corner = {-half - (int64_t{from.left} << 32), -half - (int64_t{from.top} << 32)};
    for (int y = 0; y < draft.height(); y++) {
        Point place = corner + at(2 * part.left + 1, 2 * (part.top + y) + 1);
        auto* to = reinterpret_cast<uint32_t*>(draft.row(y));
        for (int x = 0; x < draft.width(); x++, place = place + right_ * 2) {
            const int left = static_cast<int>(place.x >> 32), top = static_cast<int>(place.y >> 32);
            const uint32_t right = place.x >> 24 & 255, lower = place.y >> 24 & 255;
            *to++ = mixed(mixed(pixel(left, top), pixel(left + 1, top), right),
                          mixed(pixel(left, top + 1), pixel(left + 1, top + 1), right), lower);
        }
    }
    return draft.finish();
}

SIZE pic_rotated_size(SIZE size, int degrees)
{
    const Turn turn(size, degrees);
    return {turn.width, turn.height};
}
