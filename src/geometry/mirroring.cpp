#include "geometry/mirroring.h"

#include <utility>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/quarter_turn.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "support/measure.h"

bool geo_can_be_mirrored(const ElementRecord& element)
{
    return element.kind != ElementKind::db_field && !element.is_edit_box() && element.kind != ElementKind::text_box;
}

// Where a cut picture lies behind its cut, after the cut was mirrored left to right or top to bottom
static void mirror_uncut_corner(ElementRecord& element, bool left_to_right)
{
    const SIZE cut_out = geo_get_label_size(element);
    const int width = cut(element.orig_width / dots_per_unit), height = cut(element.orig_height / dots_per_unit);
    const LabelPoint corner = element.uncut_corner();
    if (left_to_right)
        element.set_uncut_corner(2 * element.left + cut_out.cx - width - corner.x, corner.y);
    else
        element.set_uncut_corner(corner.x, 2 * element.top + cut_out.cy - height - corner.y);
}

static bool is_cut(const ElementRecord& element)
{
    return element.kind == ElementKind::cut_picture || element.kind == ElementKind::polygon_picture;
}

// One that is seen to run from left to right then runs the other way.
static void mirror_gradient(ElementRecord& element)
{
    const int level = element.angle % 180 == 0 ? Gradient::to_right : Gradient::downward;
    if (ShapeCode::of(element).fill == fill_gradient && element.gradient_dir == level)
        std::swap(element.color, element.gradient_color);
}

void geo_mirror_element(ElementRecord& element)
{
    switch (element.kind) {
    case ElementKind::shape: {
        const LabelPoint first = element.first_end(), second = element.second_end();
        mirror_gradient(element);
        element.set_ends({second.x, first.y}, {first.x, second.y});
        return;  // its ends say it all
    }
    case ElementKind::polygon:
    case ElementKind::text_shape:
        mirror_gradient(element);
        break;
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture: {
        const bool lies_across = element.angle % 180 != 0;
        mirror_uncut_corner(element, !lies_across);
        if (lies_across && element.points)  // pictures are mirrored before they are turned, points afterwards
            element.points.set(shape_turn_points(*element.points, 180));
        break;
    }
    default:
        break;
    }
    element.set_style(style_mirrored, !element.has_style(style_mirrored));
}

void geo_mirror_on_label(const Scene& scene, ElementRecord& element)
{
    if (element.kind == ElementKind::shape)
        geo_make_ends_square(element);
    const RECT before = geo_get_element_view_box(scene, element);
    geo_mirror_element(element);
    // The angle of arcs is where they begin, and what is drawn was mirrored as it lies turned.
    if (!element.is_arc_text() && !element.is_drawn()) {
        if (is_cut(element) && element.angle % 180 != 0) {  // the next line turns it upside down
            mirror_uncut_corner(element, true);
            mirror_uncut_corner(element, false);
        }
        element.angle = static_cast<int16_t>((360 - element.angle) % 360);
    }
    const RECT after = geo_get_element_view_box(scene, element);
    geo_move_element(element, scene.view.label_width_px - before.right - after.left, before.top - after.top);
}
