#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// Labels for binder spines are divided into strips. Unlike other guide marks these lines can be printed.

struct SpineLine {  // millimetres on the unturned label
    double x1, y1, x2, y2;
    bool operator==(const SpineLine&) const = default;
};

std::vector<SpineLine> ovl_spine_lines(const FormatCode& code, int variant, double width_mm, double height_mm);
std::vector<SpineLine> ovl_spine_lines(const Document& document);  // on its work surface, which may be enlarged
void ovl_draw_spine_guides(HDC dc, const Scene& scene);            // on screen and paper
