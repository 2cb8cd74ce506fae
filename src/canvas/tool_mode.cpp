#include "canvas/tool_mode.h"

#include <algorithm>

using Mode = ToolMode;

static const ToolModeRow rows[] = {
    {Mode::type_text, "text_cur"},
    {Mode::select, IDC_ARROW},
    {Mode::draw_shape, IDC_CROSS, false, true, true},
    {Mode::freehand, "MALEN", false, false, true},
    {Mode::polygon_by_clicks, IDC_CROSS, false, false, true},
    {Mode::crop_picture, IDC_CROSS},
    {Mode::frame_text_box, IDC_CROSS, false, true},
    {Mode::frame_work_area, IDC_CROSS, false, true},
    {Mode::place_import, IDC_CROSS, false, true},
    {Mode::scale_tool, "VERGR", false, false, true},
    {Mode::rotate_about_corner, "DREHEN", true, true},
    {Mode::rotate_about_centre, "DREHEN", true, true},
    {Mode::rotate_about_far_corner, "DREHEN", true, true},
    {Mode::split_text, "cut_cur", false, true},
    {Mode::put_clipboard_down, "Trichter", false, true},
    {Mode::pick_same_size, "FRAGEZ", false, true},
    {Mode::toggle_lock, "FRAGEZ", false, true},
    {Mode::help_pointer, IDC_ARROW},
};

const ToolModeRow& tool_mode_row(ToolMode mode) { return *std::ranges::find(rows, mode, &ToolModeRow::mode); }

HCURSOR canvas_cursor(const char* name)
{
    if (HCURSOR own = IS_INTRESOURCE(name) ? nullptr : LoadCursorA(GetModuleHandleA(nullptr), name))
        return own;
    return LoadCursorA(nullptr, IS_INTRESOURCE(name) ? name : IDC_ARROW);
}
