#pragma once
#include <vector>

#include "doc/document.h"

// Labels for binder spines are divided into strips, by lines that hold texts like help lines.

struct SpineLine {  // millimetres on the unturned label
    double x1, y1, x2, y2;
    bool operator==(const SpineLine&) const = default;
};

std::vector<SpineLine> doc_spine_lines(const FormatCode& code, int variant, double width_mm, double height_mm);
std::vector<SpineLine> doc_spine_lines(const Document& document);  // on its work surface, which may be enlarged
