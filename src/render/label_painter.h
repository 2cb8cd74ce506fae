#pragma once
#include <windows.h>

#include <span>

#include "doc/view.h"

// What the work area shows besides the label itself.
struct LabelMarks {
    std::span<const int> selection;
    bool scale_tool = false;                                  // only the selection's corner can be taken
    bool filling_in = false;                                  // a form: the label is grey, its edit boxes white
    void (*draw_aids)(HDC dc, const Scene& scene) = nullptr;  // grid, help points, card centre
};

// Paints the label that is being edited, with its corner at the origin of the device context. Nothing is changed:
// geo_settle_elements belongs before it.
void draw_label(HDC dc, const Scene& scene, const LabelMarks& marks = {});
