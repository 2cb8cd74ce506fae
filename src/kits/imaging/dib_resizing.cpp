#include <algorithm>
#include <cmath>

#include "kits/imaging/dib_remap.h"
#include "kits/imaging/dib_rows.h"
#include "kits/imaging/dib_transform.h"

// The old pixels that make up a new one along one side, with their shares of 1 << share_bits.
struct Shares {
    int first = 0;
    std::vector<int> parts;
};
constexpr int share_bits = 14;

static uint8_t byte_of(int sum) { return static_cast<uint8_t>(std::clamp(sum >> share_bits, 0, 255)); }

// How much a pixel counts by its distance from the new one
static double tent(double distance) { return std::max(1 - distance, 0.0); }

static double cubic(double distance)
{
    if (distance < 1)
        return (1.5 * distance - 2.5) * distance * distance + 1;
    return distance < 2 ? ((-0.5 * distance + 2.5) * distance - 4) * distance + 2 : 0;
}

// The curve is as wide as the distance of the old or the new pixels, whichever is larger.
static std::vector<Shares> shares_along(int old_length, int new_length, Scaling scaling, LONG start, LONG end)
{
    const bool is_cubic = scaling == Scaling::bicubic;
    const double step = static_cast<double>(old_length) / new_length, unit = std::max(step, 1.0);
    const double reach = is_cubic ? 2 * unit : unit;
    std::vector<Shares> all(end - start);
    for (int i = start; i < end; i++) {
        const double middle = (i + 0.5) * step - 0.5;
        const int first = std::max(static_cast<int>(std::ceil(middle - reach)), 0);
        const int last = std::min(static_cast<int>(std::floor(middle + reach)), old_length - 1);
        std::vector<double> weights;
        double total = 0;
        for (int from = first; from <= last; from++)
            total += weights.emplace_back((is_cubic ? cubic : tent)(std::abs(from - middle) / unit));
        Shares& shares = all[i - start];
        shares.first = first;
        int left = 1 << share_bits;
        for (double weight : weights)
            left -= shares.parts.emplace_back(static_cast<int>(weight / total * (1 << share_bits)));
        shares.parts[shares.parts.size() / 2] += left;
    }
    return all;
}

// Each old row is made narrower when the first new one wants it, and kept as long as others may.
template <int channels>
static Dib resized_smoothly(ColorRows old, SIZE size, Scaling scaling, const RECT& part)
{
    const int width = part.right - part.left, height = part.bottom - part.top;
    DibDraft draft(width, height, channels * 8);
    if (!draft)
        return {};
    constexpr int half = 1 << (share_bits - 1);
    const std::vector<Shares> columns = shares_along(old.width(), size.cx, scaling, part.left, part.right);
    const std::vector<Shares> rows = shares_along(old.height(), size.cy, scaling, part.top, part.bottom);
    const auto length = [](const Shares& row) { return row.parts.size(); };
    std::vector<Bytes> kept(length(*std::ranges::max_element(rows, {}, length)), Bytes(size_t{channels} * width));
    const auto make_narrow = [&](const uint8_t* from, uint8_t* to) {
        for (const Shares& column : columns) {
            int sums[channels];
            std::fill_n(sums, channels, half);
            const uint8_t* pixel = from + column.first * channels;
            for (int part : column.parts)
                for (int& sum : sums)
                    sum += part * *pixel++;
            for (int sum : sums)
                *to++ = byte_of(sum);
        }
    };
    std::vector<int> sums(size_t{channels} * width);
    for (int y = 0, made = 0; y < height; y++) {
        std::ranges::fill(sums, half);
        for (int from_y = rows[y].first; int part : rows[y].parts) {
            Bytes& narrow = kept[from_y % kept.size()];
            if (from_y++ >= made) {
                made = from_y;
                make_narrow(old.row(from_y - 1), narrow.data());
            }
            const uint8_t* from = narrow.data();
            for (int& sum : sums)
                sum += part * *from++;
        }
        std::ranges::transform(sums, draft.row(y), byte_of);
    }
    return draft.finish();
}

Dib pic_resize_part(const ColorRows& rows, SIZE size, const RECT& part, Scaling scaling)
{
    const int bits = rows.bits_per_pixel();
    return bits == 8    ? resized_smoothly<1>(rows, size, scaling, part)
           : bits == 24 ? resized_smoothly<3>(rows, size, scaling, part)
                        : resized_smoothly<4>(rows, size, scaling, part);
}

Dib pic_resize_dib(const Dib& dib, int width, int height, Scaling scaling)
{
    if (!dib || width < 1 || height < 1)
        return {};
    if (width == dib.width() && height == dib.height())
        return dib;
    if (scaling != Scaling::exact)
        return pic_resize_part(ColorRows(dib), {width, height}, {0, 0, width, height}, scaling);
    const int64_t old_width = dib.width(), old_height = dib.height();
    return remapped(dib, width, height, [=](int x, int y) {
        return POINT{static_cast<LONG>(x * old_width / width), static_cast<LONG>(y * old_height / height)};
    });
}

template <int channels>
static Dib halved(ColorRows old)
{
    DibDraft draft(std::max(old.width() / 2, 1), std::max(old.height() / 2, 1), channels * 8);
    if (!draft)
        return {};
    const int right = old.width() > 1 ? channels : 0, below = old.height() > 1 ? 1 : 0;
    ColorRows old_below = old;
    for (int y = 0; y < draft.height(); y++) {
        const uint8_t *upper = old.row(2 * y), *lower = old_below.row(2 * y + below);
        uint8_t* to = draft.row(y);
        for (int x = 0; x < draft.width(); x++, upper += channels, lower += channels)
            for (int i = 0; i < channels; i++, upper++, lower++)
                *to++ = static_cast<uint8_t>((upper[0] + upper[right] + lower[0] + lower[right] + 2) / 4);
    }
    return draft.finish();
}

Dib pic_halve(const ColorRows& rows)
{
    constexpr int large = 500;  // smaller pictures would miss the last row of an odd number
    const int width = rows.width(), height = rows.height();
    if ((width % 2 && width < large) || (height % 2 && height < large)) {
        const SIZE half = {std::max(width / 2, 1), std::max(height / 2, 1)};
        return pic_resize_part(rows, half, {0, 0, half.cx, half.cy}, Scaling::smooth);
    }
    const int bits = rows.bits_per_pixel();
    return bits == 8 ? halved<1>(rows) : bits == 24 ? halved<3>(rows) : halved<4>(rows);
}
