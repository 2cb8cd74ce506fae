#pragma once
#include <optional>

#include "kits/imaging/dib.h"

// Rows of a picture with 24 or 32 bits a pixel, or 8 for greys, made one by one: copying the whole of a large scan
// takes longer than what is then done with it.
class ColorRows {
public:
    explicit ColorRows(const Dib& dib) : ColorRows(dib, dib.bits_per_pixel() == 32 ? 32 : 24) {}
    ColorRows(const Dib& dib, int bits_per_pixel) : ColorRows(dib, bits_per_pixel, false, {}) {}
    // 32 bits as they are laid on a ground: colours count by as much as they cover. Of one that is transparent and of
    // those that come near it, as round the letters of a JPEG picture, nothing is left.
    static ColorRows covering(const Dib& dib, std::optional<COLORREF> transparent)
    {
        return {dib, 32, true, transparent};
    }

    int width() const { return dib_.width(); }
    int height() const { return dib_.height(); }
    int bits_per_pixel() const { return bytes_ * 8; }
    const uint8_t* row(int y);  // valid until the next one
    Dib all();

private:
    ColorRows(const Dib& dib, int bits_per_pixel, bool is_covering, std::optional<COLORREF> transparent);
    uint32_t taken(uint32_t value, uint32_t cover = 255) const;

    Dib dib_;
    size_t bytes_;
    bool is_covering_;
    std::optional<COLORREF> transparent_;
    uint32_t colors_[256] = {};
    Bytes row_ = {};
};
