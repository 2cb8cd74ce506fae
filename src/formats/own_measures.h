#pragma once
#include <array>
#include <optional>

#include "formats/sheet_format.h"

// What users tell about a sheet of their own, in the order in which they are asked: lengths in millimetres and counts.
enum OwnMeasure {
    own_sheet_width,
    own_sheet_height,
    own_label_width,
    own_label_height,
    own_inner_diameter,
    own_left_offset,
    own_top_offset,
    own_columns,
    own_rows,
    own_gap_x,
    own_gap_y,
};
constexpr int own_measure_count = 11;
constexpr bool is_count(int measure) { return measure == own_columns || measure == own_rows; }

struct OwnMeasures {
    std::array<double, own_measure_count> values = {};
    int shape_code = shape_rectangle;  // or shape_round, shape_ring

    double& operator[](int measure) { return values[measure]; }
    double operator[](int measure) const { return values[measure]; }
    bool is_round() const { return is_round_shape(shape_code); }
    bool operator==(const OwnMeasures&) const = default;
};

OwnMeasures fmt_own_measures(const SheetFormat& format);
void fmt_set_own_measures(SheetFormat& format, const OwnMeasures& measures);

// Bounds beside those that the sheet sets to its labels
struct OwnMeasureBounds {
    double most_sheet_width = 217, most_sheet_height = 297;
    int most_labels = max_label_positions;
    std::array<double, own_measure_count> least = {};  // a sheet in use can grow, its labels do not lose their place
};

// The first measure with which the labels do not lie on the sheet. Nothing: all is well.
std::optional<OwnMeasure> fmt_find_wrong_measure(const OwnMeasures& measures, const OwnMeasureBounds& bounds = {});
bool fmt_has_too_many_labels(const OwnMeasures& measures, const OwnMeasureBounds& bounds = {});
