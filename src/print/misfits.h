#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "doc/document.h"

// Something that a label would lack on paper though its design has it: the end
// of a text that has become longer than its place, or a picture whose file is
// gone.
struct Misfit {
    int label = 0, part = -1;  // where it lies on its sheet
    std::string element;       // what users know it by
    double missing_mm = 0;     // beyond the edge; 0: a picture that was not found
    std::string owner = {};    // the record or file of the label; empty: its place tells enough
};

// Looks through the elements of a label or part. `sheet` gives the room and
// `designed` the elements before they were filled in or counted on: how far the
// user himself laid those over the edge is no misfit.
std::vector<Misfit> prt_find_misfits(const Document& sheet, int label, int part, const Elements& printed,
                                     const Elements& designed);
