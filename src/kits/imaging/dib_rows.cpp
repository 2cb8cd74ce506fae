#include "kits/imaging/dib_rows.h"

#include <algorithm>
#include <cstring>

ColorRows::ColorRows(const Dib& dib, int bits_per_pixel, uint32_t cover, std::optional<COLORREF> transparent)
    : dib_(dib), bytes_(bits_per_pixel / 8), cover_(cover), left_out_(transparent ? rgb_value(*transparent) : ~0u)
{
    if (dib)
        std::ranges::transform(dib.colors(), colors_, [this](const RGBQUAD& color) { return taken(rgb_value(color)); });
}

const uint8_t* ColorRows::row(int y)
{
    const int bits = dib_.bits_per_pixel(), width = dib_.width();
    const uint8_t* from = dib_.row(y);
    if (bits == bits_per_pixel() && !cover_)
        return from;
    row_.resize(width * bytes_ + 3);  // four bytes are written for each pixel
    uint8_t* to = row_.data();
    const auto put = [&to, bytes = bytes_](uint32_t value) {
        memcpy(to, &value, sizeof value);
        to += bytes;
    };
    if (bits > 8)
        for (int x = 0; x < width; x++, from += bits / 8)
            put(taken(from[2] << 16 | from[1] << 8 | from[0]));
    else
        for (int x = 0; x < width; from++)
            for (int shift = 8 - bits; shift >= 0 && x < width; shift -= bits, x++)
                put(colors_[*from >> shift & ((1 << bits) - 1)]);
    return row_.data();
}

Dib ColorRows::all()
{
    if (dib_.bits_per_pixel() == bits_per_pixel() && !cover_)
        return dib_;
    DibDraft draft(width(), height(), bits_per_pixel());
    for (int y = 0; draft && y < height(); y++)
        std::copy_n(row(y), width() * bytes_, draft.row(y));
    return draft.finish();
}
