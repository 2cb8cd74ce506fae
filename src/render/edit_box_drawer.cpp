#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "render/element_box.h"
#include "render/element_size.h"
#include "render/fitted.h"
#include "render/orientation.h"
#include "render/text_line.h"
#include "text/text_metrics.h"

static void draw_frame(HDC dc, const std::array<POINT, 4>& frame)
{
    const Selected pen(dc, GetStockObject(BLACK_PEN)), brush(dc, GetStockObject(WHITE_BRUSH));
    const POINT border[] = {frame[0], frame[1], frame[3], frame[2]};
    Polygon(dc, border, 4);
}

// What a record has put into a database edit box: a picture keeps its proportions, a barcode fills the box.
static void draw_content(HDC dc, const View& view, const ElementRecord& element, const RECT& box, bool is_picture)
{
    const int angle = geo_add_orientation(view, element.angle) % 360;
    const RECT place = is_picture ? fitted(box, pic_rotated_size(element.bitmap, angle)) : box;
    draw_picture(dc, element.bitmap, place, {.angle = angle});
}

void draw_editbox_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    const View& view = scene.view;
    const auto frame = geo_get_edit_frame(scene, element);
    const TextPen pen(dc, view, element);
    if (element.has_style(style_framed) && !view.filled_in_only) {
        const POINT start = geo_get_text_outline(scene, element)[0];
        TextOutA(dc, start.x, start.y, element.source.c_str(), static_cast<int>(element.source.size()));
    }

    const bool is_picture = geo_holds_record_picture(element);
    if (element.kind == ElementKind::db_edit_box && element.bitmap) {
        const RECT box = {std::min(frame[0].x, frame[3].x), std::min(frame[0].y, frame[3].y),
                          std::max(frame[0].x, frame[3].x), std::max(frame[0].y, frame[3].y)};
        return draw_content(dc, view, element, box, is_picture);
    }
    if (view.target == View::screen)
        draw_frame(dc, frame);
    if (is_picture)
        return;
    if (element.has_state(state_opaque_text))
        fill_corners(dc, frame, element.color2);
    const POINT border[] = {frame[0], frame[1], frame[3], frame[2]};
    clip_to_region(dc, UniqueRegion(CreatePolygonRgn(border, 4, WINDING)));
    draw_text_run(dc, view, element, geo_get_edit_text_start(scene, element), element.text,
                  text_char_advances(element));
}
