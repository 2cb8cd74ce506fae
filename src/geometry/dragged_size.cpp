#include "geometry/dragged_size.h"

#include <algorithm>
#include <cmath>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_transform.h"
#include "support/gdi.h"
#include "support/measure.h"

// The smaller factor counts. Who drags nearly straight to the side or down means that direction alone.
static double corner_factor(POINT way, double across, double down)
{
    constexpr double straight = 1.0 / 15, slanted = 1.0 / 6;
    const double right = std::abs(way.x), up = std::abs(way.y);
    const double slope = std::min(right, up) / std::max({right, up, 1.0});
    return std::lerp(right > up ? across : down, std::min(across, down),
                     std::clamp((slope - straight) / (slanted - straight), 0.0, 1.0));
}

RECT geo_drag_box(const RECT& box, BoxSide side, POINT way, SIZE smallest, std::optional<double> ratio)
{
    const int width = width_of(box), height = height_of(box);
    int new_width = std::max<int>(width + side.x * way.x, smallest.cx);
    int new_height = std::max<int>(height + side.y * way.y, smallest.cy);
    if (ratio && side.x != 0 && side.y != 0 && width > 0 && height > 0) {
        if (way.x == 0 && way.y == 0)
            return box;
        const double least = std::max<double>(smallest.cx, smallest.cy * *ratio) / width;
        const double factor =
            std::max(corner_factor(way, new_width / double(width), new_height / double(height)), least);
        new_width = nearest(width * factor), new_height = nearest(width * factor / *ratio);
    }
    RECT dragged = {box.left, box.top, box.left + new_width, box.top + new_height};
    OffsetRect(&dragged, side.x < 0 ? width - new_width : 0, side.y < 0 ? height - new_height : 0);
    return dragged;
}

// How much wider than its pixels a picture is shown
static double stretch_of(const Scene& scene, const ElementRecord& picture)
{
    const SIZE shown = picture.has_style(style_cropped) ? SIZE{picture.crop[2], picture.crop[3]}
                                                        : SIZE{picture.bitmap.width(), picture.bitmap.height()};
    const SIZE pixels = pic_rotated_size(shown, geo_add_orientation(scene.view, picture.angle) % 360);
    const RECT place =
        picture.is_cut_picture() ? geo_get_uncut_picture_box(scene, picture) : geo_get_element_view_box(scene, picture);
    if (pixels.cx < 1 || pixels.cy < 1 || width_of(place) < 1 || height_of(place) < 1)
        return 1;
    return width_of(place) / double(height_of(place)) * pixels.cy / pixels.cx;
}

std::optional<double> geo_kept_ratio(const Scene& scene, const ElementRecord& element)
{
    const RECT box = geo_get_element_view_box(scene, element);
    const int width = width_of(box), height = height_of(box);
    const bool keeps =
        element.has_picture() || element.is_barcode() || element.kind == ElementKind::db_field || element.is_edit_box();
    if (!keeps || width < 1 || height < 1)
        return std::nullopt;
    const double ratio = width / double(height);
    const bool is_photo = element.kind == ElementKind::picture || element.is_cut_picture();
    if (!is_photo || !element.bitmap || element.angle % 90 != 0)
        return ratio;
    constexpr double rounding_px = 3;  // of one drag; taken for the user's wish, it would add up from drag to drag
    const double stretch = stretch_of(scene, element);
    return std::min(width, height) * std::abs(stretch - 1) <= rounding_px ? ratio / stretch : ratio;
}

static SIZE smallest_barcode(const ElementRecord& barcode)  // label units
{
    const bool has_addon = !barcode.addon().empty();
    return {20, !barcode.shows_barcode_text() ? 20 : has_addon ? 55 : 25};
}

// Beside the caption, or round the text that is to be replaced when the form is filled in
static int smallest_edit_box_px(const Scene& scene, const ElementRecord& box)
{
    constexpr int beside_caption = 40, beside_text = 18, empty = 20;
    if (box.has_style(style_framed))
        return geo_get_caption_size(scene, box).cx + cut(beside_caption / scene.view.zoom);
    return box.kind == ElementKind::edit_box ? text_measure_main_text(scene, box).cx + beside_text
                                             : cut(empty / scene.view.zoom);
}

SIZE geo_smallest_size(const Scene& scene, const ElementRecord& element)
{
    const auto px = [&](int units) { return cut(std::ceil(units / scene.view.zoom)); };
    if (element.is_edit_box())
        return {smallest_edit_box_px(scene, element), px(20)};
    if (element.is_barcode()) {
        const SIZE size = smallest_barcode(element);
        const bool lies = geo_add_orientation(scene.view, element.angle) % 180 == 0;
        return lies ? SIZE{px(size.cx), px(size.cy)} : SIZE{px(size.cy), px(size.cx)};
    }
    const int least = element.kind == ElementKind::polygon_picture ? 1 : 10;
    return {px(least), px(least)};
}
