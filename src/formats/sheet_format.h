#pragma once
#include <cstdint>
#include <string>

#include "support/measure.h"

// Two characters that name a sheet format everywhere: in files, lists and overlay tables. Case matters.
using FormatCode = std::string;

inline const FormatCode banner_code = "\xB0\xB0";
inline const FormatCode own_format_code = "@@";
inline const FormatCode old_own_format_code = "@1";

constexpr double surface_scale = 1.21;   // millimetres to the program's scaled millimetres
constexpr double mm_to_px_base = 3.125;  // scaled millimetres to label units (pixels at zoom 1)

constexpr int max_label_positions = 1082;  // on a sheet

// `group` of the formats that the program treats in ways of their own
constexpr int format_group_spine = 5, format_group_envelope = 7, format_group_register = 13, format_group_own = 14;

// `category` of the formats that the program treats in ways of their own
constexpr int category_binder = 5, category_envelope = 7, category_banner = 12, category_own = 14;

// `shape_code` of labels; others choose outlines and guide marks of single products
constexpr int shape_rectangle = 0, shape_round = 6, shape_ring = 35, shape_round_in_square = 50,
              shape_rounded_card = 54;
constexpr bool is_round_shape(int shape_code) { return shape_code == shape_round || shape_code == shape_ring; }

// The label sheet in use. Measures are millimetres.
struct SheetFormat {
    FormatCode code;
    uint16_t number = 0;  // tells own formats apart, which share one code

    double label_width = 0, label_height = 0;
    double pitch_x = 0, pitch_y = 0;  // from the left (top) edge of a label to that of the next one
    double left_offset = 0, top_offset = 0;
    double inner_diameter = 0, hole_diameter = 0;  // round labels and their centre hole
    double sheet_width = 0, sheet_height = 0;
    int columns = 0, rows = 0;
    int extra_labels = 0;                               // counted in lists, never printed or stored
    double surface_margin_x = 0, surface_margin_y = 0;  // work surface beyond the label, both sides together

    int16_t paper_code = 0;  // Windows paper size
    int16_t shape_code = shape_rectangle;
    int16_t corner_style = 0;  // 4 = rounded corners

    std::string name, brand, article_number, description;
    int group = 0;  // of the database, see above
    int category = 0;
    int orientation = 0;  // in which the format is first shown
    bool hide_sheet_panel = false;
    int zoom_command = 0;  // first zoom as its menu command
    int max_zoom = 0;      // percent
    int turn = 0;          // -90 or 0

    // Work surface and pitch in scaled millimetres
    double scaled_label_width() const { return (label_width + surface_margin_x) * surface_scale; }
    double scaled_label_height() const { return (label_height + surface_margin_y) * surface_scale; }

    int label_count() const { return columns * rows > 0 ? columns * rows : 1; }
    bool is_banner() const { return code == banner_code; }
    bool is_own() const { return code == own_format_code || code == old_own_format_code; }
    bool is_round() const { return is_round_shape(shape_code); }

    bool operator==(const SheetFormat&) const = default;
};
