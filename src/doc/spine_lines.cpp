#include "doc/spine_lines.h"

#include <algorithm>
#include <string_view>

// Lines across the long side of the label, or parts of lines along it
struct SpineProduct {
    std::string_view code;
    int variant;
    double first_mm, distance_mm;
    bool along;
};
static constexpr SpineProduct products[] = {
    {"bP", 4, 71, 29, false}, {"Tw", 4, 71, 29, false}, {"bQ", 4, 71, 29, false}, {"Tx", 4, 71, 29, false},
    {"T1", 4, 71, 29, false}, {"T2", 4, 71, 29, false}, {"bR", 6, 69, 25, false}, {"bS", 6, 69, 25, false},
    {"bT", 2, 20, 20, true},  {"bU", 1, 0, 0, true},
};

static const SpineProduct* product_of(const FormatCode& code)
{
    const auto product = std::ranges::find(products, std::string_view(code), &SpineProduct::code);
    return product == std::end(products) ? nullptr : product;
}

// How many strips the sheet has: some products fix it, the others follow the document (-1 = no lines).
static int strip_count(const FormatCode& code, int variant)
{
    const SpineProduct* product = product_of(code);
    return product && variant != -1 ? product->variant : variant;
}

std::vector<SpineLine> doc_spine_lines(const FormatCode& code, int variant, double width_mm, double height_mm)
{
    constexpr double inset_mm = 10, overhang_mm = 2;
    constexpr double segments[][2] = {{66.5, 120.5}, {158.5, 263.5}};

    const bool lies = width_mm >= height_mm;
    const double long_mm = std::max(width_mm, height_mm), short_mm = std::min(width_mm, height_mm);
    const SpineProduct* product = product_of(code);
    const int count = strip_count(code, variant);

    std::vector<SpineLine> lines;
    auto add = [&](double along, double along_to, double across, double across_to) {
        if (lies)
            lines.push_back({along, across, along_to, across_to});
        else
            lines.push_back({across, along, across_to, along_to});
    };
    if (product && product->along) {
        for (const auto& [from, to] : segments)
            for (int strip = 0; strip < count; ++strip) {
                const double across = count == 1 ? short_mm / 2 : product->first_mm + strip * product->distance_mm;
                add(from, std::min(to, long_mm), across, across);
            }
        return lines;
    }
    const double first = product ? product->first_mm : 70, usual_distance = count == 6 ? 20 : 30;
    const double distance = product ? product->distance_mm : usual_distance;
    const double begin = product ? -overhang_mm : inset_mm;
    for (int strip = 0; strip < count && first + strip * distance < long_mm; ++strip)
        add(first + strip * distance, first + strip * distance, begin, short_mm - begin);
    return lines;
}

std::vector<SpineLine> doc_spine_lines(const Document& document)
{
    const SheetFormat& format = document.format;
    const double left = format.surface_margin_x / 2, top = format.surface_margin_y / 2;
    std::vector<SpineLine> lines =
        doc_spine_lines(format.code, document.guide_variant, format.label_width, format.label_height);
    for (SpineLine& line : lines)
        line = {line.x1 + left, line.y1 + top, line.x2 + left, line.y2 + top};
    return lines;
}
