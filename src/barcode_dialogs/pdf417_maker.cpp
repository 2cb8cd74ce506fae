#include "barcode_dialogs/pdf417_maker.h"

#include "barcode_dialogs/barcode_maker.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"

bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place)
{
    auto element = bc_build_pdf417(request, in_place ? g_open.document.elements()[*in_place] : ElementRecord());
    if (!element) {
        ui_message(owner, txt::fehler_beim_erzeugen_des_pdf_417, "PDF 417", MB_OK | MB_ICONWARNING);
        return false;
    }
    if (!in_place)
        canvas_place_new_element(*element);
    element->right = element->left + element->box_width;
    element->bottom = element->top + element->box_height;
    return bc_put_element(owner, std::move(*element), in_place);
}
