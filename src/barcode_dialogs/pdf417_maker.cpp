#include "barcode_dialogs/pdf417_maker.h"

#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"

static constexpr int margin_dots = 100;  // of the label that stays free

static bool fits(const View& view, const ElementRecord& element)
{
    auto room = [](int units) { return static_cast<int>(units * dots_per_unit) - margin_dots; };
    return element.box_width <= room(view.label_width()) && element.box_height <= room(view.label_height());
}

static void take_picture(ElementRecord& element, const Dib& picture)
{
    element.bitmap = picture;
    element.color = picture.bits_per_pixel();
    element.ref_a = element.pic_width = element.box_width = static_cast<int16_t>(picture.width());
    element.ref_b = element.pic_height = element.box_height = static_cast<int16_t>(picture.height());
    if (element.angle % 180 != 0)  // the box is the one on the label
        std::swap(element.box_width, element.box_height);
    element.size_kept = 1;
}

bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place)
{
    const Dib picture = bc_draw_pdf417(request);
    if (!picture) {
        ui_message(owner, txt::fehler_beim_erzeugen_des_pdf_417, "PDF 417", MB_OK | MB_ICONWARNING);
        return false;
    }
    const Scene scene = g_open.scene();
    ElementRecord element = in_place ? g_open.document.elements()[*in_place] : ElementRecord();
    element.kind = ElementKind::pdf417;
    element.text = "PDF 417";
    element.memo = request.text;
    element.style_flags = request.is_file ? 0 : style_pdf417_text;
    element.strike_out = static_cast<uint8_t>(request.rows);
    element.italic = static_cast<uint8_t>(request.columns);
    element.underline = request.binary;
    take_picture(element, picture);
    if (!in_place) {
        const WorkArea& area = scene.document.work_area();
        element.left = area.defined ? area.x : int16_t{0}, element.top = area.defined ? area.y : int16_t{0};
        geo_place_rotated(scene, element);
    }
    if (!fits(scene.view, element)) {
        ui_error(owner, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    element.right = static_cast<int16_t>(element.left + element.box_width);
    element.bottom = static_cast<int16_t>(element.top + element.box_height);
    if (!in_place)
        return canvas_insert_element(std::move(element));
    canvas_change_element(*in_place, std::move(element));
    return true;
}
