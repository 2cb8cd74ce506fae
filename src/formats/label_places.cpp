#include "formats/label_places.h"

#include <algorithm>
#include <cmath>

bool ovl_is_one_of(const FormatCode& code, std::string_view codes)
{
    if (code.size() != 2)
        return false;
    for (size_t at = 0; at < codes.size(); at += 3)
        if (codes.substr(at, 2) == code)
            return true;
    return false;
}

// Sheets that are no plain grid. Of three discs the last lies one pitch to the right of the others, half way between
// them; of two it does so in its row.
static constexpr std::string_view three_discs = "CD (4 $* CM $& CU CT CN !P %8 *D C1 CG CK +3 +4 **",
                                  staggered = "Cb C# '' *3 #. *`";

PointMm ovl_get_label_position(const SheetFormat& format, int label)
{
    const int columns = std::max(format.columns, 1);
    const int column = label % columns, row = label / columns;
    PointMm place = {format.left_offset + column * format.pitch_x, format.top_offset + row * format.pitch_y};
    if (row == 2 && ovl_is_one_of(format.code, three_discs))
        place = {format.left_offset + format.pitch_x, format.top_offset + format.pitch_y / 2};
    else if (row == 1 && ovl_is_one_of(format.code, staggered))
        place.x += format.pitch_x;
    return place;
}

bool ovl_lies_in_rows(const FormatCode& code)
{
    return !ovl_is_one_of(code, three_discs) && !ovl_is_one_of(code, staggered);
}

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
