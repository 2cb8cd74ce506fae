#include "kits/imaging/dib_rows.h"

#include <algorithm>
#include <cstring>

ColorRows::ColorRows(const Dib& dib, int bits_per_pixel, bool is_covering, std::optional<COLORREF> transparent)
    : dib_(dib), bytes_(bits_per_pixel / 8), is_covering_(is_covering), transparent_(transparent)
{
    if (dib)
        std::ranges::transform(dib.colors(), colors_, [this](const RGBQUAD& color) { return taken(rgb_value(color)); });
}

static bool is_near(uint32_t value, COLORREF color, int reach)
{
    const auto distance = [value](int shift, int light) {
        return std::abs(static_cast<int>(value >> shift & 255) - light);
    };
    return distance(16, GetRValue(color)) <= reach && distance(8, GetGValue(color)) <= reach &&
           distance(0, GetBValue(color)) <= reach;
}

uint32_t ColorRows::taken(uint32_t value, uint32_t cover) const
{
    const int reach = dib_.bits_per_pixel() == 1 ? 0 : 32;  // two colours have no letters with soft edges
    if (transparent_ && is_near(value, *transparent_, reach))
        return 0;
    if (cover == 255 || !is_covering_)
        return value | cover << 24;
    uint32_t shown = cover << 24;
    for (const int shift : {0, 8, 16})  // without the white that has shone through
        shown |= std::max<int>((value >> shift & 255) + cover - 255, 0) << shift;
    return shown;
}

const uint8_t* ColorRows::row(int y)
{
    const int bits = dib_.bits_per_pixel(), width = dib_.width();
    const uint8_t* from = dib_.row(y);
    if (bits == bits_per_pixel() && !is_covering_)
        return from;
    row_.resize(width * bytes_ + 3);  // four bytes are written for each pixel
    uint8_t* to = row_.data();
    const auto put = [&to, bytes = bytes_](uint32_t value) {
        memcpy(to, &value, sizeof value);
        to += bytes;
    };
    if (bits > 8)
        for (int x = 0; x < width; x++, from += bits / 8)
            put(taken(from[2] << 16 | from[1] << 8 | from[0], bits == 32 ? from[3] : 255));
    else
        for (int x = 0; x < width; from++)
            for (int shift = 8 - bits; shift >= 0 && x < width; shift -= bits, x++)
                put(colors_[*from >> shift & ((1 << bits) - 1)]);
    return row_.data();
}

Dib ColorRows::all()
{
    if (dib_.bits_per_pixel() == bits_per_pixel() && !is_covering_)
        return dib_;
    DibDraft draft(width(), height(), bits_per_pixel());
    for (int y = 0; draft && y < height(); y++)
        std::copy_n(row(y), width() * bytes_, draft.row(y));
    return draft.finish();
}
