#include "geometry/mirroring.h"

#include <utility>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "support/measure.h"

bool geo_can_be_mirrored(const ElementRecord& element) { return !element.refuses(refuses_mirroring); }

// One that is seen to run from left to right then runs the other way.
static void mirror_gradient(ElementRecord& element)
{
    const bool lies_across = element.is_drawn() && element.angle % 180 != 0;
    const bool has_gradient = element.is_drawn()
                                  ? ShapeCode::of(element).fill == fill_gradient
                                  : element.kind == ElementKind::text_shape && element.has_style(style_gradient);
    if (has_gradient && element.gradient_dir == (lies_across ? Gradient::downward : Gradient::to_right))
        std::swap(element.color, element.gradient_color);
}

static void mirror_cut_picture(ElementRecord& element)
{
    const int width = cut(element.orig_width / dots_per_unit);
    const LabelPoint corner = element.uncut_corner();
    element.set_uncut_corner(2 * element.left + geo_get_label_size(element).cx - width - corner.x, corner.y);
    if (element.angle % 180 != 0 && element.points)  // pictures are mirrored before they are turned, points afterwards
        element.points.set(shape_turn_points(*element.points, 180));
}

// As a mirror shows it. Its place is still to be found.
static void mirror(ElementRecord& element)
{
    mirror_gradient(element);
    if (element.kind == ElementKind::shape) {
        const LabelPoint first = element.first_end(), second = element.second_end();
        element.set_ends({second.x, first.y}, {first.x, second.y});
        return;  // its ends say it all
    }
    if (element.is_cut_picture())
        mirror_cut_picture(element);
    element.set_style(style_mirrored, !element.has_style(style_mirrored));
    // The angle of arcs is where they begin, and what is drawn was mirrored as it lies turned.
    if (!element.is_arc_text() && !element.is_drawn())
        element.angle = (360 - element.angle) % 360;
}

static void mirror_as_seen(const Scene& scene, ElementRecord& element, bool on_label)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    ElementRecord seen = geo_as_seen(scene, element);
    const RECT before = geo_get_element_box({scene.document, units}, seen);
    mirror(seen);
    const RECT after = geo_get_element_box({scene.document, units}, seen);
    const int left = on_label ? units.shown_width_px() - before.right : before.left;
    geo_move_element(seen, left - after.left, before.top - after.top);
    geo_place_rotated(scene, seen);
    element = std::move(seen);
}

void geo_mirror_element(const Scene& scene, ElementRecord& element) { mirror_as_seen(scene, element, false); }
void geo_mirror_on_label(const Scene& scene, ElementRecord& element) { mirror_as_seen(scene, element, true); }

void geo_mirror_on_label(const Scene& scene, LabelBackground& background)
{
    LabelBackground seen = geo_as_seen(scene, background);
    if (seen.kind == LabelBackground::gradient && seen.gradient_dir == Gradient::to_right)
        std::swap(seen.color, seen.second_color);
    if (seen.kind == LabelBackground::picture) {
        seen.mirrored = !seen.mirrored;
        seen.angle = (360 - seen.angle) % 360;
    }
    geo_place_rotated(scene, seen);
    background = std::move(seen);
}
