#include "kits/imaging/codecs.h"

// Most old kinds of 1 bit know no colours, only black.

static bool is_dark(const RGBQUAD& color) { return color.rgbRed * 3 + color.rgbGreen * 6 + color.rgbBlue < 10 * 128; }

Bytes black_bits(const Dib& dib, int y)
{
    const bool zero_is_black = is_dark(dib.colors()[0]), one_is_black = is_dark(dib.colors()[1]);
    const uint8_t* row = dib.row(y);
    Bytes bits((dib.width() + 7) / 8);
    for (size_t i = 0; i < bits.size(); i++)
        bits[i] = static_cast<uint8_t>((zero_is_black ? ~row[i] : 0) | (one_is_black ? row[i] : 0));
    if (const int used = dib.width() % 8)
        bits.back() &= 0xFF00 >> used;
    return bits;
}

Dib dib_of_black_bits(int width, int height, FileBytes rows, size_t row_size)
{
    DibDraft draft(width, height, 1);
    const size_t used = (static_cast<size_t>(width) + 7) / 8;
    if (!draft || row_size < used || rows.size() < row_size * height)
        return {};
    for (int y = 0; y < height; y++)
        for (size_t i = 0; i < used; i++)
            draft.row(y)[i] = static_cast<uint8_t>(~rows[y * row_size + i]);
    return draft.finish();
}
