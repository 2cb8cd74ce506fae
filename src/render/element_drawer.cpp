#include "render/element_drawer.h"

#include "doc/help_lines.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "overlays/format_overlays.h"
#include "render/drawers.h"
#include "render/label_surface.h"
#include "support/gdi.h"
#include "text/text_shape.h"

constexpr double least_arc_amount = 0.1;  // below it a text is straight

static bool is_left_out(const View& view, const ElementRecord& element)
{
    return (view.target != View::screen && element.has_state(state_not_printed)) ||
           (view.filled_in_only && !element.is_edit_box() && element.kind != ElementKind::text_shape);
}

static void draw_text(HDC dc, const Scene& scene, const ElementRecord& element)
{
    if (element.arc_amount >= least_arc_amount)
        return draw_arc_text_element(dc, scene, element);
    if (element.arc_amount == 0)
        return draw_text_element(dc, scene, element);
    ElementRecord straight = element;
    straight.arc_amount = 0;
    draw_text_element(dc, scene, straight);
}

void draw_element(HDC dc, const Scene& scene, const Elements& elements, const ElementRecord& element)
{
    if (is_left_out(scene.view, element))
        return;
    switch (element.kind) {
    case ElementKind::old_picture:
    case ElementKind::pdf417:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
        return draw_picture_element(dc, scene, element);
    case ElementKind::text:
    case ElementKind::year:
        return draw_text(dc, scene, element);
    case ElementKind::running_number:
        return element.is_plain_text() ? draw_text(dc, scene, element) : draw_barcode_element(dc, scene, element);
    case ElementKind::month_series:
    case ElementKind::register_series:
        if (scene.view.target == View::screen)
            return draw_text_element(dc, scene, element);  // its placeholder
        [[fallthrough]];
    case ElementKind::db_field:
        return draw_text_element(dc, scene, geo_get_printed_appearance(scene.document, elements, element));
    case ElementKind::text_box:
        return draw_textbox_element(dc, scene, element);
    case ElementKind::text_shape:
        return text_draw_text_shape(dc, element, geo_get_element_view_box(scene, element),
                                    geo_add_orientation(scene.view, element.angle));
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
        return draw_editbox_element(dc, scene, element);
    case ElementKind::barcode:
        return draw_barcode_element(dc, scene, element);
    case ElementKind::shape:
        return draw_shape_element(dc, scene, element);
    case ElementKind::polygon:
        return draw_polygon_element(dc, scene, element);
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
        return draw_clipped_picture_element(dc, scene, element);
    case ElementKind::memo:
        return;  // not seen
    }
}

void draw_element_array(HDC dc, const Scene& scene, const Elements& elements, POINT corner)
{
    const SavedDc saved(dc);
    OffsetViewportOrgEx(dc, corner.x, corner.y, nullptr);
    if (!scene.document.format.is_banner())
        clip_to_label(dc, scene);
    if (!scene.view.filled_in_only) {
        draw_label_background(dc, scene);
        draw_format_overlays(dc, scene, OverlayLayer::below_elements);
    }
    for (const ElementRecord& element : elements)
        draw_element(dc, scene, elements, element);
    if (!scene.view.filled_in_only) {
        view_draw_help_lines(dc, scene.document, scene.view, {0, 0});
        draw_format_overlays(dc, scene, OverlayLayer::above_elements);
    }
}
