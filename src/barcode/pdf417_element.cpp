#include "barcode/pdf417_element.h"

#include "kits/pdf417/pdf417.h"
#include "support/files.h"

Pdf417Request bc_pdf417_request_of(const ElementRecord& element)
{
    return {.text = element.memo,
            .is_file = !element.has_style(style_pdf417_text),
            .rows = element.strike_out,
            .columns = element.italic,
            .binary = element.underline != 0};
}

Dib bc_draw_pdf417(const Pdf417Request& request)
{
    const Pdf417Shape shape = {request.rows, request.columns, request.binary};
    if (!request.is_file)
        return pdf417_encode(request.text, shape);
    const auto file = read_file(request.text, longest_pdf417_data);
    return file ? pdf417_encode({reinterpret_cast<const char*>(file->data()), file->size()}, shape) : Dib();
}

Dib bc_render_pdf417_element(const ElementRecord& element) { return bc_draw_pdf417(bc_pdf417_request_of(element)); }
