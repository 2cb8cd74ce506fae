#pragma once
#include "kits/imaging/dib.h"

// What the picture editor does to the pixels of a picture. Each gives a new picture and leaves its own as it is; no
// picture when there is none or no memory. Where new colours arise, pictures with a colour table become 24 bits.

enum class Effect {
    contrast,            // -100 to 100, as all down to saturation; 0 changes nothing
    brightness,          //
    histogram_contrast,  // contrast that spares the darkest and the brightest
    sharpen,             // below 0 it blurs
    saturation,          //
    hue,                 // -360 to 360 degrees round the colour circle
    gamma,               // 1 to 499, 100 changes nothing
    solarize,            // 0 to 255: brighter channels are inverted
    mosaic,              // side of a tile in pixels
    posterize,           // levels of each channel, at least 2
    oil_paint,           // side of the neighbourhood in pixels, as in the next two
    median,              //
    average,             //
    halftone,            // angle of the rows of dots
    shear,               // -45 to 45 degrees; the picture grows
    invert,              // without a value, as the next
    grey,                //
    filter,              // number of one of the 33 spatial filters
};

// With a mask, a picture of 1 bit and the same size, only what lies under its black changes. Shear takes no mask.
Dib pic_apply_effect(const Dib& dib, Effect effect, int value = 0, const Dib& mask = {});

Dib pic_trim_dib(const Dib& dib);  // without the white borders; a white picture stays as it is

// As if both were printed on the same paper. The other one is stretched to the size of the first, or repeated.
Dib pic_combine_dibs(const Dib& dib, const Dib& other, bool is_repeated);

// Clockwise, in 1/100 degree. What is not enlarged keeps its size and loses its corners.
Dib pic_turn_clockwise(const Dib& dib, int angle, bool enlarge);

enum class ColorTable {
    fixed,     // the usual colours of that depth
    best,      // those that serve the picture best
    identical  // the picture's own, as far as there is room
};
enum class Dithering { none, floyd_steinberg, stucki, burkes, sierra, stevenson_arce, jarvis, ordered };
// With those colours, or the usual ones of that depth (1, 4 or 8)
Dib pic_dither_dib(const Dib& dib, int bits_per_pixel, std::span<const RGBQUAD> colors, Dithering dithering);

struct ColorResolution {
    int bits_per_pixel = 24;  // 1, 4, 8, 16, 24 or 32; pictures of 16 bits are held in 24
    ColorTable table = ColorTable::fixed;
    Dithering dithering = Dithering::floyd_steinberg;
};
Dib pic_change_color_resolution(const Dib& dib, const ColorResolution& resolution);
