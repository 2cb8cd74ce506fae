#include "canvas/drawing.h"

#include <algorithm>
#include <numeric>

#include "canvas/canvas_state.h"
#include "canvas/element_clipboard.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/picking.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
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

static bool add_drawn(ElementRecord element)
{
    if (!doc_has_room_for())
        return false;
    change_label([&](Document& document) {
        document.elements().push_back(std::move(element));
        g_open.current_element = static_cast<int>(document.elements().size()) - 1;
    });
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

void canvas_draw_shape(POINT start, POINT end)
{
    ElementRecord shape = g_canvas.tool.shape;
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

    ElementRecord polygon = g_canvas.tool.shape;
    polygon.kind = ElementKind::polygon;
    polygon.points.set(std::move(corners));
    polygon.left = nearest(box.left * zoom);
    polygon.top = nearest(box.top * zoom);
    polygon.box_width = nearest(width_of(box) * zoom);
    polygon.box_height = nearest(height_of(box) * zoom);
    geo_place_rotated(g_open.scene(), polygon);
    return polygon;
}

void canvas_draw_preset(POINT start, POINT end)
{
    std::vector<POINT> points;
    for (const LabelPoint point : shape_preset_points(g_canvas.tool.shape.shape_preset(), box_between(start, end)))
        points.push_back({point.x, point.y});
    if (!points.empty())
        add_drawn(polygon_through(points));
}

void canvas_draw_polygon(const std::vector<POINT>& points) { add_drawn(polygon_through(points)); }

void canvas_finish_clicked_polygon(const std::vector<POINT>& points)
{
    Elements& elements = g_open.document.elements();
    ElementRecord polygon = polygon_through(points);
    const int picture = std::exchange(g_canvas.tool, {ToolMode::select}).picture;
    const bool cuts_out =
        picture >= 0 && picture < static_cast<int>(elements.size()) && elements[picture].has_picture();
    if (!cuts_out) {
        add_drawn(std::move(polygon));
        return;
    }
    ElementRecord cutout = elements[picture];
    if (!shape_cut_out_picture(cutout, polygon)) {
        MessageBeep(0);
        return;
    }
    change_label([&](Document&) { elements[picture] = std::move(cutout); });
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
    const ElementRecord shape = canvas_with_line_end(g_open.document.elements()[index], end, place);
    change_label([&](Document& document) { document.elements()[index] = shape; });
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
}

void canvas_change_work_area(POINT start, POINT end)
{
    change_label([=](Document& document) { set_work_area(document, start, end); });
}

void canvas_add_work_area(POINT start, POINT end)
{
    g_canvas.tool = {g_canvas.saved_mode};
    change_label([=](Document& document) {
        if (document.work_area_count < max_work_areas)
            document.labels[document.current_label].work_area_kind = document.work_area_count++;
        set_work_area(document, start, end);
    });
}

void canvas_frame_text_box(POINT start, POINT end)
{
    g_canvas.tool = {ToolMode::select};
    g_canvas_events.text_box_framed(box_between(start, end));
}

void canvas_crop_picture(POINT start, POINT end)
{
    Elements& elements = g_open.document.elements();
    const int picture = std::exchange(g_canvas.tool, {ToolMode::select}).picture;
    if (picture < 0 || picture >= static_cast<int>(elements.size()))
        return;
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.set_shape_code(form_rectangle);
    set_ends(frame, start, end);
    ElementRecord cropped = elements[picture];
    if (!shape_crop_picture(g_open.view, cropped, frame)) {
        MessageBeep(0);
        return;
    }
    change_label([&](Document&) { elements[picture] = std::move(cropped); });
    canvas_select({picture});
}

static Selection add_imported()
{
    const Document& document = g_open.document;
    Selection taken(g_element_clipboard.elements.size());
    std::iota(taken.begin(), taken.end(), 0);
    if (!doc_has_room_for(static_cast<int>(taken.size())))  // what there is room for comes all the same
        taken.resize(std::max(document.capacity() - static_cast<int>(document.elements().size()), 0));
    return canvas_add_copies(geo_copy_elements(g_element_clipboard.elements, taken));
}

void canvas_place_import(POINT start, POINT end)
{
    g_canvas.tool = {ToolMode::select};
    const RECT place = box_between(start, end);
    LabelChange change;
    Selection added;
    change_label([&](Document&) { added = add_imported(); });  // series are on all labels before they move
    if (added.empty())
        return;
    const RECT box = geo_orient_rect(g_open.view, geo_update_selection_box(g_open.scene(), added));
    const double zoom = g_open.view.zoom;
    const POINT way = geo_label_direction(
        g_open.view, {nearest((place.left - box.left) * zoom), nearest((place.top - box.top) * zoom)});
    for (const int index : added) {
        ElementRecord& element = g_open.document.elements()[index];
        geo_move_element(element, way.x, way.y);
    }
    canvas_select(added);
    const double factor = std::min(width_of(place) / std::max(1.0, double(width_of(box))),
                                   height_of(place) / std::max(1.0, double(height_of(box))));
    if (factor > 0)
        canvas_scale_selection(factor, {place.left, place.top});
    change.keep();
}

void canvas_leave_drawing(POINT click)
{
    g_canvas.tool = {g_canvas.saved_mode};
    MessageBeep(0);
    canvas_click(click);
}
