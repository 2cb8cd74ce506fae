#include "canvas/tool_mode.h"

using Mode = ToolMode;

static const ToolModeRow rows[] = {
    {Mode::type_text, "text_cur", false, false, false},
    {Mode::select, nullptr, false, false, false},
    {Mode::draw_shape, IDC_CROSS, false, false, true},
    {Mode::resize_side_x, IDC_SIZEWE, true, true, true},
    {Mode::resize_side_y, IDC_SIZENS, true, true, true},
    {Mode::resize_corner, IDC_SIZENWSE, true, true, true},
    {Mode::resize_other_corner, IDC_SIZENESW, true, true, true},
    {Mode::move_line_end, IDC_CROSS, true, false, true},
    {Mode::drop_text, "DROP", false, false, false},
    {Mode::split_text, "cut_cur", false, false, false},
    {Mode::put_clipboard_down, "Trichter", false, false, false},
    {Mode::scale_text, IDC_SIZENWSE, true, false, false},
    {Mode::pick_same_size, "FRAGEZ", false, false, false},
    {Mode::freehand, "MALEN", false, false, true},
    {Mode::rubber_box, IDC_CROSS, false, false, false},
    {Mode::work_area_first_corner, IDC_SIZENWSE, true, false, false},
    {Mode::work_area_last_corner, IDC_SIZENWSE, true, false, false},
    {Mode::toggle_lock, "FRAGEZ", false, false, false},
    {Mode::move_polygon_point, IDC_CROSS, true, false, true},
    {Mode::polygon_by_clicks, IDC_CROSS, false, false, true},
    {Mode::turn_arc_text, IDC_SIZENWSE, true, false, false},
    {Mode::resize_polygon, IDC_SIZENWSE, true, false, true},
    {Mode::resize_picture_polygon, IDC_SIZENWSE, true, false, true},
    {Mode::envelope_top, IDC_SIZENS, true, false, true},
    {Mode::envelope_side, IDC_SIZEWE, true, false, true},
    {Mode::envelope_bottom, IDC_SIZENS, true, false, true},
    {Mode::move_curve_point, IDC_CROSS, true, false, true},
    {Mode::rotate_about_corner, "DREHEN", false, true, false},
    {Mode::rotate_about_centre, "DREHEN", false, true, false},
    {Mode::rotate_about_far_corner, "DREHEN", false, true, false},
    {Mode::help_pointer, nullptr, false, false, false},
    {Mode::frame_by_right_hold, "MARK_RAHMEN", false, false, false},
    {Mode::mark_by_left_hold, "MARK", false, false, false},
    {Mode::scale_tool, "VERGR", false, false, false},
    {Mode::scale_box_corner, IDC_SIZENWSE, true, false, false},
    {Mode::place_import, IDC_CROSS, false, false, false},
    {Mode::crop_picture, IDC_CROSS, false, false, true},
    {Mode::move_by_centre_handle, IDC_SIZEALL, true, false, true},
    {Mode::resize_turned, nullptr, true, true, true},
};

const ToolModeRow& tool_mode_row(ToolMode mode)
{
    for (const ToolModeRow& row : rows)
        if (row.mode == mode)
            return row;
    return rows[1];
}

HCURSOR tool_cursor(ToolMode mode, int shown_angle)
{
    if (mode == Mode::resize_turned) {
        const bool falling = shown_angle % 180 < 90;
        return LoadCursorA(nullptr, falling ? IDC_SIZENWSE : IDC_SIZENESW);
    }
    const char* name = tool_mode_row(mode).cursor;
    if (!name)
        return LoadCursorA(nullptr, IDC_ARROW);
    if (HCURSOR own = IS_INTRESOURCE(name) ? nullptr : LoadCursorA(GetModuleHandleA(nullptr), name))
        return own;
    return LoadCursorA(nullptr, IS_INTRESOURCE(name) ? name : IDC_ARROW);
}
