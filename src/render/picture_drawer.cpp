#include <cmath>
#include <numbers>
#include <vector>

#include "barcode/barcode_element.h"
#include "geometry/barcode_place.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/fitted.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_transform.h"
#include "picture/cutouts.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "support/measure.h"

static PictureLook picture_look(const View& view, const ElementRecord& element)
{
    PictureLook look;
    look.angle = geo_add_orientation(view, element.angle) % 360;
    look.mirrored = element.has_style(style_mirrored);
    look.whole_ink = element.kind == ElementKind::pdf417;
    if (element.has_style(style_transparent))
        look.transparent = element.transparent_color();
    if (element.is_picture() && element.has_style(style_cropped)) {
        const auto [x, y, width, height] = element.crop;
        look.part = RECT{x, y, x + width, y + height};
    }
    if (element.is_picture() && look.angle % 90 && element.pic_width > 0 && element.pic_height > 0)
        look.form = geo_get_unturned_picture_size(element);
    return look;
}

// Of a photo that shows a part of itself, at any angle
static UniqueRegion turned_region(const View& view, const ElementRecord& picture, const std::vector<SidePart>& outline,
                                  const RECT& place)
{
    const SIZE dots = geo_get_unturned_picture_size(picture);
    const double turn = geo_add_orientation(view, picture.angle) * std::numbers::pi / 180, cosine = std::cos(turn),
                 sine = std::sin(turn), scale = 1 / dots_per_unit / view.zoom;
    std::vector<POINT> points;
    for (const SidePart& point : outline) {
        const double x = scale * dots.cx * point.across, y = scale * dots.cy * point.down;
        points.push_back({std::lround((place.left + place.right) / 2.0 + x * cosine + y * sine),
                          std::lround((place.top + place.bottom) / 2.0 - x * sine + y * cosine)});
    }
    return UniqueRegion(CreatePolygonRgn(points.data(), static_cast<int>(points.size()), WINDING));
}

void draw_picture_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of)
{
    PictureLook look = picture_look(scene.view, element);
    RECT place = element.kind == ElementKind::pdf417 ? geo_get_barcode_place(scene, element)
                                                     : geo_get_element_view_box(scene, element);
    if (element.kind == ElementKind::db_picture && element.keeps_proportions() && element.size_kept) {
        look.form.reset();  // that is its frame's
        place = fitted(place, pic_rotated_size(element.bitmap, look.angle));
    }
    const SavedDc saved(dc);
    if (element.kind == ElementKind::picture)
        if (const std::vector<SidePart> outline = shape_picture_outline(element); !outline.empty())
            clip_to_region(dc, turned_region(scene.view, element, outline, place));
    draw_picture(dc, element.bitmap, place, look, ground_of);
}

static UniqueRegion cut_region(const Scene& scene, const ElementRecord& element)
{
    if (element.kind == ElementKind::polygon_picture) {
        const std::vector<POINT> points = geo_get_polygon_points(scene, element);
        return UniqueRegion(CreatePolygonRgn(points.data(), static_cast<int>(points.size()), WINDING));
    }
    const RECT box = geo_get_element_view_box(scene, element);
    return UniqueRegion(element.cut_shape == 1 ? CreateRectRgnIndirect(&box) : CreateEllipticRgnIndirect(&box));
}

void draw_clipped_picture_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of)
{
    if (element.has_state(state_not_printed) && element.kind == ElementKind::cut_picture)
        return;  // these are hidden on the screen as well
    UniqueRegion region = cut_region(scene, element);
    if (!region)
        return;
    const SavedDc saved(dc);
    clip_to_region(dc, std::move(region));
    draw_picture(dc, element.bitmap, geo_get_uncut_picture_box(scene, element), picture_look(scene.view, element),
                 ground_of);
}

void draw_barcode_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    if (const auto symbol = bc_element_symbol(element))
        bc_draw_symbol(dc, *symbol, geo_get_barcode_place(scene, element),
                       geo_add_orientation(scene.view, element.angle) % 360, element.has_style(style_mirrored));
}
