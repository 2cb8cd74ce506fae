#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/fitted.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_transform.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "render/text_line.h"
#include "support/measure.h"
#include "text/text_metrics.h"

// A pixel before the text, which would touch it otherwise
static void draw_frame(HDC dc, POINT start, SIZE size, int angle)
{
    const Selected pen(dc, GetStockObject(BLACK_PEN)), brush(dc, GetStockObject(WHITE_BRUSH));
    const POINT corner = geo_get_turned_corners(start, {-1, -1}, angle)[3];
    const auto frame = geo_get_turned_corners(corner, {size.cx + 1, size.cy}, angle);
    const POINT border[] = {frame[0], frame[1], frame[3], frame[2]};
    Polygon(dc, border, 4);
}

// What a record has put into a database edit box: a picture keeps its proportions, a barcode fills the box.
static void draw_content(HDC dc, const View& view, const ElementRecord& element, const RECT& box, bool is_picture,
                         const GroundOf& ground_of)
{
    const int angle = geo_add_orientation(view, element.angle) % 360;
    const RECT place = is_picture ? fitted(box, pic_rotated_size(element.bitmap, angle)) : box;
    draw_picture(dc, element.bitmap, place, {.angle = angle, .whole_ink = !is_picture}, ground_of);
}

static void draw_text_ground(HDC dc, const ElementRecord& element, POINT start, SIZE text, int angle)
{
    if (element.has_state(state_opaque_text))
        fill_corners(dc, geo_get_turned_corners(start, text, angle), element.ground_color());
}

void draw_editbox_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of)
{
    const View& view = scene.view;
    const int angle = geo_add_orientation(view, element.angle);
    const auto frame = geo_get_edit_frame(scene, element);
    const TextPen pen(dc, view, element);
    if (element.has_style(style_framed) && !view.filled_in_only) {
        const POINT start = geo_get_text_outline(scene, element)[0];
        draw_text_ground(dc, element, start, text_measure_source_text(scene, element), angle);
        const FontMetrics& font = text_select_element_font(element);
        std::vector<int> advances;
        for (const char character : element.column_name())
            advances.push_back(font.width(character));
        write_plain(dc, view, element,
                    [&] { draw_text_run(dc, view, element, start, element.column_name(), advances); });
    }

    const bool is_picture = geo_holds_record_picture(element);
    if (element.kind == ElementKind::db_edit_box && element.bitmap) {
        const RECT box = {std::min(frame[0].x, frame[3].x), std::min(frame[0].y, frame[3].y),
                          std::max(frame[0].x, frame[3].x), std::max(frame[0].y, frame[3].y)};
        return draw_content(dc, view, element, box, is_picture, ground_of);
    }
    if (view.target == View::screen)
        draw_frame(dc, frame[0], {cut(element.box_width / view.zoom), cut(element.box_height / view.zoom)}, angle);
    if (is_picture || element.text.empty())
        return;
    const POINT border[] = {frame[0], frame[1], frame[3], frame[2]};
    clip_to_region(dc, UniqueRegion(CreatePolygonRgn(border, 4, WINDING)));
    const POINT start = geo_get_edit_text_start(scene, element);
    draw_text_ground(dc, element, start, text_measure_main_text(scene, element), angle);
    write_plain(dc, view, element,
                [&] { draw_text_run(dc, view, element, start, element.text, text_char_advances(element)); });
}
