#include "barcode_dialogs/pdf417_maker.h"

#include "barcode_dialogs/barcode_maker.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"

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
    const bool is_kept_whole = request.text.size() < max_pdf417_length;  // by the label's file
    const Dib picture = is_kept_whole ? bc_draw_pdf417(request) : Dib();
    if (!picture) {
        ui_message(owner, txt::fehler_beim_erzeugen_des_pdf_417, "PDF 417", MB_OK | MB_ICONWARNING);
        return false;
    }
    ElementRecord element = in_place ? g_open.document.elements()[*in_place] : ElementRecord();
    element.kind = ElementKind::pdf417;
    element.text = "PDF 417";
    element.memo = request.text;
    element.set_style(style_pdf417_text, !request.is_file);
    element.strike_out = static_cast<uint8_t>(request.rows);
    element.italic = static_cast<uint8_t>(request.columns);
    element.underline = request.binary;
    take_picture(element, picture);
    if (!in_place)
        canvas_place_new_element(element);
    element.right = static_cast<int16_t>(element.left + element.box_width);
    element.bottom = static_cast<int16_t>(element.top + element.box_height);
    return bc_put_element(owner, std::move(element), in_place);
}
