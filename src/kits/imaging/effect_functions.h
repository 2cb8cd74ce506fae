#pragma once
#include "kits/imaging/dib.h"

// The effects one by one, for the table of pic_apply_effect, which tells what their values mean.

Dib raise_histogram_contrast(const Dib& dib, int value);
Dib change_saturation(const Dib& dib, int value);
Dib turn_hue(const Dib& dib, int degrees);
Dib correct_gamma(const Dib& dib, int hundredths);
Dib solarize(const Dib& dib, int threshold);
Dib posterize(const Dib& dib, int levels);

Dib sharpen(const Dib& dib, int value);
Dib average_pixels(const Dib& dib, int side);
Dib median_of_pixels(const Dib& dib, int side);
Dib paint_in_oil(const Dib& dib, int side);
Dib make_mosaic(const Dib& dib, int side);
Dib apply_spatial_filter(const Dib& dib, int number);

Dib make_halftone(const Dib& dib, int degrees);
Dib shear(const Dib& dib, int degrees);
