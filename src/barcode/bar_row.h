#pragma once
#include <string_view>

#include "barcode/bar_symbol.h"

// The bars of a linear symbol, set one after the other from the left.
struct BarRow {
    enum First { bar, space };

    int position = 0;  // module reached
    int top = 0, height = 0;
    std::vector<BarSymbol::Bar> bars = {};

    void add(std::string_view widths, First first = bar)  // digits: modules of bars and spaces in turn
    {
        bool black = first == bar;
        for (const char width : widths) {
            if (black)
                bars.push_back({double(position), double(top), double(width - '0'), double(height)});
            position += width - '0';
            black = !black;
        }
    }
};
