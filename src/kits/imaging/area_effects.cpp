#include <algorithm>
#include <array>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_recolor.h"
#include "kits/imaging/effect_functions.h"

// Effects that look at the pixels around each. All work on 24 bits.

using Pixel = const uint8_t*;  // blue, green, red

// A square moves along each row. The window gets the pixels that come into it and those that leave it, and gives the
// colour for the one in the middle.
template <class Window>
static Dib through_window(const Dib& dib, int side)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft draft(dib.width(), dib.height(), 24);
    if (!colored || !draft)
        return {};
    const int before = side / 2, after = side - 1 - before;
    for (int y = 0; y < dib.height(); y++) {
        const int top = std::max(y - before, 0), bottom = std::min(y + after, dib.height() - 1);
        Window window;
        const auto pass_column = [&](int x, void (Window::*pass)(Pixel)) {
            for (int row = top; row <= bottom && x >= 0 && x < dib.width(); row++)
                (window.*pass)(colored.row(row) + x * 3);
        };
        for (int x = 0; x < after; x++)
            pass_column(x, &Window::add);
        for (int x = 0; x < dib.width(); x++) {
            pass_column(x + after, &Window::add);
            pass_column(x - before - 1, &Window::remove);
            draft.set(x, y, window.color());
        }
    }
    return draft.finish();
}

static uint32_t color_of(const std::array<int, 3>& channels)
{
    return channels[2] << 16 | channels[1] << 8 | channels[0];
}

class Mean {
public:
    void add(Pixel pixel) { pass(pixel, 1); }
    void remove(Pixel pixel) { pass(pixel, -1); }
    int count() const { return count_; }
    uint32_t color() const
    {
        std::array<int, 3> means;
        for (int i = 0; i < 3; i++)
            means[i] = (sums_[i] + count_ / 2) / count_;
        return color_of(means);
    }

private:
    void pass(Pixel pixel, int sign)
    {
        count_ += sign;
        for (int i = 0; i < 3; i++)
            sums_[i] += sign * pixel[i];
    }
    std::array<int, 3> sums_ = {};
    int count_ = 0;
};

class Median {
public:
    void add(Pixel pixel) { pass(pixel, 1); }
    void remove(Pixel pixel) { pass(pixel, -1); }
    uint32_t color()
    {
        std::array<int, 3> medians;
        for (int i = 0; i < 3; i++)
            medians[i] = channels_[i].at(count_ / 2);
        return color_of(medians);
    }

private:
    // Remembers the value found last: the next one is not far from it.
    struct Channel {
        std::array<int, 256> counts = {};
        int last = 0, below = 0;  // so many are lower than the last
        int at(int place)
        {
            while (below > place)
                below -= counts[--last];
            while (below + counts[last] <= place)
                below += counts[last++];
            return last;
        }
    };
    void pass(Pixel pixel, int sign)
    {
        count_ += sign;
        for (int i = 0; i < 3; i++) {
            channels_[i].counts[pixel[i]] += sign;
            channels_[i].below += pixel[i] < channels_[i].last ? sign : 0;
        }
    }
    std::array<Channel, 3> channels_;
    int count_ = 0;
};

// The mean colour of the brightness that occurs most: brush strokes of one colour.
class Oil {
public:
    void add(Pixel pixel) { shade_of(pixel).add(pixel); }
    void remove(Pixel pixel) { shade_of(pixel).remove(pixel); }
    uint32_t color() const { return std::ranges::max_element(shades_, {}, &Mean::count)->color(); }

private:
    Mean& shade_of(Pixel pixel) { return shades_[grey_of(pixel[2], pixel[1], pixel[0]) / 8]; }
    std::array<Mean, 32> shades_;
};

Dib average_pixels(const Dib& dib, int side) { return through_window<Mean>(dib, side); }
Dib median_of_pixels(const Dib& dib, int side) { return through_window<Median>(dib, side); }
Dib paint_in_oil(const Dib& dib, int side) { return through_window<Oil>(dib, side); }

Dib sharpen(const Dib& dib, int value)
{
    const Dib blurred = average_pixels(dib, 3);
    DibDraft draft(pic_convert_dib(dib, 24));
    if (!blurred || !draft)
        return {};
    const int percent = value < 0 ? value : value * 3;
    for (int y = 0; y < draft.height(); y++) {
        uint8_t* row = draft.row(y);
        const uint8_t* soft = blurred.row(y);
        for (int i = 0; i < draft.width() * 3; i++)
            row[i] = static_cast<uint8_t>(std::clamp(row[i] + (row[i] - soft[i]) * percent / 100, 0, 255));
    }
    return draft.finish();
}

Dib make_mosaic(const Dib& dib, int side)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft draft(dib.width(), dib.height(), 24);
    if (!colored || !draft || side < 1)
        return {};
    for (int top = 0; top < dib.height(); top += side)
        for (int left = 0; left < dib.width(); left += side) {
            const int bottom = std::min(top + side, dib.height()), right = std::min(left + side, dib.width());
            Mean mean;
            for (int y = top; y < bottom; y++)
                for (int x = left; x < right; x++)
                    mean.add(colored.row(y) + x * 3);
            for (int y = top; y < bottom; y++)
                for (int x = left; x < right; x++)
                    draft.set(x, y, mean.color());
        }
    return draft.finish();
}

// What a pixel and its eight neighbours count, row by row, and what is added
struct Filter {
    std::array<int, 9> weights;
    int offset = 0;
};
constexpr Filter emboss = {{1, 1, 1, 0, 0, 0, -1, -1, -1}, 128};  // these two look to the north
constexpr Filter gradient = {{1, 1, 1, 1, -2, 1, -1, -1, -1}};
constexpr Filter other_filters[] = {
    {{0, -1, 0, -1, 4, -1, 0, -1, 0}},   {{-1, -1, -1, -1, 8, -1, -1, -1, -1}}, {{1, -2, 1, -2, 4, -2, 1, -2, 1}},
    {{-1, 0, -1, 0, 4, 0, -1, 0, -1}},   {{0, -1, 0, 0, 2, 0, 0, -1, 0}},       {{0, 0, 0, -1, 2, -1, 0, 0, 0}},
    {{-1, -2, -1, 0, 0, 0, 1, 2, 1}},    {{-1, 0, 1, -2, 0, 2, -1, 0, 1}},      {{-1, -1, -1, 0, 0, 0, 1, 1, 1}},
    {{-1, 0, 1, -1, 0, 1, -1, 0, 1}},    {{-1, 0, 0, 0, 1, 0, 0, 0, 0}},        {{0, -1, 0, 0, 1, 0, 0, 0, 0}},
    {{0, 0, 0, -1, 1, 0, 0, 0, 0}},      {{-1, -1, -1, 2, 2, 2, -1, -1, -1}},   {{-1, 2, -1, -1, 2, -1, -1, 2, -1}},
    {{-1, -1, 2, -1, 2, -1, 2, -1, -1}}, {{2, -1, -1, -1, 2, -1, -1, -1, 2}},
};

static Filter turned(Filter filter, int eighths)  // clockwise
{
    constexpr int ring[] = {0, 1, 2, 5, 8, 7, 6, 3};
    const std::array<int, 9> before = filter.weights;
    for (int i = 0; i < 8; i++)
        filter.weights[ring[(i + eighths) % 8]] = before[ring[i]];
    return filter;
}

Dib apply_spatial_filter(const Dib& dib, int number)
{
    const Dib colored = pic_convert_dib(dib, 24);
    DibDraft draft(dib.width(), dib.height(), 24);
    if (!colored || !draft)
        return {};
    const Filter filter = number < 8    ? turned(emboss, number)
                          : number < 16 ? turned(gradient, number - 8)
                                        : other_filters[number - 16];
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            std::array<int, 3> sums = {filter.offset, filter.offset, filter.offset};
            for (int i = 0; i < 9; i++) {
                const int from_x = std::clamp(x + i % 3 - 1, 0, dib.width() - 1);
                const Pixel pixel = colored.row(std::clamp(y + i / 3 - 1, 0, dib.height() - 1)) + from_x * 3;
                for (int channel = 0; channel < 3; channel++)
                    sums[channel] += filter.weights[i] * pixel[channel];
            }
            for (int& sum : sums)
                sum = std::clamp(sum, 0, 255);
            draft.set(x, y, color_of(sums));
        }
    return draft.finish();
}
