#pragma once
#include <windows.h>

#include <array>
#include <span>
#include <string_view>

#include "doc/document.h"
#include "doc/view.h"

// Many products have folds, holes, windows or cut contours that a layout must respect. They are shown on the work area
// and never printed. Each product is a row of marks in guide_products.cpp; one engine places, turns and draws them.

// A place along one axis of the unturned label, from its left or top side, from the opposite side, or on the work area
// that may be larger than the label.
struct GuidePlace {
    enum From { near_side, far_side, first_edge, last_edge, half, third, two_thirds } from = near_side;
    double mm = 0;
    int px = 0;        // added on the screen at every zoom
    double units = 0;  // added as label units
};
struct GuidePoint {
    GuidePlace x, y;
};
struct GuideOffset {  // millimetres
    double x, y;
};

enum class GuidePen { dashed, solid, dotted, black };

struct GuideMark {
    enum Shape { line, frame, ellipse, round_frame, block, polyline, half_ring, centred_ellipse } shape;
    GuidePoint a, b;                        // ends or corners
    GuideOffset size = {0, 0};              // in place of `b`
    double corner_mm = 0;                   // of round frames
    std::span<const GuideOffset> way = {};  // of polylines, from `a`
    GuidePen pen = GuidePen::dashed;
    COLORREF color = 0;  // of blocks
};

struct GuideProduct {
    std::array<int, 3> shape_codes;  // 0 = none
    std::string_view codes;          // of formats, see ovl_is_one_of
    std::span<const GuideMark> marks;
};
std::span<const GuideProduct> guide_products();
constexpr int shape_with_coloured_layout = 27;  // its marks are coloured areas and lie below the elements

void draw_guide_marks(HDC dc, const Scene& scene, bool below_elements);
// The marks of a shape code on a small picture of the sheet; `label` is the label's box there.
void draw_guide_marks_preview(HDC dc, const SheetFormat& format, int shape_code, const RECT& label);
