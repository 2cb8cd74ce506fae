#include "barcode/barcode_size.h"

#include <algorithm>
#include <cmath>

#include "barcode/barcode_element.h"
#include "kits/pdf417/pdf417.h"
#include "support/measure.h"

WhiteBeside bc_white_beside(const BarSymbol& symbol, int wanted_modules)
{
    if (!symbol.rings.empty())
        return {};
    const auto [first, last] = bc_span_of_bars(symbol);
    return {std::max(wanted_modules - first, 0.0), std::max(wanted_modules - (symbol.width - last), 0.0)};
}

WhiteBeside bc_white_beside(const ElementRecord& element)
{
    if (element.kind == ElementKind::pdf417)
        return {usual_pdf417_white, usual_pdf417_white};
    const auto symbol = bc_element_symbol(element);
    if (!symbol)
        return {};
    const auto [before, behind] = bc_white_beside(*symbol, usual_white_modules);
    const double module = element.box_width / symbol->width;
    return element.has_style(style_mirrored) ? WhiteBeside{behind * module, before * module}
                                             : WhiteBeside{before * module, behind * module};
}

double bc_natural_bar(const ElementRecord& element)
{
    const auto symbology = bc_element_symbology(element);
    return symbology ? mm_to_units(bc_row(*symbology).bar_mm) : 1;
}

static bool size(ElementRecord& element, SIZE room, double bar_units, double row_units, bool may_shrink)
{
    constexpr int edge = 3;
    const auto symbol = bc_element_symbol(element);
    if (!symbol)
        return false;
    const auto [before, behind] = bc_white_beside(*symbol, usual_white_modules);
    const double share = symbol->width / (symbol->width + before + behind);  // of the room, the rest stays white
    const SIZE largest = {std::max(rounded(std::min(room.cx * share, double(room.cx - edge))), 1),
                          std::max<LONG>(room.cy - edge, 1)};
    SIZE size = {rounded(symbol->width * bar_units), rounded(symbol->height * row_units)};
    if (!may_shrink && (size.cx > largest.cx || size.cy > largest.cy))
        return false;
    size = {std::min(size.cx, largest.cx), std::min(size.cy, largest.cy)};
    if (!symbol->rings.empty())  // they stay round
        size.cx = size.cy = std::min(size.cx, size.cy);
    element.box_width = size.cx, element.box_height = size.cy;
    element.size_kept = 1;
    return true;
}

bool bc_size_element(ElementRecord& element, SIZE room, double magnification)
{
    const double factor = magnification > 0 ? magnification : 1;
    return size(element, room, bc_natural_bar(element) * factor, factor, magnification <= 0);
}

void bc_size_by_bar(ElementRecord& element, SIZE room, double bar_units) { size(element, room, bar_units, 1, true); }

double bc_magnification_for_cd(const ElementRecord& circular)
{
    const auto symbol = bc_element_symbol(circular);
    const double cd_size = circular.barcode_data().size() > 4 ? 142 : 170;
    return symbol ? cd_size / symbol->width : 0;
}

// ---- In label files

static void change_white(ElementRecord& element, double modules, double wanted_modules)
{
    const int width = std::min(rounded(element.box_width * wanted_modules / modules), INT16_MAX);
    const int narrower = element.box_width - width;
    element.box_width = width;
    const bool begins_at_far_end = (element.angle == 90 || element.angle == 180) != element.has_style(style_mirrored);
    if (begins_at_far_end)
        (element.runs_upright() ? element.top : element.left) += narrower;
}

void bc_change_to_file_box(ElementRecord& element)
{
    if (const auto symbol = bc_element_symbol(element); symbol && symbol->white_in_files != 0)
        change_white(element, symbol->width, symbol->width + symbol->white_in_files);
}

void bc_change_from_file_box(ElementRecord& element)
{
    if (const auto symbol = bc_element_symbol(element); symbol && symbol->white_in_files != 0)
        change_white(element, symbol->width + symbol->white_in_files, symbol->width);
}

// ---- For readers

static std::optional<double> narrowest_bar_units(const ElementRecord& element)
{
    if (element.kind == ElementKind::pdf417 && element.bitmap) {
        const double dots = element.runs_upright() ? element.box_height : element.box_width;
        return pdf417_module_px * dots / element.bitmap.width() / dots_per_unit;
    }
    const auto symbol = bc_element_symbol(element);
    constexpr double rounding = 0.5;  // sizes are whole units
    return symbol ? std::optional((element.box_width + rounding) / symbol->width) : std::nullopt;
}

bool bc_has_narrow_bars(const ElementRecord& element)
{
    const auto bar = narrowest_bar_units(element);
    const auto symbology = bc_element_symbology(element);
    return bar && units_to_mm(*bar) < (symbology ? bc_row(*symbology).narrowest_mm : least_bar_mm);
}
