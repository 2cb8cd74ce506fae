#include "kits/imaging/dib_transform.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "kits/imaging/dib_conversion.h"

constexpr COLORREF white = RGB(255, 255, 255);

// ---- Moving pixels
// ---------------------------------------------------------------------------------------------------

// A picture of the same kind whose pixel (x, y) is the one at source(x, y) of the old one.
template <class Source>
static Dib remapped(const Dib& dib, int width, int height, Source source)
{
    DibDraft draft = DibDraft::like(dib, width, height);
    if (!dib || !draft)
        return {};
    const size_t bytes = dib.bits_per_pixel() / 8;  // 0: several pixels share a byte
    for (int y = 0; y < height; y++) {
        uint8_t* to = draft.row(y);
        for (int x = 0; x < width; x++, to += bytes) {
            const POINT from = source(x, y);
            if (bytes)
                memcpy(to, dib.row(from.y) + from.x * bytes, bytes);
            else
                draft.set(x, y, dib.value(from.x, from.y));
        }
    }
    return draft.finish();
}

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

// ---- Turning
// ---------------------------------------------------------------------------------------------------------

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
    Turn(const Dib& dib, int degrees)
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

static bool lies_in(const Dib& dib, int x, int y) { return x >= 0 && y >= 0 && x < dib.width() && y < dib.height(); }

static Dib turned_exactly(const Dib& dib, const Turn& turn)
{
    DibDraft draft = DibDraft::like(dib, turn.width, turn.height);
    if (!draft)
        return {};
    const uint32_t white_value = draft.nearest(white);
    for (int y = 0; y < turn.height; y++)
        for (int x = 0; x < turn.width; x++) {
            const auto [from_x, from_y] = turn.source(x, y);
            const int old_x = static_cast<int>(std::lround(from_x)), old_y = static_cast<int>(std::lround(from_y));
            draft.set(x, y, lies_in(dib, old_x, old_y) ? dib.value(old_x, old_y) : white_value);
        }
    return draft.finish();
}

// The colour between four pixels of a picture of 24 bits; beyond its edges all is white.
static uint32_t mixed(const Dib& dib, Turn::Place place)
{
    const int left = static_cast<int>(std::floor(place.x)), top = static_cast<int>(std::floor(place.y));
    const int right_part = static_cast<int>((place.x - left) * 256),
              lower_part = static_cast<int>((place.y - top) * 256);
    uint32_t red = 0, green = 0, blue = 0;
    for (int i = 0; i < 4; i++) {
        const int x = left + i % 2, y = top + i / 2;
        const uint32_t part = (i % 2 ? right_part : 256 - right_part) * (i / 2 ? lower_part : 256 - lower_part);
        const uint32_t value = lies_in(dib, x, y) ? dib.value(x, y) : rgb_value(white);
        red += part * (value >> 16);
        green += part * (value >> 8 & 255);
        blue += part * (value & 255);
    }
    return red >> 16 << 16 | green >> 16 << 8 | blue >> 16;
}

static Dib turned_smoothly(const Dib& dib, const Turn& turn)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft draft(turn.width, turn.height, 24);
    if (!colored || !draft)
        return {};
    for (int y = 0; y < turn.height; y++)
        for (int x = 0; x < turn.width; x++)
            draft.set(x, y, mixed(colored, turn.source(x, y)));
    return draft.finish();
}

Dib pic_rotate_dib(const Dib& dib, int degrees)
{
    degrees = (degrees % 360 + 360) % 360;
    if (!dib || degrees % 90 == 0)
        return dib ? quarter_turned(dib, degrees / 90) : dib;
    const Turn turn(dib, degrees);
    return dib.bits_per_pixel() == 1 ? turned_exactly(dib, turn) : turned_smoothly(dib, turn);
}

SIZE pic_rotated_size(const Dib& dib, int degrees)
{
    const Turn turn(dib, degrees);
    return {turn.width, turn.height};
}

// ---- Sizes
// -----------------------------------------------------------------------------------------------------------

// The old pixels that make up a new one along one side, with their shares of 1 << share_bits.
struct Shares {
    int first = 0;
    std::vector<int> parts;
};
constexpr int share_bits = 14;

// A tent over each new pixel, as wide as the distance of the old or the new pixels, whichever is larger.
static std::vector<Shares> shares_along(int old_length, int new_length)
{
    const double step = static_cast<double>(old_length) / new_length, reach = std::max(step, 1.0);
    std::vector<Shares> shares(new_length);
    for (int i = 0; i < new_length; i++) {
        const double middle = (i + 0.5) * step - 0.5;
        const int first = std::max(static_cast<int>(std::ceil(middle - reach)), 0);
        const int last = std::min(static_cast<int>(std::floor(middle + reach)), old_length - 1);
        std::vector<double> weights;
        double total = 0;
        for (int from = first; from <= last; from++)
            total += weights.emplace_back(std::max(1 - std::abs(from - middle) / reach, 0.0));
        shares[i].first = first;
        int left = 1 << share_bits;
        for (double weight : weights)
            left -= shares[i].parts.emplace_back(static_cast<int>(weight / total * (1 << share_bits)));
        shares[i].parts[shares[i].parts.size() / 2] += left;
    }
    return shares;
}

static Dib resized_smoothly(const Dib& dib, int width, int height)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft narrow(width, dib.height(), 24), draft(width, height, 24);
    if (!colored || !narrow || !draft)
        return {};
    constexpr int half = 1 << (share_bits - 1);
    const std::vector<Shares> columns = shares_along(dib.width(), width), rows = shares_along(dib.height(), height);
    for (int y = 0; y < dib.height(); y++) {
        const uint8_t* from = colored.row(y);
        uint8_t* to = narrow.row(y);
        for (const Shares& column : columns) {
            int sums[3] = {half, half, half};
            const uint8_t* pixel = from + column.first * 3;
            for (int part : column.parts)
                for (int& sum : sums)
                    sum += part * *pixel++;
            for (int sum : sums)
                *to++ = static_cast<uint8_t>(sum >> share_bits);
        }
    }
    std::vector<int> sums(static_cast<size_t>(width) * 3);
    for (int y = 0; y < height; y++) {
        std::fill(sums.begin(), sums.end(), half);
        for (size_t i = 0; i < rows[y].parts.size(); i++) {
            const uint8_t* from = narrow.row(rows[y].first + static_cast<int>(i));
            const int part = rows[y].parts[i];
            for (int& sum : sums)
                sum += part * *from++;
        }
        std::transform(sums.begin(), sums.end(), draft.row(y),
                       [](int sum) { return static_cast<uint8_t>(sum >> share_bits); });
    }
    return draft.finish();
}

Dib pic_resize_dib(const Dib& dib, int width, int height, Scaling scaling)
{
    if (!dib || width < 1 || height < 1)
        return {};
    if (width == dib.width() && height == dib.height())
        return dib;
    if (scaling == Scaling::smooth)
        return resized_smoothly(dib, width, height);
    const int64_t old_width = dib.width(), old_height = dib.height();
    return remapped(dib, width, height, [=](int x, int y) {
        return POINT{static_cast<LONG>(x * old_width / width), static_cast<LONG>(y * old_height / height)};
    });
}

// ---- Colours
// ---------------------------------------------------------------------------------------------------------

// Changes the colour table, or all pixels of a picture without one.
template <class Change>
static Dib recolored(const Dib& dib, Change change)
{
    DibDraft draft(dib);
    if (!draft)
        return {};
    for (RGBQUAD& color : draft.colors())
        change(color.rgbRed, color.rgbGreen, color.rgbBlue);
    const int bytes = dib.bits_per_pixel() / 8;
    for (int y = 0; bytes > 1 && y < dib.height(); y++) {
        uint8_t* pixel = draft.row(y);
        for (int x = 0; x < dib.width(); x++, pixel += bytes)
            change(pixel[2], pixel[1], pixel[0]);
    }
    return draft.finish();
}

template <class Channel>
static Dib with_channels(const Dib& dib, Channel channel)
{
    uint8_t changed[256];
    for (int i = 0; i < 256; i++)
        changed[i] = static_cast<uint8_t>(std::clamp(static_cast<int>(std::lround(channel(i))), 0, 255));
    return recolored(dib, [&changed](uint8_t& red, uint8_t& green, uint8_t& blue) {
        red = changed[red], green = changed[green], blue = changed[blue];
    });
}

Dib pic_invert_dib(const Dib& dib)
{
    return with_channels(dib, [](double value) { return 255 - value; });
}

Dib pic_brighten_dib(const Dib& dib, int amount)
{
    return with_channels(dib, [amount](double value) { return value + amount * 255 / 500.0; });
}

Dib pic_contrast_dib(const Dib& dib, int amount)
{
    const double factor = amount <= 0 ? 1 + amount / 500.0 : 1 + amount / 100.0;
    return with_channels(dib, [factor](double value) { return 127.5 + (value - 127.5) * factor; });
}

static uint8_t grey_of(int red, int green, int blue)
{
    return static_cast<uint8_t>((blue * 28 + green * 151 + red * 77) >> 8);
}

Dib pic_make_grey_dib(const Dib& dib)
{
    if (dib.bits_per_pixel() <= 8)
        return recolored(
            dib, [](uint8_t& red, uint8_t& green, uint8_t& blue) { red = green = blue = grey_of(red, green, blue); });
    DibDraft draft(dib.width(), dib.height(), 8);
    if (!draft)
        return {};
    const int bytes = dib.bits_per_pixel() / 8;
    for (int y = 0; y < dib.height(); y++) {
        const uint8_t* pixel = dib.row(y);
        uint8_t* to = draft.row(y);
        for (int x = 0; x < dib.width(); x++, pixel += bytes)
            *to++ = grey_of(pixel[2], pixel[1], pixel[0]);
    }
    return draft.finish();
}
