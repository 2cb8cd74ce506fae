#include "geometry/quarter_turn.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/special_background.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "support/measure.h"

// To turn clockwise is to see the label on a work area turned by 90 degrees.
static View turned_view(const View& view, QuarterTurn turn)
{
    View turned = view;
    turned.orientation = turn == QuarterTurn::clockwise ? 90 : 270;
    return turned;
}

static int16_t angle_after(int angle, int by) { return static_cast<int16_t>((angle + by + 360) % 360); }

static void move_to(ElementRecord& element, POINT place) { element.move_to({place.x, place.y}); }

static POINT corner_after(const View& turned, LabelPoint corner, SIZE size)
{
    const RECT box = geo_orient_rect(turned, {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
    return {box.left, box.top};
}

static void turn_arc_text(const Scene& scene, const View& turned, ElementRecord& text, int by)
{
    const int radius = geo_get_element_width(scene, text) / 2;
    const POINT middle = geo_orient_point(turned, {text.left + radius, text.top});
    move_to(text, {middle.x - radius, middle.y});
    text.angle = angle_after(text.angle, -by);
}

void geo_make_ends_square(ElementRecord& shape)
{
    if (!is_square_form(ShapeCode::of(shape).form))
        return;
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const LabelPoint corner = {std::min(a.x, b.x), std::min(a.y, b.y)};
    const int side = std::min(std::abs(a.x - b.x), std::abs(a.y - b.y));
    shape.set_ends(corner, {corner.x + side, corner.y + side});
}

static void turn_shape(View turned, ElementRecord& shape, int by)
{
    --turned.label_width_px, --turned.label_height_px;  // ends are pixels, not edges between them
    geo_make_ends_square(shape);
    const auto end_after = [&turned](LabelPoint end) {
        const POINT point = geo_orient_point(turned, {end.x, end.y});
        return LabelPoint{point.x, point.y};
    };
    shape.set_ends(end_after(shape.first_end()), end_after(shape.second_end()));
    constexpr int first_gradient = 100;
    if (shape.shape_code() > first_gradient) {
        const Gradient before = {shape.color, shape.gradient_color, shape.gradient_dir};
        const Gradient gradient = before.turned((by + 360) % 360);
        shape.color = gradient.first, shape.gradient_color = gradient.second;
        shape.gradient_dir = static_cast<int16_t>(gradient.direction);
    }
    constexpr int horizontal = 1, vertical = 2;  // lines that were drawn straight
    if (shape.shape_code() == 0 && shape.letter_spacing != 0)
        shape.letter_spacing = shape.letter_spacing == horizontal ? vertical : horizontal;
    shape_update_line_bounds(shape);
}

static void turn_uncut_picture(const View& turned, ElementRecord& element)
{
    const SIZE size = {cut(element.orig_width / dots_per_unit), cut(element.orig_height / dots_per_unit)};
    const POINT corner = corner_after(turned, element.uncut_corner(), size);
    element.set_uncut_corner(corner.x, corner.y);
    std::swap(element.orig_width, element.orig_height);
}

// The scene shows the label before the turn with a pixel for each label unit, see geo_unit_view.
static void geo_reorient_element(const Scene& scene, ElementRecord& element, QuarterTurn turn)
{
    const View turned = turned_view(scene.view, turn);
    const int by = turn == QuarterTurn::clockwise ? -90 : 90;
    const LabelPoint place = {element.left, element.top};
    if (element.kind == ElementKind::shape)
        return turn_shape(turned, element, by);
    if (element.is_arc_text())
        return turn_arc_text(scene, turned, element, by);

    if (geo_turns_about_start(element) || element.kind == ElementKind::db_picture)
        move_to(element, geo_orient_point(turned, {place.x, place.y}));
    else
        move_to(element, corner_after(turned, place, geo_get_label_size(element)));
    if (element.is_picture())
        std::swap(element.box_width, element.box_height);
    if (element.kind == ElementKind::cut_picture || element.kind == ElementKind::polygon_picture)
        turn_uncut_picture(turned, element);
    element.angle = angle_after(element.angle, by);
}

void geo_turn_half(const Scene& scene, ElementRecord& element)
{
    View between = scene.view;
    std::swap(between.label_width_px, between.label_height_px);
    geo_reorient_element(scene, element, QuarterTurn::clockwise);
    geo_reorient_element({scene.document, between}, element, QuarterTurn::clockwise);
}

static void turn_background(LabelBackground& background, QuarterTurn turn)
{
    if (background.kind != LabelBackground::gradient)
        return;
    const Gradient before = {background.color, background.color2, background.gradient_dir};
    const Gradient gradient = before.turned(turn == QuarterTurn::clockwise ? 270 : 90);
    background.color = gradient.first, background.color2 = gradient.second;
    background.gradient_dir = static_cast<int16_t>(gradient.direction);
}

void geo_reorient_all_labels(Document& document, QuarterTurn turn)
{
    View view;
    geo_apply_label_size(document.format, -1, view);
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            geo_reorient_element({document, view}, element, turn);
    for (int part = 0; part < static_cast<int>(document.parts.size()); ++part) {
        View part_view;
        geo_apply_label_size(document.format, part, part_view);
        for (ElementRecord& element : document.parts[part])
            geo_reorient_element({document, part_view}, element, turn);
    }
    for (int i = 0; i < document.work_area_count; ++i) {
        WorkArea& area = document.work_areas[i];
        const POINT corner = corner_after(turned_view(view, turn), {area.x, area.y}, {area.width, area.height});
        area.x = static_cast<int16_t>(corner.x), area.y = static_cast<int16_t>(corner.y);
        std::swap(area.width, area.height);
    }
    turn_background(document.background, turn);
    ovl_turn_sheet_picture(document.work_area_picture);
}
