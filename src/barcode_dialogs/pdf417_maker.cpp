#include "barcode_dialogs/pdf417_maker.h"

#include "barcode_dialogs/barcode_maker.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/element_size.h"
#include "geometry/turning.h"
#include "strings_main.h"
#include "support/message.h"

// Whoever has made a symbol larger or smaller gets the changed one so, too.
static void keep_enlargement(const ElementRecord& before, ElementRecord& element)
{
    if (!before.bitmap)
        return;
    const SIZE size = geo_get_unturned_picture_size(before);
    geo_set_picture_size(element, {MulDiv(element.bitmap.width(), size.cx, before.bitmap.width()),
                                   MulDiv(element.bitmap.height(), size.cy, before.bitmap.height())});
}

bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place)
{
    const ElementRecord before = in_place ? g_open.document.elements()[*in_place] : ElementRecord();
    auto element = bc_build_pdf417(request, before);
    if (!element) {
        ui_message(owner, txt::fehler_beim_erzeugen_des_pdf_417, "PDF 417", MB_OK | MB_ICONWARNING);
        return false;
    }
    if (in_place)
        keep_enlargement(before, *element);
    else
        canvas_place_new_element(*element);
    element->right = element->left + element->box_width;
    element->bottom = element->top + element->box_height;
    return bc_put_element(owner, std::move(*element), in_place);
}
