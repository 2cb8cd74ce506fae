#include "render/element_drawer.h"

#include <algorithm>

#include "doc/help_lines.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "kits/imaging/dib_transform.h"
#include "overlays/format_overlays.h"
#include "render/drawers.h"
#include "render/label_surface.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/text_shape.h"

constexpr double least_arc_amount = 0.1;  // below it a text is straight

bool is_left_out(const View& view, const ElementRecord& element)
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

// The label as it is printed, up to an element
static void draw_below(HDC dc, const Scene& scene, const Elements& elements, const ElementRecord* end)
{
    if (!scene.view.filled_in_only) {
        draw_label_background(dc, scene);
        draw_format_overlays(dc, scene, OverlayLayer::below_elements);
    }
    for (const ElementRecord& element : elements) {
        if (&element == end)
            return;
        draw_element(dc, scene, elements, element);
    }
}

// As a preview shows it
static Dib ground_at(const Scene& scene, const Elements& elements, const ElementRecord& element, const RECT& place,
                     int dpi)
{
    View view = scene.view;
    view.zoom = std::max(view.zoom, 96.0 / dpi);
    const auto scaled = [scale = scene.view.zoom / view.zoom](int length) { return rounded(length * scale); };
    view.label_width_px = scaled(view.label_width_px);
    view.label_height_px = scaled(view.label_height_px);
    const int width = std::max(scaled(width_of(place)), 1), height = std::max(scaled(height_of(place)), 1);
    return pic_draw_on_dib(DibDraft(width, height, 24).finish(), [&](HDC dc) {
        PatBlt(dc, 0, 0, width, height, WHITENESS);
        SetViewportOrgEx(dc, -scaled(place.left), -scaled(place.top), nullptr);
        draw_below(dc, {scene.document, view}, elements, &element);
    });
}

static Dib ground_of(const Scene& scene, const Elements& elements, const ElementRecord& element, const RECT& place)
{
    constexpr int enough_to_see_any = 75, enough_for_greys = 300;
    const Dib coarse = ground_at(scene, elements, element, place, enough_to_see_any);
    for (int y = 0; y < coarse.height(); ++y)
        if (std::any_of(coarse.row(y), coarse.row(y) + coarse.width() * 3, [](uint8_t light) { return light < 255; }))
            return ground_at(scene, elements, element, place, enough_for_greys);
    return {};
}

void draw_element(HDC dc, const Scene& scene, const Elements& elements, const ElementRecord& element)
{
    if (is_left_out(scene.view, element))
        return;
    const GroundOf ground = [&](const RECT& place) { return ground_of(scene, elements, element, place); };
    switch (element.kind) {
    case ElementKind::old_picture:
    case ElementKind::pdf417:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
        return draw_picture_element(dc, scene, element, ground);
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
        return text_draw_text_shape(dc, scene.view, element, geo_get_element_view_box(scene, element),
                                    geo_add_orientation(scene.view, element.angle));
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
        return draw_editbox_element(dc, scene, element, ground);
    case ElementKind::barcode:
        return draw_barcode_element(dc, scene, element);
    case ElementKind::shape:
        return draw_shape_element(dc, scene, element);
    case ElementKind::polygon:
        return draw_polygon_element(dc, scene, element);
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
        return draw_clipped_picture_element(dc, scene, element, ground);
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
    draw_below(dc, scene, elements, nullptr);
    if (!scene.view.filled_in_only) {
        view_draw_help_lines(dc, scene.document, scene.view, {0, 0});
        draw_format_overlays(dc, scene, OverlayLayer::above_elements);
    }
}
