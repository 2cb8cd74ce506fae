#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "kits/imaging/effects.h"

// Few colours look like many when neighbours make up for what a pixel is off.

constexpr int rows = 4, columns = 7, middle = 3;
struct Diffusion {  // the shares of the neighbours to the right and below
    int total;
    uint8_t shares[rows][columns];
};
constexpr Diffusion diffusions[] = {
    // in the order of Dithering
    {1, {}},
    {16, {{0, 0, 0, 0, 7, 0, 0}, {0, 0, 3, 5, 1, 0, 0}}},
    {42, {{0, 0, 0, 0, 8, 4, 0}, {0, 2, 4, 8, 4, 2, 0}, {0, 1, 2, 4, 2, 1, 0}}},
    {32, {{0, 0, 0, 0, 8, 4, 0}, {0, 2, 4, 8, 4, 2, 0}}},
    {32, {{0, 0, 0, 0, 5, 3, 0}, {0, 2, 4, 5, 4, 2, 0}, {0, 0, 2, 3, 2, 0, 0}}},
    {200, {{0, 0, 0, 0, 0, 32, 0}, {12, 0, 26, 0, 30, 0, 16}, {0, 12, 0, 26, 0, 12, 0}, {5, 0, 12, 0, 12, 0, 5}}},
    {48, {{0, 0, 0, 0, 7, 5, 0}, {0, 3, 5, 7, 5, 3, 0}, {0, 1, 3, 5, 3, 1, 0}}},
    {1, {}},
};

using Off = std::array<int, 3>;  // red, green, blue

// A fixed pattern instead of neighbours: -32 to 31, each value once in 8 x 8 pixels.
static int pattern(int x, int y)
{
    int value = 0;
    for (int bit = 0; bit < 3; bit++)
        value = value << 2 | ((x ^ y) >> bit & 1) << 1 | (y >> bit & 1);
    return value - 32;
}

Dib pic_dither_dib(const Dib& dib, int bits_per_pixel, std::span<const RGBQUAD> colors, Dithering dithering)
{
    DibDraft draft(dib.width(), dib.height(), bits_per_pixel, colors);
    if (!dib || !draft)
        return {};
    const std::span<const RGBQUAD> table = colors.empty() ? std::as_const(draft).colors() : colors;
    const Diffusion& diffusion = diffusions[static_cast<int>(dithering)];
    const int pattern_height = dithering != Dithering::ordered ? 0
                               : bits_per_pixel == 1           ? 256
                               : bits_per_pixel == 4           ? 128
                                                               : 48;
    const int exact_bits = dithering == Dithering::none ? 8 : 5;  // of a channel: neighbours make up for the others
    const auto place_of = [exact_bits](const Off& color) {
        size_t place = 0;
        for (int channel : color)
            place = place << exact_bits | channel >> (8 - exact_bits);
        return place;
    };
    std::vector<int16_t> known(size_t{1} << 3 * exact_bits, -1);  // nearest colours found before
    std::array<std::vector<Off>, rows> off;  // in shares; of this row and those below, with room on both sides
    off.fill(std::vector<Off>(dib.width() + columns));
    for (int y = 0; y < dib.height(); y++) {
        for (int x = 0; x < dib.width(); x++) {
            const COLORREF color = dib.color(x, y);
            const int raised = pattern_height ? pattern(x, y) * pattern_height / 64 : 0;
            Off wanted = {GetRValue(color), GetGValue(color), GetBValue(color)};
            for (int i = 0; i < 3; i++)
                wanted[i] = std::clamp(wanted[i] + raised + off[0][x + middle][i] / diffusion.total, 0, 255);
            int16_t& index = known[place_of(wanted)];
            if (index < 0)
                index = static_cast<int16_t>(nearest_color(table, wanted[0], wanted[1], wanted[2]));
            draft.set(x, y, index);
            const RGBQUAD& found = table[index];
            const Off left = {wanted[0] - found.rgbRed, wanted[1] - found.rgbGreen, wanted[2] - found.rgbBlue};
            for (int row = 0; row < rows; row++)
                for (int column = 0; column < columns; column++)
                    if (const int share = diffusion.shares[row][column])
                        for (int i = 0; i < 3; i++)
                            off[row][x + column][i] += left[i] * share;
        }
        std::rotate(off.begin(), off.begin() + 1, off.end());
        std::ranges::fill(off.back(), Off{});
    }
    return draft.finish();
}
