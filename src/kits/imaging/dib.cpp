#include "kits/imaging/dib.h"

#include <algorithm>
#include <new>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_recolor.h"

size_t most_dib_bytes = max_dib_bytes;

constexpr RGBQUAD black_and_white[] = {rgb_quad(0), rgb_quad(0xFFFFFF)};
constexpr RGBQUAD sixteen_colors[] = {rgb_quad(0),        rgb_quad(0x800000), rgb_quad(0x008000), rgb_quad(0x808000),
                                      rgb_quad(0x000080), rgb_quad(0x800080), rgb_quad(0x008080), rgb_quad(0xC0C0C0),
                                      rgb_quad(0x808080), rgb_quad(0xFF0000), rgb_quad(0x00FF00), rgb_quad(0xFFFF00),
                                      rgb_quad(0x0000FF), rgb_quad(0xFF00FF), rgb_quad(0x00FFFF), rgb_quad(0xFFFFFF)};

static const uint8_t* rows_of(const BITMAPINFO* info)
{
    return reinterpret_cast<const uint8_t*>(info->bmiColors + info->bmiHeader.biClrUsed);
}

static const uint8_t* row_of(const BITMAPINFO* info, int y)
{
    const auto& header = info->bmiHeader;
    return rows_of(info) + dib_row_size(header.biWidth, header.biBitCount) * (header.biHeight - 1 - y);
}

const uint8_t* Dib::rows() const { return rows_of(info()); }
const uint8_t* Dib::row(int y) const { return row_of(info(), y); }

uint32_t Dib::value(int x, int y) const
{
    const uint8_t* pixels = row(y);
    if (bits_per_pixel() <= 8)
        return color_index(pixels, x, bits_per_pixel());
    pixels += static_cast<size_t>(x) * bits_per_pixel() / 8;
    return pixels[2] << 16 | pixels[1] << 8 | pixels[0];
}

COLORREF Dib::color(int x, int y) const
{
    const uint32_t v = value(x, y);
    if (bits_per_pixel() > 8)
        return RGB(v >> 16, v >> 8, v);
    const RGBQUAD& c = colors()[v];
    return RGB(c.rgbRed, c.rgbGreen, c.rgbBlue);
}

static void set_colors(std::span<RGBQUAD> table, std::span<const RGBQUAD> colors)
{
    if (colors.empty() && table.size() == 256)
        for (uint32_t i = 0; i < 256; i++)
            table[i] = rgb_quad(i * 0x010101);
    else if (colors.empty())
        colors = table.size() == 2 ? std::span<const RGBQUAD>(black_and_white) : sixteen_colors;
    std::copy_n(colors.begin(), std::min(colors.size(), table.size()), table.begin());
}

DibDraft::DibDraft(int width, int height, int bits_per_pixel, std::span<const RGBQUAD> colors)
{
    if (width < 1 || height < 1 || width > max_dib_side || height > max_dib_side)
        return;
    const size_t table_size = bits_per_pixel <= 8 ? size_t{1} << bits_per_pixel : 0;
    const size_t rows_size = dib_row_size(width, bits_per_pixel) * height;
    if (rows_size > most_dib_bytes)
        return;
    try {
        packed_.resize(sizeof(BITMAPINFOHEADER) + table_size * sizeof(RGBQUAD) + rows_size);
    } catch (const std::bad_alloc&) {
        return;
    }
    BITMAPINFOHEADER& header = info()->bmiHeader;
    header.biSize = sizeof header;
    header.biWidth = width;
    header.biHeight = height;
    header.biPlanes = 1;
    header.biBitCount = static_cast<WORD>(bits_per_pixel);
    header.biSizeImage = static_cast<DWORD>(rows_size);
    header.biClrUsed = static_cast<DWORD>(table_size);
    if (table_size)
        set_colors(this->colors(), colors);
}

DibDraft::DibDraft(const Dib& dib)
{
    try {
        packed_ = dib ? dib.packed() : Bytes();
    } catch (const std::bad_alloc&) {
        packed_.clear();
    }
}

uint8_t* DibDraft::row(int y) { return const_cast<uint8_t*>(row_of(info(), y)); }

void DibDraft::set(int x, int y, uint32_t value)
{
    uint8_t* pixels = row(y);
    const auto put = [value](uint8_t& byte, int shift, int mask) {
        byte = static_cast<uint8_t>((byte & ~(mask << shift)) | (value & mask) << shift);
    };
    switch (bits_per_pixel()) {
    case 1:
        return put(pixels[x / 8], 7 - x % 8, 1);
    case 4:
        return put(pixels[x / 2], x % 2 ? 0 : 4, 15);
    case 8:
        return put(pixels[x], 0, 255);
    }
    pixels += static_cast<size_t>(x) * bits_per_pixel() / 8;
    pixels[0] = static_cast<uint8_t>(value);
    pixels[1] = static_cast<uint8_t>(value >> 8);
    pixels[2] = static_cast<uint8_t>(value >> 16);
    if (bits_per_pixel() == 32)
        pixels[3] = 255;
}

int nearest_color(std::span<const RGBQUAD> colors, int red, int green, int blue)
{
    const auto distance = [=](const RGBQUAD& c) {
        const int r = c.rgbRed - red, g = c.rgbGreen - green, b = c.rgbBlue - blue;
        return 3 * r * r + 6 * g * g + b * b;  // the eye is most exact in green
    };
    const auto closer = [&](const RGBQUAD& a, const RGBQUAD& b) { return distance(a) < distance(b); };
    return static_cast<int>(std::min_element(colors.begin(), colors.end(), closer) - colors.begin());
}

uint32_t DibDraft::nearest(COLORREF color) const
{
    return bits_per_pixel() > 8 ? rgb_value(color)
                                : nearest_color(colors(), GetRValue(color), GetGValue(color), GetBValue(color));
}

Dib DibDraft::finish() { return packed_.empty() ? Dib() : Dib(std::move(packed_)); }
