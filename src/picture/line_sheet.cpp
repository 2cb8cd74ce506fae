#include "picture/line_sheet.h"

#include <commctrl.h>

#include "canvas/drawing.h"
#include "canvas/mouse.h"
#include "doc/live_change.h"
#include "picture/shape_style.h"
#include "support/gdi.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

constexpr int id_freehand = 299, id_corner = 403, id_horizontal = 3000, id_vertical = 3001, id_polygons = 999,
              id_with_handles = 334;

struct FormBox {
    int control;
    ShapeForm form;
    int command;  // that chooses it
};
constexpr FormBox form_boxes[] = {
    {id_freehand, form_freehand, 432},  {300, form_line, 385},   {301, form_ellipse, 645}, {302, form_rectangle, 435},
    {303, form_rounded_rectangle, 444}, {304, form_circle, 433}, {305, form_square, 646}};

struct PolygonItem {
    int name;
    int command;
};
constexpr PolygonItem polygon_items[preset_count] = {
    {txt::freihand_32622, 158}, {txt::linie_32815, 0}, {txt::dreieck, 436}, {txt::viereck, 437}, {txt::sechseck, 438},
    {txt::achteck, 0},          {txt::pfeil, 441},     {txt::pfeil, 439},   {txt::pfeil, 443},   {txt::pfeil, 442},
    {txt::stern_4, 647},        {txt::stern_5, 648},   {txt::stern_6, 649}};

constexpr int first_box_preset = 2;  // those before it are drawn by clicks

struct LineSheet {
    bool has_selection;
    ShapeForm form = form_line;     // what the line page draws next
    int preset = first_box_preset;  // what the polygon page draws next
    ToolMode tool = ToolMode::draw_shape;
    int corner_mm = 5;
};

static void set_form(ElementRecord& shape, ShapeForm form, int corner_mm)
{
    const ShapeCode before = ShapeCode::of(shape);
    ShapeCode{form, form == form_line ? fill_none : before.fill}.put_into(shape);
    if (form != before.form)  // the field holds a corner or a lock
        shape.letter_spacing = static_cast<int16_t>(form == form_rounded_rectangle ? corner_mm : 0);
}

static void draw_form_next(LineSheet& sheet)
{
    if (sheet.has_selection)
        return;
    const bool is_freehand = sheet.form == form_freehand;
    g_next_shape.kind = is_freehand ? ElementKind::polygon : ElementKind::shape;
    g_next_shape.sub_kind = 0;
    g_next_shape.style_flags = 0;
    set_form(g_next_shape, sheet.form, sheet.corner_mm);
    sheet.tool = is_freehand ? ToolMode::freehand : ToolMode::draw_shape;
}

static void draw_polygon_next(LineSheet& sheet)
{
    if (sheet.has_selection)
        return;
    g_next_shape.kind = ElementKind::polygon;
    g_next_shape.sub_kind = static_cast<int16_t>(sheet.preset);
    ShapeCode code = ShapeCode::of(g_next_shape);
    code.form = sheet.preset >= first_box_preset ? form_rectangle : form_freehand;
    code.put_into(g_next_shape);
    sheet.tool = sheet.preset >= first_box_preset ? ToolMode::draw_shape : ToolMode::polygon_by_clicks;
}

static void arm(ToolMode tool)
{
    g_cutout_picture = -1;  // what is drawn now cuts nothing out
    canvas_set_tool(tool);
}

static void show_forms(HWND page)
{
    const bool only_shapes = common_value([](const ElementRecord& e) { return e.kind; }) == ElementKind::shape;
    const bool has_selection = dialog_record<LineSheet>(page).has_selection;
    for (const FormBox& box : form_boxes) {
        show_check(page, box.control, [&](const ElementRecord& e) { return ShapeCode::of(e).form == box.form; });
        ui_enable(page, box.control, !has_selection || (only_shapes && box.form != form_freehand));
    }
    const auto form = common_value([](const ElementRecord& e) { return ShapeCode::of(e).form; });
    ui_enable(page, id_corner, form == form_rounded_rectangle);
    show_check(page, id_horizontal,
               [](const ElementRecord& e) { return ShapeCode::of(e).form == form_line && e.corner_mm() == 1; });
    show_check(page, id_vertical,
               [](const ElementRecord& e) { return ShapeCode::of(e).form == form_line && e.corner_mm() == 2; });
    for (int control : {id_horizontal, id_vertical})
        ui_enable(page, control, form == form_line);
    shape_show_style(page);
}

static void make_square(ElementRecord& shape)
{
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const LabelPoint corner = {std::min(a.x, b.x), std::min(a.y, b.y)};
    const int side = std::min(std::abs(a.x - b.x), std::abs(a.y - b.y));
    shape.set_ends({corner.x + side, corner.y + side}, corner);
}

static void choose_form(HWND page, ShapeForm form)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    sheet.form = form;
    if (!sheet.has_selection)
        draw_form_next(sheet);
    change_shapes([&](ElementRecord& target) {
        set_form(target, form, sheet.corner_mm);
        if (form == form_circle || form == form_square)
            make_square(target);
    });
}

static void read_corner(HWND page)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    sheet.corner_mm = static_cast<int>(GetDlgItemInt(page, id_corner, nullptr, FALSE));
    change_shapes([&](ElementRecord& target) {
        if (ShapeCode::of(target).form == form_rounded_rectangle)
            target.letter_spacing = static_cast<int16_t>(sheet.corner_mm);
    });
}

static void lock_direction(HWND page, int control)
{
    const int lock = control == id_horizontal ? 1 : 2;
    const bool was_on = IsDlgButtonChecked(page, control) == BST_CHECKED;
    change_shapes([=](ElementRecord& target) { target.letter_spacing = static_cast<int16_t>(was_on ? 0 : lock); });
}

constexpr auto line_controls = with_shape_style(std::to_array<DialogControl>({{id_freehand, txt::freihand_32504},
                                                                              {300, txt::linie_8550},
                                                                              {301, txt::ellipse},
                                                                              {302, txt::rechteck},
                                                                              {304, txt::kreis},
                                                                              {305, txt::quadrat}}));
constexpr DialogLook line_look = {.position_key = "LinieDialog",
                                  .banner = txt::linie_32815,
                                  .help_page = "Linie.htm",
                                  .movie = "IM040301.SCM",
                                  .controls = line_controls};

static void line_command(HWND page, int control, int notice)
{
    if (shape_change_style(page, control, notice))
        return show_forms(page);
    if (control == id_corner && notice == EN_CHANGE)
        return read_corner(page);
    if (notice != BN_CLICKED)
        return;
    for (const FormBox& box : form_boxes)
        if (box.control == control)
            choose_form(page, box.form);
    if (control == id_horizontal || control == id_vertical)
        lock_direction(page, control);
    show_forms(page);
}

static INT_PTR CALLBACK LinePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DRAWITEM && shape_draw_style_item(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam)))
        return TRUE;
    if (const auto result = dialog_look(page, line_look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG: {
        shape_set_up_style(page);
        SendDlgItemMessageA(page, id_corner, EM_LIMITTEXT, 2, 0);
        const LineSheet& sheet = dialog_record<LineSheet>(page);
        SetDlgItemInt(page, id_corner, sheet.corner_mm, FALSE);
        return TRUE;
    }
    case WM_NOTIFY:
        if (reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE) {
            sheet_offer_cancel(page);
            draw_form_next(dialog_record<LineSheet>(page));
            show_forms(page);
        }
        return FALSE;
    case WM_COMMAND:
        return line_command(page, LOWORD(wparam), HIWORD(wparam)), TRUE;
    }
    return FALSE;
}

constexpr auto polygon_controls =
    with_shape_style(std::to_array<DialogControl>({{id_with_handles, txt::mit_anfassern}}));
constexpr DialogLook polygon_look = {.position_key = "LinieDialog",
                                     .banner_text = "Poligon",
                                     .help_page = "Polygone.htm",
                                     .movie = "IM040303.SCM",
                                     .controls = polygon_controls};

static void show_polygon(HWND page)
{
    const LineSheet& sheet = dialog_record<LineSheet>(page);
    const auto preset = common_value([](const ElementRecord& e) { return int{e.sub_kind}; });
    SendDlgItemMessageA(page, id_polygons, LB_SETCURSEL, preset.value_or(-1), 0);
    ui_enable(page, id_polygons, !sheet.has_selection);
    show_check(page, id_with_handles, [](const ElementRecord& e) { return !e.has_style(style_no_point_handles); });
    shape_show_style(page);
}

static void polygon_command(HWND page, int control, int notice)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    if (control == id_polygons && notice == LBN_SELCHANGE) {
        sheet.preset = static_cast<int>(SendDlgItemMessageA(page, id_polygons, LB_GETCURSEL, 0, 0));
        draw_polygon_next(sheet);
    } else if (control == id_with_handles && notice == BN_CLICKED) {
        const bool was_on = IsDlgButtonChecked(page, control) == BST_CHECKED;
        change_shapes([=](ElementRecord& target) { target.set_style(style_no_point_handles, was_on); });
    } else if (!shape_change_style(page, control, notice)) {
        return;
    }
    show_polygon(page);
}

static void draw_polygon_item(const DRAWITEMSTRUCT& item)
{
    const bool is_selected = item.itemState & ODS_SELECTED;
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(is_selected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    if (item.itemID >= preset_count)
        return;
    const int side = height_of(item.rcItem) - 4, left = item.rcItem.left + 2, top = item.rcItem.top + 2;
    std::vector<POINT> corners;
    for (const LabelPoint& point :
         shape_preset_points(static_cast<int>(item.itemID), {left, top, left + side, top + side}))
        corners.push_back({point.x, point.y});
    const SavedDc saved(item.hDC);
    SetTextColor(item.hDC, GetSysColor(is_selected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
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
}

static INT_PTR CALLBACK PolygonPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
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
            SendDlgItemMessageA(page, id_polygons, LB_ADDSTRING, 0,
                                reinterpret_cast<LPARAM>(ui_string(polygon_items[preset].name).c_str()));
        return TRUE;
    case WM_NOTIFY:
        if (reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE) {
            sheet_offer_cancel(page);
            draw_polygon_next(dialog_record<LineSheet>(page));
            show_polygon(page);
        }
        return FALSE;
    case WM_COMMAND:
        return polygon_command(page, LOWORD(wparam), HIWORD(wparam)), TRUE;
    }
    return FALSE;
}

void shape_show_line_sheet(HWND owner, int command)
{
    const Elements& elements = g_open.document.elements();
    if (!std::ranges::all_of(g_open.selection, [&](int index) { return elements[index].is_drawn(); })) {
        MessageBeep(MB_ICONASTERISK);
        return;
    }
    LineSheet sheet = {.has_selection = !g_open.selection.empty()};
    const auto form = std::ranges::find(form_boxes, command, &FormBox::command);
    const auto polygon = std::ranges::find(polygon_items, command, &PolygonItem::command);
    if (form != std::end(form_boxes))
        sheet.form = form->form;
    bool starts_with_polygons = polygon != std::end(polygon_items);
    if (starts_with_polygons)
        sheet.preset = static_cast<int>(polygon - polygon_items);
    if (sheet.has_selection)
        starts_with_polygons = shape_targets()[0]->kind == ElementKind::polygon;
    if (const ElementRecord& first = *shape_targets()[0]; ShapeCode::of(first).form == form_rounded_rectangle)
        sheet.corner_mm = first.corner_mm();

    constexpr SheetPage pages[] = {{"LINENEU", txt::linie_kreis_rechteck, LinePageProc},
                                   {"POLYGONNEU", txt::polygon, PolygonPageProc}};
    const ElementRecord next_before = g_next_shape;
    LiveChange change;
    if (run_sheet(owner, txt::linie_32815, pages, starts_with_polygons, true, &sheet) <= 0)
        g_next_shape = next_before;
    else if (sheet.has_selection)
        change.keep();
    else
        arm(sheet.tool);
}
