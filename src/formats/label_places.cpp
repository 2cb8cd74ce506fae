#include "formats/label_places.h"

#include <algorithm>
#include <cmath>
#include <vector>

PointMm ovl_get_label_position(const SheetFormat& format, int label)
{
    const int columns = std::max(format.columns, 1);
    const int column = label % columns, row = label / columns;
    PointMm place = {format.left_offset + column * format.pitch_x, format.top_offset + row * format.pitch_y};
    const Arrangement arrangement = fmt_product(format.code).arrangement;
    if (row == 2 && arrangement == Arrangement::three_discs)
        place = {format.left_offset + format.pitch_x, format.top_offset + format.pitch_y / 2};
    else if (row == 1 && arrangement == Arrangement::staggered)
        place.x += format.pitch_x;
    return place;
}

bool ovl_lies_in_rows(const FormatCode& code) { return fmt_product(code).arrangement == Arrangement::in_rows; }

// Files keep their measures less exactly than an open document has them.
static bool is_same_place(PointMm a, PointMm b)
{
    constexpr double rounding_mm = 0.05;
    return std::abs(a.x - b.x) < rounding_mm && std::abs(a.y - b.y) < rounding_mm;
}

bool ovl_is_same_sheet(const SheetFormat& a, const SheetFormat& b)
{
    return a.code == b.code && a.columns == b.columns && a.rows == b.rows && a.is_round() == b.is_round() &&
           is_same_place({a.sheet_width, a.sheet_height}, {b.sheet_width, b.sheet_height}) &&
           is_same_place({a.label_width, a.label_height}, {b.label_width, b.label_height}) &&
           is_same_place(ovl_get_label_position(a, 0), ovl_get_label_position(b, 0)) &&
           is_same_place(ovl_get_label_position(a, a.label_count() - 1),
                         ovl_get_label_position(b, b.label_count() - 1));
}

// The parts of one size, dealt out to the labels in their order, as many to each
struct AlikeParts {
    std::vector<int> parts;
    int for_each_label = 0;
};

static AlikeParts parts_like(const SheetFormat& format, int part)
{
    const std::span<const PartRect> table = fmt_product(format.code).parts;
    AlikeParts alike;
    if (part >= static_cast<int>(table.size()))
        return alike;
    for (int i = 0; i < static_cast<int>(table.size()); ++i)
        if (table[i].width == table[part].width && table[i].height == table[part].height)
            alike.parts.push_back(i);
    alike.for_each_label = static_cast<int>(alike.parts.size()) / std::max(format.label_count(), 1);
    return alike;
}

static int number_among(const AlikeParts& alike, int part)
{
    return static_cast<int>(std::ranges::find(alike.parts, part) - alike.parts.begin());
}

int ovl_label_of_part(const SheetFormat& format, int part)
{
    const AlikeParts alike = parts_like(format, part);
    const int label = alike.for_each_label > 0 ? number_among(alike, part) / alike.for_each_label : -1;
    return label < format.label_count() ? label : -1;
}

int ovl_part_like(const SheetFormat& format, int part, int label)
{
    if (ovl_label_of_part(format, part) < 0)
        return -1;
    const AlikeParts alike = parts_like(format, part);
    return alike.parts[label * alike.for_each_label + number_among(alike, part) % alike.for_each_label];
}
