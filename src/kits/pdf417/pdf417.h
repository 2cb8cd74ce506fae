#pragma once
#include <string_view>

#include "kits/imaging/dib.h"

// PDF417: a symbol of stacked rows for long texts.

struct Pdf417Shape {
    int rows = 0;         // 3 to 90, 0 = as needed
    int columns = 0;      // of data, 1 to 30, 0 = as needed; without both it becomes three times as wide as high
    bool binary = false;  // bytes as they are, in place of the shortest way to write them
};

constexpr size_t longest_pdf417_data = 4000;  // bytes; no symbol holds more

constexpr int pdf417_module_px = 3;

// A black and white picture with rows three modules high, to be printed at 300 dpi. Nothing when the data is empty or
// more than the shape can hold, at most about 1100 bytes or 1850 letters.
Dib pdf417_encode(std::string_view data, const Pdf417Shape& shape = {});
