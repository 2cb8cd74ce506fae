#pragma once
#include <windows.h>

#include <optional>

#include "kits/imaging/effects.h"
#include "support/text.h"

// Ask how a picture is to be turned, coloured or sized. Nothing when the user cancelled.

struct Rotation {
    int angle = 0;  // 1/100 degree clockwise, never 0
    bool enlarge = true;
};
std::optional<Rotation> pic_ask_rotation(HWND owner);

std::optional<ColorResolution> pic_ask_color_resolution(HWND owner, int bits_per_pixel);
std::optional<SIZE> pic_ask_size(HWND owner, int title, SIZE size);
