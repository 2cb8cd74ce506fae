#include <windows.h>
#include <commctrl.h>

#include "picture_dialogs/line_sheet_pages.h"
#include "picture_dialogs/shape_style.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "ui/controls/picture.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"
#include "ui/property_sheet.h"

struct PolygonItem {
    int name;
    int command;
};
constexpr PolygonItem polygon_items[preset_count] = {
    {txt::freihand_32622, 158}, {txt::linie_32815, 0}, {txt::dreieck, 436}, {txt::viereck, 437}, {txt::sechseck, 438},
    {txt::achteck, 0},          {txt::pfeil, 441},     {txt::pfeil, 439},   {txt::pfeil, 443},   {txt::pfeil, 442},
    {txt::stern_4, 647},        {txt::stern_5, 648},   {txt::stern_6, 649}};

std::optional<int> preset_of_command(int command)
{
    const auto item = std::ranges::find(polygon_items, command, &PolygonItem::command);
    return item == std::end(polygon_items) ? std::nullopt : std::optional(static_cast<int>(item - polygon_items));
}

static void draw_polygon_next(LineSheet& sheet)
{
    if (sheet.has_selection)
        return;
    g_next_shape.kind = ElementKind::polygon;
    g_next_shape.set_shape_preset(sheet.preset);
    ShapeCode code = ShapeCode::of(g_next_shape);
    code.form = sheet.preset >= first_box_preset ? form_rectangle : form_freehand;
    code.put_into(g_next_shape);
    g_next_shape.set_style(style_no_point_handles, sheet.preset >= first_box_preset && !sheet.with_handles);
    sheet.tool = sheet.preset >= first_box_preset ? ToolMode::draw_shape : ToolMode::polygon_by_clicks;
}

constexpr DialogLook polygon_look = {.position_key = "LinieDialog",
                                     .banner = txt::polygon,
                                     .help_page = "Polygone.htm",
                                     .movie = "IM040303.SCM",
                                     .controls = shape_style_controls};

static void show_polygon(HWND page)
{
    const LineSheet& sheet = dialog_record<LineSheet>(page);
    const auto preset = shape_common([](const ElementRecord& e) { return e.shape_preset(); });
    ui_choose_row(GetDlgItem(page, id_polygons), preset.value_or(-1));
    ui_enable(page, id_polygons, !sheet.has_selection);
    shape_show_check(page, id_with_handles,
                     [](const ElementRecord& e) { return !e.has_style(style_no_point_handles); });
    shape_show_style(page);
}

static void polygon_command(HWND page, int control, int notice)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    if (control == id_polygons && notice == LBN_SELCHANGE) {
        sheet.preset = ui_chosen_row(GetDlgItem(page, id_polygons));
        draw_polygon_next(sheet);
    } else if (control == id_with_handles && notice == BN_CLICKED) {
        const bool was_on = IsDlgButtonChecked(page, control) == BST_CHECKED;
        sheet.with_handles = !was_on;
        change_shapes([=](ElementRecord& target) { target.set_style(style_no_point_handles, was_on); });
    } else if (!shape_change_style(page, control, notice)) {
        return;
    }
    show_polygon(page);
}

static void draw_polygon_item(const DRAWITEMSTRUCT& item)
{
    const bool is_selected = item.itemState & ODS_SELECTED, is_locked = item.itemState & ODS_DISABLED;
    const int ground = is_locked ? COLOR_BTNFACE : is_selected ? COLOR_HIGHLIGHT : COLOR_WINDOW;
    const int ink = is_locked ? (is_selected ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT)
                              : (is_selected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT);
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(ground));
    if (item.itemID >= preset_count)
        return;
    const int side = height_of(item.rcItem) - 4, left = item.rcItem.left + 2, top = item.rcItem.top + 2;
    std::vector<POINT> corners;
    for (const LabelPoint& point :
         shape_preset_points(static_cast<int>(item.itemID), {left, top, left + side, top + side}))
        corners.push_back({point.x, point.y});
    const SavedDc saved(item.hDC);
    SetTextColor(item.hDC, GetSysColor(ink));
    SetBkMode(item.hDC, TRANSPARENT);
    SelectObject(item.hDC, GetStockObject(DC_BRUSH));
    SelectObject(item.hDC, GetStockObject(DC_PEN));
    SetDCBrushColor(item.hDC, GetTextColor(item.hDC));
    SetDCPenColor(item.hDC, GetTextColor(item.hDC));
    if (corners.size() > 2)
        Polygon(item.hDC, corners.data(), static_cast<int>(corners.size()));
    else if (!corners.empty())
        Polyline(item.hDC, corners.data(), static_cast<int>(corners.size()));
    RECT name = item.rcItem;
    name.left = left + side + 5;
    DrawTextA(item.hDC, ui_string(polygon_items[item.itemID].name).c_str(), -1, &name, DT_SINGLELINE | DT_VCENTER);
    if (item.itemState & ODS_FOCUS)
        DrawFocusRect(item.hDC, &item.rcItem);
}

INT_PTR CALLBACK PolygonPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DRAWITEM && wparam == id_polygons)
        return draw_polygon_item(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam)), TRUE;
    if (message == WM_DRAWITEM && shape_draw_style_item(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam)))
        return TRUE;
    if (const auto result = dialog_look(page, polygon_look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        shape_set_up_style(page);
        for (int preset = 0; preset < preset_count; preset++)
            ui_add_row(GetDlgItem(page, id_polygons), ui_string(polygon_items[preset].name));
        return TRUE;
    case WM_NOTIFY:
        if (reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE) {
            draw_polygon_next(dialog_record<LineSheet>(page));
            show_polygon(page);
        }
        return FALSE;
    case WM_COMMAND:
        return polygon_command(page, LOWORD(wparam), HIWORD(wparam)), TRUE;
    }
    return FALSE;
}
