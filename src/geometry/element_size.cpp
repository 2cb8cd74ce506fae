#include "geometry/element_size.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "barcode/special_fields.h"
#include "kits/imaging/dib_transform.h"
#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "support/measure.h"
#include "text/text_metrics.h"

int geo_get_font_height(const View& view, const ElementRecord& element)
{
    const double height = element.letter_height() / dots_per_unit / view.zoom;
    const int whole = view.target == View::printer ? -rounded(-height) : cut(height);
    return whole ? whole : -1;
}

// Measured finer than it is drawn, so that heights of small letters do not jump from zoom to zoom
static int straight_height(const View& view, const ElementRecord& element)
{
    const int height = cut(element.letter_height() / view.zoom);
    return cut(text_font_metrics(text_element_font(element, height ? height : -1)).cell_height / dots_per_unit);
}

int geo_sum_char_advances(const Scene& scene, const ElementRecord& element, int count)
{
    const std::vector<int> advances = text_char_advances(element);
    int width = 0;
    for (int i = 0; i < count && i < static_cast<int>(advances.size()); ++i)
        width += advances[i];
    return cut(cut(width / dots_per_unit) / scene.view.zoom);
}

int geo_measure_char_advances(const Scene& scene, const ElementRecord& element)
{
    int width = 0;
    for (const int advance : text_char_advances(element))
        width += advance;
    return cut(width / dots_per_unit * (1 / scene.view.zoom));
}

static int straight_width(const Scene& scene, const ElementRecord& element)
{
    return geo_sum_char_advances(scene, element, max_text_length);
}

ArcSize geo_get_arc_size(const Scene& scene, const ElementRecord& element)
{
    const int units = element.arc_extra ? element.arc_extra : element.arc_radius;
    const int radius = units ? cut(units / scene.view.zoom)
                             : cut(straight_width(scene, element) / std::numbers::pi);  // the text fills half a circle
    return {radius, straight_height(scene.view, element)};
}

static SIZE text_size(const Scene& scene, const ElementRecord& element)
{
    if (element.arc_amount == 0)
        return {straight_width(scene, element), straight_height(scene.view, element)};
    const ArcSize arc = geo_get_arc_size(scene, element);
    const int diameter = 2 * (arc.radius + arc.height);
    return {diameter, diameter};
}

static SIZE text_extent(const View& view, const ElementRecord& element, const std::string& text)
{
    const FontMetrics& font = text_select_element_font(element);
    int width = 0;
    for (const char character : text.empty() ? std::string("Äj") : text)
        width += font.width(character);
    const auto px = [&](int dots) { return rounded(dots / dots_per_unit / view.zoom); };
    return {px(width), px(font.cell_height)};
}

SIZE text_measure_main_text(const Scene& scene, const ElementRecord& element)
{
    return text_extent(scene.view, element, element.text);
}

SIZE text_measure_source_text(const Scene& scene, const ElementRecord& element)
{
    return text_extent(scene.view, element, element.column_name());
}

SIZE geo_get_caption_size(const Scene& scene, const ElementRecord& element)
{
    if (!element.is_edit_box() || !element.has_style(style_framed))
        return {0, 0};
    const SIZE caption = text_measure_source_text(scene, element);
    return {caption.cx + cut(8 / scene.view.zoom), caption.cy};
}

bool geo_holds_record_picture(const ElementRecord& element)
{
    return element.kind == ElementKind::db_edit_box && dbs_is_picture_field(element.column_name());
}

static int dots_to_px(int dots, const View& view) { return cut(cut(dots / view.zoom) / dots_per_unit); }

static int shape_extent_px(const ElementRecord& element, int extent, const View& view)
{
    const int grown = view.zoom < 0.5 && element.pen_width() > 3 ? extent + 1 : extent;
    return rounded(grown * (1 / view.zoom));
}

bool geo_is_special_field(const Document& document, const ElementRecord& element)
{
    return element.kind == ElementKind::db_field && dbs_special_field(document.database.field_name(element.db_table));
}

static SIZE field_size(const Scene& scene, const ElementRecord& element)
{
    const View& view = scene.view;
    const std::string name = scene.document.database.field_name(element.db_table);
    const auto px = [&](int units) { return cut(units / view.zoom); };
    SIZE size = text_size(scene, element);
    if (dbs_is_picture_field(name)) {
        if (element.box_width)
            size.cx = dots_to_px(element.box_width, view);
        if (element.box_height)
            size.cy = dots_to_px(element.box_height, view);
        return size;
    }
    const auto barcode = dbs_barcode_of_field(name);
    if (!barcode)
        return size;
    if (element.box_height > 0)
        return {px(element.box_width), px(element.box_height)};
    const auto any = bc_encode(*barcode, std::string(bc_row(*barcode).digits, '0'), {});
    return any ? SIZE{px(cut(any->width)), px(cut(any->height))} : SIZE{size.cx, px(44)};
}

// A side of the box that the element keeps
static int box_side_px(const View& view, const ElementRecord& element, int side)
{
    switch (element.kind) {
    case ElementKind::old_picture:
    case ElementKind::pdf417:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
    case ElementKind::memo:
        return dots_to_px(side, view);
    case ElementKind::shape:
        return shape_extent_px(element, side, view);
    case ElementKind::cut_picture:
    case ElementKind::polygon:
    case ElementKind::polygon_picture:
    case ElementKind::text_shape:
        return rounded(side / view.zoom);
    case ElementKind::text:
    case ElementKind::barcode:
    case ElementKind::db_field:
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
    case ElementKind::running_number:
    case ElementKind::register_series:
    case ElementKind::year:
    case ElementKind::month_series:
    case ElementKind::text_box:
        break;
    }
    return cut(side / view.zoom);
}

SIZE geo_get_element_size(const Scene& scene, const ElementRecord& element)
{
    if (element.is_plain_text())
        return text_size(scene, element);
    if (element.kind == ElementKind::db_field)
        return field_size(scene, element);
    SIZE size = {box_side_px(scene.view, element, element.box_width),
                 box_side_px(scene.view, element, element.box_height)};
    if (element.kind == ElementKind::text_box)
        size.cx = rounded(element.box_width / scene.view.zoom);
    if (element.is_edit_box())
        size.cx += geo_get_caption_size(scene, element).cx + 3;
    return size;
}

static SIZE turned(SIZE size, int angle)
{
    if (angle % 90 == 0)
        return angle % 180 == 0 ? size : SIZE{size.cy, size.cx};
    const double turn = angle * std::numbers::pi / 180, cosine = std::abs(std::cos(turn)),
                 sine = std::abs(std::sin(turn));
    return {rounded(size.cx * cosine + size.cy * sine), rounded(size.cx * sine + size.cy * cosine)};
}

SIZE geo_get_label_size(const ElementRecord& element)
{
    if (element.is_picture()) {
        const bool has_box = element.size_kept || !element.bitmap;
        const SIZE dots = has_box ? SIZE{element.box_width, element.box_height}  // else its pixels are dots
                                  : pic_rotated_size(element.bitmap, element.angle);
        return {cut(dots.cx / dots_per_unit), cut(dots.cy / dots_per_unit)};
    }
    const bool has_points = element.kind == ElementKind::polygon || element.kind == ElementKind::polygon_picture;
    if (!has_points)
        return turned({element.box_width, element.box_height}, element.angle);
    return element.points ? turned(shape_points_extent(*element.points), element.angle) : SIZE{0, 0};
}

SIZE geo_get_unturned_picture_size(const ElementRecord& picture)
{
    if (!picture.size_kept)
        return {picture.bitmap.width(), picture.bitmap.height()};
    // Only for slanted ones: scaling rounds it otherwise than the box, which is what is seen.
    if (picture.angle % 90 != 0 && picture.pic_width != 0)
        return {picture.pic_width, picture.pic_height};
    return pic_size_in_box(picture);
}
