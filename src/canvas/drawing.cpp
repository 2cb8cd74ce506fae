#include "canvas/drawing.h"

#include <algorithm>
#include <numeric>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/element_clipboard.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/cutouts.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/main_window.h"

static bool add_drawn(ElementRecord element)
{
    if (!doc_has_room_for())
        return false;
    undo_push_before_change();
    Elements& elements = g_open.document.elements();
    elements.push_back(std::move(element));
    g_open.current_element = static_cast<int>(elements.size()) - 1;
    g_open.modified = true;
    g_document_events.update_menus();
    return true;
}

static void set_ends(ElementRecord& shape, POINT first, POINT second)
{
    if (ShapeCode::of(shape).form != form_line) {
        const RECT box = box_between(first, second);
        first = {box.left, box.top}, second = {box.right, box.bottom};
    }
    shape.set_ends(geo_get_line_end_at(g_open.view, first), geo_get_line_end_at(g_open.view, second));
    shape_update_line_bounds(shape);
}

static void warn_at_the_edge(const ElementRecord& shape)
{
    if (!geo_line_lies_on_label(g_open.scene(), shape))
        ui_message(g_canvas.canvas, txt::linie_koennte_ueber_den_rand, txt::unser_tip);
}

static ElementRecord next_shape()
{
    ElementRecord shape = g_next_shape;
    if (shape.weight < 0 || shape.weight > most_pen_width)
        shape.weight = g_next_shape.weight = shape.weight < 0 ? 0 : 1;
    return shape;
}

void canvas_draw_shape(POINT start, POINT end)
{
    ElementRecord shape = next_shape();
    shape.kind = ElementKind::shape;
    geo_place_rotated(g_open.scene(), shape);
    set_ends(shape, start, end);
    warn_at_the_edge(shape);
    add_drawn(std::move(shape));
}

static ElementRecord polygon_through(const std::vector<POINT>& points)
{
    const RECT box = geo_get_bounds(points);
    const double zoom = g_open.view.zoom;
    std::vector<LabelPoint> corners;
    for (const POINT point : points)
        corners.push_back({nearest((point.x - box.left) * zoom), nearest((point.y - box.top) * zoom)});

    ElementRecord polygon = next_shape();
    polygon.kind = ElementKind::polygon;
    polygon.points.set(std::move(corners));
    polygon.left = static_cast<int16_t>(nearest(box.left * zoom));
    polygon.top = static_cast<int16_t>(nearest(box.top * zoom));
    polygon.box_width = static_cast<int16_t>(nearest(width_of(box) * zoom));
    polygon.box_height = static_cast<int16_t>(nearest(height_of(box) * zoom));
    geo_place_rotated(g_open.scene(), polygon);
    return polygon;
}

void canvas_draw_preset(POINT start, POINT end)
{
    std::vector<POINT> points;
    for (const LabelPoint point : shape_preset_points(g_next_shape.sub_kind, box_between(start, end)))
        points.push_back({point.x, point.y});
    if (!points.empty())
        add_drawn(polygon_through(points));
}

void canvas_draw_polygon(const std::vector<POINT>& points)
{
    ElementRecord line = polygon_through(points);
    line.sub_kind = 0;
    line.set_style(style_no_point_handles, false);
    add_drawn(std::move(line));
}

void canvas_finish_clicked_polygon(const std::vector<POINT>& points)
{
    Elements& elements = g_open.document.elements();
    const int picture = std::exchange(g_cutout_picture, -1);
    g_canvas.mode = ToolMode::select;
    ElementRecord polygon = polygon_through(points);
    g_next_shape.sub_kind = 0;
    const bool cuts_out = picture >= 0 && picture < static_cast<int>(elements.size()) && elements[picture].is_picture();
    if (!cuts_out) {
        add_drawn(std::move(polygon));
        return;
    }
    ElementRecord cutout = elements[picture];
    if (!shape_cut_out_picture(cutout, polygon)) {
        MessageBeep(0);
        return;
    }
    undo_push_before_change();
    elements[picture] = std::move(cutout);
    canvas_select({picture});
}

ElementRecord canvas_with_line_end(ElementRecord shape, int end, POINT place)
{
    const LabelPoint at = geo_get_line_end_at(g_open.view, place);
    LabelPoint first = end == 0 ? at : shape.first_end(), second = end == 0 ? shape.second_end() : at;
    if (ShapeCode::of(shape).form != form_line) {
        const RECT box = box_between({first.x, first.y}, {second.x, second.y});
        first = {box.left, box.top}, second = {box.right, box.bottom};
    }
    shape.set_ends(first, second);
    shape_update_line_bounds(shape);
    view_align_element_to_help_line(g_open.document, shape);
    return shape;
}

void canvas_set_line_end(int index, int end, POINT place)
{
    undo_push_before_change();
    ElementRecord& shape = g_open.document.elements()[index];
    shape = canvas_with_line_end(shape, end, place);
    warn_at_the_edge(shape);
    canvas_select({index});
}

static WorkArea work_area_between(POINT start, POINT end)
{
    const RECT box = box_between(start, end);
    const double zoom = g_open.view.zoom;
    WorkArea area;
    area.defined = true;
    area.extra = 1;
    area.x = static_cast<int16_t>(cut(box.left * zoom)), area.y = static_cast<int16_t>(cut(box.top * zoom));
    area.width = static_cast<int16_t>(cut(width_of(box) * zoom));
    area.height = static_cast<int16_t>(cut(height_of(box) * zoom));
    geo_place_rotated(g_open.scene(), area);
    return area;
}

static void set_work_area(Document& document, POINT start, POINT end)
{
    document.work_areas[document.labels[document.current_label].work_area_kind] = work_area_between(start, end);
    g_document_events.update_menus();
}

void canvas_change_work_area(POINT start, POINT end)
{
    undo_push_before_change();
    set_work_area(g_open.document, start, end);
}

void canvas_add_work_area(POINT start, POINT end)
{
    Document& document = g_open.document;
    g_canvas.mode = g_canvas.saved_mode;
    undo_push_before_change();
    if (document.work_area_count < max_work_areas)
        document.labels[document.current_label].work_area_kind = static_cast<int16_t>(document.work_area_count++);
    set_work_area(document, start, end);
}

void canvas_frame_text_box(POINT start, POINT end)
{
    g_canvas.mode = ToolMode::select;
    g_canvas_events.text_box_framed(box_between(start, end));
}

void canvas_crop_picture(POINT start, POINT end)
{
    Elements& elements = g_open.document.elements();
    const int picture = std::exchange(g_crop_element, -1);
    g_canvas.mode = ToolMode::select;
    if (picture < 0 || picture >= static_cast<int>(elements.size()))
        return;
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.strike_out = form_rectangle;
    set_ends(frame, start, end);
    ElementRecord cropped = elements[picture];
    if (!shape_crop_picture(g_open.view, cropped, frame)) {
        MessageBeep(0);
        return;
    }
    undo_push_before_change();
    elements[picture] = std::move(cropped);
    canvas_select({picture});
}

static Selection add_imported()
{
    const Document& document = g_open.document;
    Selection taken(g_element_clipboard.elements.size());
    std::iota(taken.begin(), taken.end(), 0);
    if (!doc_has_room_for(static_cast<int>(taken.size())))  // what there is room for comes all the same
        taken.resize(std::max(document.capacity() - static_cast<int>(document.elements().size()), 0));
    if (taken.empty())
        return taken;
    undo_push_before_change();
    return canvas_add_copies(geo_copy_elements(g_element_clipboard.elements, taken));
}

void canvas_place_import(POINT start, POINT end)
{
    g_canvas.mode = ToolMode::select;
    const RECT place = box_between(start, end);
    Selection added = add_imported();
    if (added.empty())
        return;
    const RECT box = geo_orient_rect(g_open.view, geo_update_selection_box(g_open.scene(), added));
    const double zoom = g_open.view.zoom;
    const POINT way = geo_label_direction(
        g_open.view, {nearest((place.left - box.left) * zoom), nearest((place.top - box.top) * zoom)});
    for (const int index : added) {
        ElementRecord& element = g_open.document.elements()[index];
        geo_move_element(element, way.x, way.y);
        ser_change_copies(g_open.document, element);
    }
    canvas_select(added);
    const double factor = std::min(width_of(place) / std::max(1.0, double(width_of(box))),
                                   height_of(place) / std::max(1.0, double(height_of(box))));
    if (factor > 0)
        canvas_scale_selection(factor, {place.left, place.top});
}

void canvas_tell_nothing_drawn()
{
    g_canvas.mode = g_canvas.saved_mode;
    MessageBeep(0);
}
