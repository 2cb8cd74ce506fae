#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "kits/imaging/dib.h"

// A barcode as black shapes. Measures are modules, the width of the narrowest bar: one label unit at natural size.
struct BarSymbol {
    struct Bar {
        double x, y, width, height;
    };
    struct Ring {  // bar of a circular barcode
        double centre_x, centre_y, inner_radius, width;
        int start_angle, sweep;  // degrees, counter-clockwise from the right
    };
    struct Text {  // readable by people, "Arial" of that character height
        double x, y, height;
        std::string characters;
        bool is_centred = false;  // x is its middle, not its left end
    };

    double width = 0, height = 0;
    double white_in_files = 0;  // what label files add to its width, behind the bars
    std::vector<Bar> bars;
    std::vector<Ring> rings;
    std::vector<Text> texts;
    std::string data;  // what the bars say, check characters included
};

struct BarSpan {
    double first = 0, last = 0;
};
BarSpan bc_span_of_bars(const BarSymbol& symbol);  // where they begin and end

// Fills a box on screen or paper with the symbol; what is white stays as it was. The box is the one after turning by
// the angle, a multiple of 90 degrees counter-clockwise. Bars are whole pixels wide where that fits.
void bc_draw_symbol(HDC dc, const BarSymbol& symbol, const RECT& box, int angle = 0, bool mirrored = false);
RECT bc_place_in_symbol(const BarSymbol& symbol, const BarSymbol::Bar& part, const RECT& box, int angle, bool mirrored);

Dib bc_symbol_to_dib(const BarSymbol& symbol, int module_px = 1);  // 1 bit per pixel
