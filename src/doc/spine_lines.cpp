#include "doc/spine_lines.h"

#include <algorithm>

#include "formats/product.h"

std::vector<SpineLine> doc_spine_lines(const FormatCode& code, int variant, double width_mm, double height_mm)
{
    constexpr double inset_mm = 10, overhang_mm = 2;
    constexpr double segments[][2] = {{66.5, 120.5}, {158.5, 263.5}};

    const bool lies = width_mm >= height_mm;
    const double long_mm = std::max(width_mm, height_mm), short_mm = std::min(width_mm, height_mm);
    const SpineStrips& strips = fmt_product(code).strips;  // some products fix them, the others follow the document
    const bool is_fixed = strips.count > 0;
    const int count = is_fixed && variant != -1 ? strips.count : variant;  // -1 = no lines

    std::vector<SpineLine> lines;
    auto add = [&](double along, double along_to, double across, double across_to) {
        if (lies)
            lines.push_back({along, across, along_to, across_to});
        else
            lines.push_back({across, along, across_to, along_to});
    };
    if (strips.along) {
        for (const auto& [from, to] : segments)
            for (int strip = 0; strip < count; ++strip) {
                const double across = count == 1 ? short_mm / 2 : strips.first + strip * strips.distance;
                add(from, std::min(to, long_mm), across, across);
            }
        return lines;
    }
    const double first = is_fixed ? strips.first : 70, usual_distance = count == 6 ? 20 : 30;
    const double distance = is_fixed ? strips.distance : usual_distance;
    const double begin = is_fixed ? -overhang_mm : inset_mm;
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
