#include "formats/own_measures.h"

#include <algorithm>
#include <cmath>

constexpr double rounding_mm = 0.005;     // what inches and tenths of a millimetre may lose
constexpr double sum_rounding_mm = 0.05;  // of a row of labels: eight of 37.13 mm fill a sheet of 297

OwnMeasures fmt_own_measures(const SheetFormat& format)
{
    OwnMeasures m;
    m[own_sheet_width] = format.sheet_width, m[own_sheet_height] = format.sheet_height;
    m[own_label_width] = format.label_width, m[own_label_height] = format.label_height;
    m[own_inner_diameter] = format.inner_diameter;
    m[own_left_offset] = format.left_offset, m[own_top_offset] = format.top_offset;
    m[own_columns] = format.columns, m[own_rows] = format.rows;
    m[own_gap_x] = std::max(format.pitch_x - format.label_width, 0.0);
    m[own_gap_y] = std::max(format.pitch_y - format.label_height, 0.0);
    m.shape_code = format.shape_code;
    return m;
}

void fmt_set_own_measures(SheetFormat& format, const OwnMeasures& m)
{
    format.sheet_width = m[own_sheet_width], format.sheet_height = m[own_sheet_height];
    format.label_width = m[own_label_width], format.label_height = m[own_label_height];
    format.inner_diameter = m[own_inner_diameter];
    format.left_offset = m[own_left_offset], format.top_offset = m[own_top_offset];
    format.columns = static_cast<int>(m[own_columns]), format.rows = static_cast<int>(m[own_rows]);
    format.pitch_x = m[own_label_width] + m[own_gap_x];
    format.pitch_y = m[own_label_height] + m[own_gap_y];
    format.shape_code = static_cast<int16_t>(m.shape_code);
}

bool fmt_has_too_many_labels(const OwnMeasures& m, const OwnMeasureBounds& bounds)
{
    return m[own_columns] * m[own_rows] > bounds.most_labels;
}

static bool is_right(const OwnMeasures& m, const OwnMeasureBounds& bounds, int measure)
{
    const double value = m[measure];
    const auto within = [value](double least, double most) {
        return value >= least - rounding_mm && value <= most + rounding_mm;
    };
    const auto fits = [](double offset, double count, double label, double gap, double sheet) {
        return offset + count * label + (count - 1) * gap <= sheet + sum_rounding_mm;
    };
    constexpr double smallest_mm = 5, smallest_hole_mm = 1.1;
    const double width = m[own_sheet_width], height = m[own_sheet_height];
    const double label_width = m[own_label_width], label_height = m[own_label_height];

    if (!std::isfinite(value) || value < bounds.least[measure] - rounding_mm)
        return false;
    switch (measure) {
    case own_sheet_width:
        return within(smallest_mm, bounds.most_sheet_width);
    case own_sheet_height:
        return within(smallest_mm, bounds.most_sheet_height);
    case own_label_width:
        return within(smallest_mm, width);
    case own_label_height:
        return within(smallest_mm, height);
    case own_inner_diameter:
        return m.shape_code != shape_ring || (value > smallest_hole_mm && value <= label_width + rounding_mm);
    case own_left_offset:
        return value >= 0 && fits(value, 1, label_width, 0, width);
    case own_top_offset:
        return value >= 0 && fits(value, 1, label_height, 0, height);
    case own_columns:
        return value >= 1 && fits(m[own_left_offset], value, label_width, 0, width);
    case own_rows:
        return value >= 1 && !fmt_has_too_many_labels(m, bounds) &&
               fits(m[own_top_offset], value, label_height, 0, height);
    case own_gap_x:
        return value >= 0 && fits(m[own_left_offset], m[own_columns], label_width, value, width);
    default:
        return value >= 0 && fits(m[own_top_offset], m[own_rows], label_height, value, height);
    }
}

std::optional<OwnMeasure> fmt_find_wrong_measure(const OwnMeasures& measures, const OwnMeasureBounds& bounds)
{
    for (int i = 0; i < own_measure_count; ++i)
        if (!is_right(measures, bounds, i))
            return static_cast<OwnMeasure>(i);
    return std::nullopt;
}
