#include "geometry/bending.h"

#include <cmath>
#include <numbers>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "support/measure.h"
#include "text/arc_text.h"

void geo_keep_arc_centre(const Document& document, const ElementRecord& before, ElementRecord& text)
{
    View fine;  // a pixel is no whole unit, which would be seen
    fine.zoom = 0.1;
    const auto half_of_circle = [&](const ElementRecord& arc) {
        const ArcSize size = geo_get_arc_size({document, fine}, arc);
        return (size.radius + size.height) * fine.zoom;
    };
    text.left += nearest(half_of_circle(before) - half_of_circle(text));
}

bool geo_bend_arc_text(const Scene& scene, ElementRecord& text, POINT centre, POINT to)
{
    constexpr int smallest_radius_px = 12;
    const View& view = scene.view;
    const POINT from = geo_label_point(view, centre), end = geo_label_point(view, to);
    const double right = end.x - from.x, up = from.y - end.y;
    const double direction = std::atan2(up, right) * 180 / std::numbers::pi;
    ElementRecord bent = text;

    const ArcSize arc = geo_get_arc_size(scene, text);
    if (!text.has_style(style_keeps_circle)) {
        const int radius = cut(std::hypot(right, up)) - arc.height;
        if (radius <= smallest_radius_px)
            return false;
        bent.arc_radius = bent.arc_extra = nearest(radius * view.zoom);
        geo_keep_arc_centre(scene.document, text, bent);
        if (radius < arc.radius)
            text_take_whole_circle(bent);
    }
    const double first_letter = text_arc_first_letter(bent, geo_get_arc_place(scene, bent));
    bent.angle = (nearest(540 - direction - first_letter) % 360 + 360) % 360;
    if (!geo_bring_onto_label(scene, text, bent))
        return false;
    text = bent;
    return true;
}
