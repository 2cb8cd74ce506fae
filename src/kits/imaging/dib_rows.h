#pragma once
#include <optional>

#include "kits/imaging/dib.h"

// Rows of a picture with 24 or 32 bits a pixel, or 8 for greys, made one by one: copying the whole of a large scan takes
// longer than what is then done with it.
class ColorRows {
public:
    explicit ColorRows(const Dib& dib) : ColorRows(dib, dib.bits_per_pixel() == 32 ? 32 : 24) {}
    ColorRows(const Dib& dib, int bits_per_pixel) : ColorRows(dib, bits_per_pixel, 0, {}) {}
    // 32 bits whose fourth byte tells how much a pixel covers; its colour counts by as much.
    static ColorRows covering(const Dib& dib, std::optional<COLORREF> transparent)
    {
        return {dib, 32, 0xFF000000, transparent};
    }

    int width() const { return dib_.width(); }
    int height() const { return dib_.height(); }
    int bits_per_pixel() const { return bytes_ * 8; }
    const uint8_t* row(int y);  // valid until the next one
    Dib all();

private:
    ColorRows(const Dib& dib, int bits_per_pixel, uint32_t cover, std::optional<COLORREF> transparent);
    uint32_t taken(uint32_t value) const { return value == left_out_ ? 0 : value | cover_; }

    Dib dib_;
    size_t bytes_;
    uint32_t cover_, left_out_;
    uint32_t colors_[256] = {};
    Bytes row_ = {};
};
