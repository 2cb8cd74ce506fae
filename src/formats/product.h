#pragma once
#include <windows.h>

#include <span>
#include <string_view>

#include "formats/sheet_format.h"

// What is known of single sheets beyond their measures, such as folds, coloured paper or discs that do not lie in rows.
// It all stands in data/products*.tsv. Measures are millimetres.

struct PointMm {
    double x, y;
};

// Some products are not sheets of equal labels but one label of several parts: strips, discs, panels. Each part can be
// edited by itself.
struct PartRect {
    int shape_code;              // as in SheetFormat: 0 rectangle, 6 and 35 round, 59 with guide marks
    double x, y, width, height;  // on the sheet
};

// ---- Folds, holes, windows and cut contours that a layout must respect

// A place along one axis of the unturned label, from its left or top side, from the opposite side, or on the work area
// that may be larger than the label.
struct GuidePlace {
    enum From { near_side, far_side, start, end, middle, third, two_thirds } from = near_side;
    double mm = 0;
    int px = 0;        // added on the screen at every zoom
    double units = 0;  // added as label units
};
struct GuidePoint {
    GuidePlace x, y;
};

enum class GuidePen { dashed, solid, dotted, black };

struct GuideMark {
    enum Shape { line, frame, ellipse, round_frame, block, polyline, half_ring, centred_ellipse } shape;
    GuidePoint a, b;                    // ends or corners
    PointMm size = {0, 0};              // in place of `b`
    double corner_mm = 0;               // of round frames
    std::span<const PointMm> way = {};  // of polylines, from `a`
    GuidePen pen = GuidePen::dashed;
    COLORREF color = 0;  // of blocks; those with a colour lie below the elements
};

// ---- Envelopes

struct AddressWindow {
    double x, y, width, height;
};

struct EnvelopeView {  // of the back with its flap
    int text;
    const char* plain_text;  // where there is no `text`
    std::span<const std::span<const PointMm>> lines;
};

// ---- Cover sheets of ring binders. Distances across are counted from the right edge, where the tabs of the binder
// are.

struct WritingFields {  // lines, or boxes when they have a height
    int count = 0;      // in each row
    double distance = 0, from = 0, to = 0, height = 0;
};
struct TabEntries {
    enum Kind {
        none,
        numbers,
        digits_and_bars,  // 1 to 9 and 0
        letters,
        letters_international,
        letters_full,
        letters_apart,
        months
    } kind = none;
    enum Per { per_tab, per_line } per = per_tab;
    double across = 0;
    enum Side { begins, ends } side = begins;  // there
    int font = 0;                              // height in label units
};
struct CoverSheet {
    int tabs, last_number;
    double distance, first_line;  // of the lines between the rows
    double from, to;
    double inset;  // of entries and boxes below the top of their row
    WritingFields fields = {};
    TabEntries entries = {};
};

// ---- The record of a sheet

// Of three discs the last lies one pitch to the right of the others, half way between them; of two staggered ones it
// does so in its row.
enum class Arrangement { in_rows, three_discs, staggered };

struct SpineStrips {  // of binder spines: lines across the long side of the label, or parts of lines along it
    int count = 0;
    double first = 0, distance = 0;
    bool along = false;
};

enum class Rings { both, hole, edge };  // that a disc shows
enum class InLists { plain, plastic_card, DIN, with_marks };

struct Product {
    std::string_view code;
    Arrangement arrangement = Arrangement::in_rows;
    std::span<const PartRect> parts = {};
    std::span<const GuideMark> marks = {};
    COLORREF paper = RGB(255, 255, 255);
    std::span<const PointMm> outline = {};  // of die-cut labels
    bool is_cut_to_shape = true;            // else the label is a rectangle with the marks of its shape
    std::string_view picture = {};          // that lies below the label on the work area
    AddressWindow window = {};              // of width 0: none
    std::span<const EnvelopeView> back = {};
    SpineStrips strips = {};
    const CoverSheet* cover_sheet = nullptr;
    Rings rings = Rings::both;
    InLists in_lists = InLists::plain;
};
const Product& fmt_product(const FormatCode& code);  // a plain one where there is nothing to tell
std::span<const Product> fmt_products();

struct OldCode {  // of a sheet in files of older versions
    std::string_view old_code;
    int doc_kind;  // of such files; -1 = any
    std::string_view code;
};
const OldCode* fmt_old_code(const FormatCode& code, int doc_kind);  // nullptr when it is none

std::span<const GuideMark> fmt_marks_of_shape(int shape_code);  // which older sheets have in place of marks by code
