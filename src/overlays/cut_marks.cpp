#include "overlays/cut_marks.h"

#include "overlays/sheet_rules.h"

constexpr double distance_mm = 5;

std::vector<CutMark> cut_marks(const SheetFormat& format, double px_per_mm, bool back_side)
{
    auto px = [px_per_mm](double mm) { return static_cast<int>(mm * px_per_mm); };
    std::vector<CutMark> marks;
    if (!ovl_lies_in_rows(format.code))
        return marks;

    const double last_row = format.top_offset + (format.rows - 1) * format.pitch_y;
    const double last_column = format.left_offset + (format.columns - 1) * format.pitch_x;
    const int above = px(format.top_offset - distance_mm);
    const int below = px(last_row + format.label_height + distance_mm), bottom = px(format.sheet_height);
    for (int column = 0; column < format.columns; ++column) {
        const double left = format.left_offset + column * format.pitch_x;
        for (const int x : {px(left), px(left + format.label_width)}) {
            if (above > 0)
                marks.push_back({x, 0, x, above});
            if (below < bottom)
                marks.push_back({x, below, x, bottom});
        }
    }
    if (back_side)
        return marks;

    const int before = px(format.left_offset - distance_mm);
    const int behind = px(last_column + format.label_width + distance_mm), right = px(format.sheet_width);
    for (int row = 0; row < format.rows; ++row) {
        const double top = format.top_offset + row * format.pitch_y;
        for (const int y : {px(top), px(top + format.label_height)}) {
            if (before > 0)
                marks.push_back({0, y, before, y});
            if (behind < right)
                marks.push_back({behind, y, right, y});
        }
    }
    return marks;
}

void draw_cut_marks(HDC dc, const std::vector<CutMark>& marks, POINT sheet)
{
    for (const CutMark& mark : marks) {
        MoveToEx(dc, sheet.x + mark.x1, sheet.y + mark.y1, nullptr);
        LineTo(dc, sheet.x + mark.x2, sheet.y + mark.y2);
    }
}
