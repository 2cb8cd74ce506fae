#pragma once
#include "kits/imaging/dib.h"
#include "support/gdi.h"

// Other depths and other forms of a picture.

// 1, 4, 8, 24 or 32 bits. What has to lose colours keeps those that serve it best and dithers the others.
Dib pic_convert_dib(const Dib& dib, int bits_per_pixel);

// A packed DIB of any kind, as clipboard and files have them: short or long header, 16 bits, run lengths, upper row
// first. The rows may stand elsewhere. Nothing when it cannot be one.
Dib dib_from_packed(std::span<const uint8_t> packed);
Dib dib_from_packed(std::span<const uint8_t> header, std::span<const uint8_t> rows);

Dib dib_from_bitmap(HBITMAP bitmap);  // a device bitmap, selected nowhere

// A colour 0xRRGGBB with 5 bits a channel
constexpr uint16_t rgb_555(uint32_t value)
{
    return static_cast<uint16_t>((value >> 9 & 0x7C00) | (value >> 6 & 0x3E0) | (value >> 3 & 0x1F));
}
constexpr uint32_t value_of_555(uint32_t color)
{
    const auto channel = [color](int shift) { return (color >> shift & 31) * 255 / 31; };
    return channel(10) << 16 | channel(5) << 8 | channel(0);
}
