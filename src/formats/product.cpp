#include "formats/product.h"

#include <algorithm>

#include "strings_main.h"

struct ShapeMarks {
    int shape_code;
    std::span<const GuideMark> marks;
};

#include "products.inc"

std::span<const Product> fmt_products() { return products; }

const Product& fmt_product(const FormatCode& code)
{
    static constexpr Product plain;
    const auto product = std::ranges::lower_bound(products, std::string_view(code), {}, &Product::code);
    return product != std::end(products) && product->code == code ? *product : plain;
}

const OldCode* fmt_old_code(const FormatCode& code, int doc_kind)
{
    const auto old = std::ranges::find_if(old_codes, [&](const OldCode& old) {
        return old.old_code == code && (old.doc_kind == doc_kind || old.doc_kind == -1);
    });
    return old == std::end(old_codes) ? nullptr : old;
}

std::span<const GuideMark> fmt_marks_of_shape(int shape_code)
{
    const auto shape = std::ranges::find(marks_by_shape, shape_code, &ShapeMarks::shape_code);
    return shape == std::end(marks_by_shape) ? std::span<const GuideMark>() : shape->marks;
}
