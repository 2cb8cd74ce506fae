#include "barcode/pdf417_element.h"

#include "kits/pdf417/pdf417.h"
#include "support/files.h"

Pdf417Request bc_pdf417_request_of(const ElementRecord& element)
{
    return {.text = element.memo,
            .is_file = !element.has_style(style_pdf417_text),
            .rows = element.pdf417_rows(),
            .columns = element.pdf417_columns(),
            .binary = element.is_binary_pdf417()};
}

static Dib draw(const Pdf417Request& request)
{
    const Pdf417Shape shape = {request.rows, request.columns, request.binary};
    if (!request.is_file)
        return pdf417_encode(request.text, shape);
    const auto file = read_file(request.text, longest_pdf417_data);
    return file ? pdf417_encode({reinterpret_cast<const char*>(file->data()), file->size()}, shape) : Dib();
}

Dib bc_render_pdf417_element(const ElementRecord& element) { return draw(bc_pdf417_request_of(element)); }

std::optional<ElementRecord> bc_build_pdf417(const Pdf417Request& request, ElementRecord element)
{
    const bool is_kept_whole = request.text.size() < max_pdf417_length;  // by the label's file
    const Dib picture = is_kept_whole ? draw(request) : Dib();
    if (!picture)
        return std::nullopt;
    if (element.kind != ElementKind::db_field || element.box_width == 0) {
        element.box_width = picture.width();
        element.box_height = picture.height();
    }
    if (element.runs_upright())  // the box is the one on the label
        std::swap(element.box_width, element.box_height);
    element.size_kept = 1;
    if (element.kind != ElementKind::pdf417)
        element.style_flags &= style_mirrored;  // it stays as the others on a mirrored label
    element.kind = ElementKind::pdf417;
    element.text = "PDF 417";
    element.memo = request.text;
    element.set_style(style_pdf417_text, !request.is_file);
    element.set_pdf417_shape(request.rows, request.columns, request.binary);
    element.pic_width = picture.width(), element.pic_height = picture.height();
    element.set_picture(picture);
    return element;
}
