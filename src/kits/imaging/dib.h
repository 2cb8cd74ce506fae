#pragma once
#include <windows.h>

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <span>
#include <vector>

#include "support/bytes.h"

// A picture as a packed device-independent bitmap: 40-byte header, colour table, uncompressed rows of 1, 4, 8, 24 or 32
// bits per pixel, the lowest row first. With 32 bits the ground shines through: the fourth byte tells how much a pixel
// covers, the others what is seen of it on white paper. Copies share the pixels, which nobody changes any more; a
// DibDraft makes new ones. What comes from elsewhere is made sound by dib_from_packed.
class Dib {
public:
    Dib() = default;

    explicit operator bool() const { return pixels_ != nullptr; }
    int width() const { return pixels_ ? info()->bmiHeader.biWidth : 0; }
    int height() const { return pixels_ ? info()->bmiHeader.biHeight : 0; }
    int bits_per_pixel() const { return pixels_ ? info()->bmiHeader.biBitCount : 0; }

    // All that follows needs a picture, and places inside it; row 0 is the upper one.
    const Bytes& packed() const { return pixels_->packed; }  // as clipboard and GDI take it
    const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(packed().data()); }
    std::span<const RGBQUAD> colors() const { return {info()->bmiColors, info()->bmiHeader.biClrUsed}; }
    const uint8_t* rows() const;  // the lowest first
    const uint8_t* row(int y) const;
    uint32_t value(int x, int y) const;  // index into the colours, else 0xRRGGBB
    COLORREF color(int x, int y) const;

    bool operator==(const Dib& other) const { return pixels_ == other.pixels_; }  // the very same picture

    // What drawing made of the picture and wants again at the next painting; it goes with the picture.
    std::shared_ptr<void>& kept_for_drawing() const { return pixels_->kept_for_drawing; }

private:
    struct Pixels {
        Bytes packed;
        mutable std::shared_ptr<void> kept_for_drawing;
    };
    friend class DibDraft;
    explicit Dib(Bytes packed) : pixels_(std::make_shared<const Pixels>(Pixels{std::move(packed), nullptr})) {}

    std::shared_ptr<const Pixels> pixels_;
};

constexpr int max_dib_side = 32767;
constexpr size_t max_dib_bytes = 450u << 20;  // photos of 108 megapixels with 32 bits

// A picture in the making, at first all 0. Without memory or of impossible size it is false, and so is what it becomes.
class DibDraft {
public:
    // Without colours those of 1 bit are black and white, of 8 bits greys, of 4 bits the usual sixteen.
    DibDraft(int width, int height, int bits_per_pixel, std::span<const RGBQUAD> colors = {});
    static DibDraft like(const Dib& dib, int width, int height)
    {
        return {width, height, dib.bits_per_pixel(), dib.colors()};
    }
    explicit DibDraft(const Dib& dib);  // the same picture, to be changed

    explicit operator bool() const { return !packed_.empty(); }
    int width() const { return info()->bmiHeader.biWidth; }
    int height() const { return info()->bmiHeader.biHeight; }
    int bits_per_pixel() const { return info()->bmiHeader.biBitCount; }
    std::span<RGBQUAD> colors() { return {info()->bmiColors, info()->bmiHeader.biClrUsed}; }
    std::span<const RGBQUAD> colors() const { return {info()->bmiColors, info()->bmiHeader.biClrUsed}; }
    uint8_t* row(int y);                     // 0 is the upper one
    void set(int x, int y, uint32_t value);  // as Dib::value gives it
    uint32_t nearest(COLORREF color) const;  // the value that comes closest
    Dib finish();

    BITMAPINFO* info() { return reinterpret_cast<BITMAPINFO*>(packed_.data()); }
    const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(packed_.data()); }

private:
    Bytes packed_;
};

constexpr size_t dib_row_size(int width, int bits_per_pixel)
{
    return (static_cast<size_t>(width) * bits_per_pixel + 31) / 32 * 4;
}
// The entry of a colour table that comes closest
int nearest_color(std::span<const RGBQUAD> colors, int red, int green, int blue);
// Colours as 0xRRGGBB
constexpr uint32_t rgb_value(COLORREF color)
{
    return GetRValue(color) << 16 | GetGValue(color) << 8 | GetBValue(color);
}
constexpr uint32_t rgb_value(const RGBQUAD& color) { return color.rgbRed << 16 | color.rgbGreen << 8 | color.rgbBlue; }
constexpr RGBQUAD rgb_quad(uint32_t value)
{
    return {static_cast<BYTE>(value), static_cast<BYTE>(value >> 8), static_cast<BYTE>(value >> 16), 0};
}
