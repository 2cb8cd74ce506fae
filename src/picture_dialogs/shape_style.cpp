#include "picture_dialogs/shape_style.h"

#include "canvas/label_change.h"
#include "canvas/selected_elements.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"

std::vector<ElementRecord*> shape_targets()
{
    std::vector<ElementRecord*> targets = canvas_selected_elements();
    if (targets.empty())
        targets.push_back(&g_next_shape);
    return targets;
}

// The gradients of polygons are stored as their points are: before they are turned.
ElementRecord shape_as_seen(const ElementRecord& target)
{
    if (&target == &g_next_shape)
        return target;
    ElementRecord seen = geo_as_seen(g_open.scene(), target);
    shape_turn_gradient(seen, seen.angle);
    return seen;
}

void change_shapes(const std::function<void(ElementRecord&)>& change)
{
    LabelChange label;
    for (ElementRecord* target : shape_targets()) {
        ElementRecord seen = shape_as_seen(*target);
        change(seen);
        if (seen.kind == ElementKind::shape)
            shape_update_line_bounds(seen);
        if (target != &g_next_shape) {
            shape_turn_gradient(seen, 360 - seen.angle);
            geo_place_rotated(g_open.scene(), seen);
        }
        *target = std::move(seen);
    }
    label.keep();
}

static int shown_direction = 0;  // the button pressed last: the element tells only half of it

static bool is_exchanged(const ElementRecord& e)
{
    return runs_other_way(shown_direction) && ShapeCode::of(e).fill == fill_gradient;
}
static ColorField content_color(const ElementRecord& e) { return gradient_from(is_exchanged(e)); }
static ColorField to_color(const ElementRecord& e) { return gradient_to(is_exchanged(e)); }
static ColorField frame_color(const ElementRecord&) { return pen_color_field; }

void shape_set_up_style(HWND page)
{
    shown_direction = 0;
    for (int width = 0; width <= most_pen_width; width++)
        ui_add_row(GetDlgItem(page, id_pen_width), width ? std::to_string(width) : "0,5");
    for (char style = '1'; style <= '5'; style++)
        ui_add_row(GetDlgItem(page, id_pen_style), std::string(1, style));
}

void shape_show_style(HWND page)
{
    const auto width = shape_common([](const ElementRecord& e) { return e.pen_width(); });
    const auto style = shape_common([](const ElementRecord& e) { return e.pen_style(); });
    const auto fill = shape_common([](const ElementRecord& e) { return ShapeCode::of(e).fill; });
    const auto direction = shape_common([](const ElementRecord& e) { return int{e.gradient_dir}; });
    const auto content = shape_common([](const ElementRecord& e) { return e.*content_color(e); });
    const auto to = shape_common([](const ElementRecord& e) { return e.*to_color(e); });
    const auto can_fill = [](const ElementRecord& e) { return ShapeCode::of(e).form != form_line; };
    const bool has_gradient = fill == fill_gradient, is_filled = fill != fill_none;

    ui_choose_row(GetDlgItem(page, id_pen_width), width.value_or(-1));
    ui_choose_row(GetDlgItem(page, id_pen_style), style.value_or(-1));
    const bool has_style = width.value_or(0) <= 1 && !has_gradient;
    for (int control : {id_pen_style_label, id_pen_style})
        ui_enable(page, control, has_style);

    shape_show_check(page, id_filled, [](const ElementRecord& e) { return ShapeCode::of(e).fill == fill_color; });
    shape_show_check(page, id_gradient, [](const ElementRecord& e) { return ShapeCode::of(e).fill == fill_gradient; });
    for (int control : {id_filled, id_gradient})
        ui_enable(page, control, shape_common(can_fill).value_or(true));

    for (int control : {id_frame_label, id_shape_frame, id_frame_button})
        ui_show(page, control, !has_gradient);
    for (int control : {id_content_label, id_content, id_content_button})
        ui_show(page, control, is_filled);
    color_show_swatch(page, id_shape_frame, shape_common([](const ElementRecord& e) { return e.pen_color(); }));
    color_show_swatch(page, id_content, content);
    gradient_show_fields(page, has_gradient, {content, to, direction, shown_direction});
}

static bool selection_fits_label()
{
    return std::ranges::all_of(g_open.selection, [](int index) {
        const ElementRecord& element = g_open.document.elements()[index];
        return element.kind != ElementKind::shape || geo_line_lies_on_label(g_open.scene(), element);
    });
}

static void change_width(HWND page)
{
    const int width = ui_chosen_row(GetDlgItem(page, id_pen_width));
    if (width < 0)
        return;
    const bool did_fit = selection_fits_label();  // told once: the arrow keys go through all widths
    change_shapes([width](ElementRecord& target) {
        target.set_pen_width(width);
        if (width > 1)
            target.set_pen_style(PS_SOLID);  // wide pens know no dashes
    });
    if (did_fit && !selection_fits_label())
        ui_message(page, txt::linie_koennte_ueber_den_rand, txt::unser_tip);
}

static void change_color(HWND page, ColorField (*color)(const ElementRecord&))
{
    const auto before = shape_common([color](const ElementRecord& e) { return e.*color(e); });
    std::vector<COLORREF> each;
    for (const ElementRecord* target : shape_targets()) {
        const ElementRecord seen = shape_as_seen(*target);
        each.push_back(seen.*color(seen));
    }
    const auto show = [page, color](COLORREF chosen) {
        change_shapes([=](ElementRecord& target) { target.*color(target) = chosen; });
        shape_show_style(page);
    };
    if (color_show_color_sheet(GetParent(page), before, show))
        return;
    size_t i = 0;  // different colours come back too
    change_shapes([&](ElementRecord& target) { target.*color(target) = each[i++]; });
}

static void change_fill(HWND page, int control, ShapeFill fill)
{
    const bool was_on = IsDlgButtonChecked(page, control) == BST_CHECKED;
    change_shapes([=](ElementRecord& target) {
        ShapeCode code = ShapeCode::of(target);
        if (code.form == form_line)
            return;
        const bool was_exchanged = is_exchanged(target);
        code.fill = was_on ? fill_none : fill;
        code.put_into(target);
        if (is_exchanged(target) != was_exchanged)
            std::swap(target.color, target.gradient_color);
        if (code.fill == fill_gradient) {
            target.set_pen_style(PS_SOLID);
            target.*to_color(target) = gradient_other_end(target.*content_color(target), target.*to_color(target));
        }
    });
}

static void change_direction(int button)
{
    const bool turns_round = runs_other_way(button) != runs_other_way(shown_direction);
    shown_direction = button;
    change_shapes([=](ElementRecord& target) {
        if (ShapeCode::of(target).fill != fill_gradient)
            return;
        target.gradient_dir = gradient_direction(button);
        if (turns_round)
            std::swap(target.color, target.gradient_color);
    });
}

bool shape_change_style(HWND page, int control, int notice)
{
    const int direction = control - id_first_direction;
    if (control == id_pen_width || control == id_pen_style) {
        if (notice != CBN_SELCHANGE)
            return false;
        const int style = ui_chosen_row(GetDlgItem(page, id_pen_style));
        if (control == id_pen_width)
            change_width(page);
        else if (style >= 0)
            change_shapes([style](ElementRecord& target) { target.set_pen_style(style); });
    } else if (notice != BN_CLICKED) {
        return false;
    } else if (control == id_filled || control == id_gradient) {
        change_fill(page, control, control == id_filled ? fill_color : fill_gradient);
    } else if (control == id_content_button) {
        change_color(page, content_color);
    } else if (control == id_frame_button) {
        change_color(page, frame_color);
    } else if (control == id_to_button) {
        change_color(page, to_color);
    } else if (direction >= 0 && direction < direction_count) {
        change_direction(direction);
    } else {
        return false;
    }
    shape_show_style(page);
    return true;
}

bool shape_draw_style_item(const DRAWITEMSTRUCT& item)
{
    if (item.CtlID != id_pen_style)
        return false;
    const bool is_selected = item.itemState & ODS_SELECTED;
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(is_selected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    if (item.itemID > PS_DASHDOTDOT)
        return true;
    const UniquePen pen(
        CreatePen(static_cast<int>(item.itemID), 1, GetSysColor(is_selected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT)));
    const Selected selected(item.hDC, pen.get());
    SetBkMode(item.hDC, TRANSPARENT);
    const int middle = (item.rcItem.top + item.rcItem.bottom) / 2;
    MoveToEx(item.hDC, item.rcItem.left + 3, middle, nullptr);
    LineTo(item.hDC, item.rcItem.right - 3, middle);
    return true;
}
