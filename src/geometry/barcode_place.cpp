#include "geometry/barcode_place.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/barcode_size.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "kits/pdf417/pdf417.h"

// Begin and end are those of a side of the box.
static void use_whole_dots(LONG& begin, LONG& end, double modules, WhiteBeside white, LONG label)
{
    const LONG length = end - begin;
    double dots = std::round(length / modules);
    if (dots * (white.before + modules + white.behind) > std::max(length, label))
        dots = std::floor(length / modules);
    if (dots < 1)
        return;
    const LONG whole = std::lround(dots * modules);
    const LONG first = std::min(begin, std::lround(dots * white.before)),
               last = std::max(end, label - std::lround(dots * white.behind)) - whole;
    begin = first < last ? std::clamp(begin + (length - whole) / 2, first, last) : (first + last) / 2;
    end = begin + whole;
}

static int seen_angle(const Scene& scene, const ElementRecord& element)
{
    return geo_add_orientation(scene.view, element.angle) % 360;
}

static RECT place_of_bars(const Scene& scene, const ElementRecord& barcode, const BarSymbol& symbol)
{
    RECT place = geo_get_element_view_box(scene, barcode);
    if (scene.view.target != View::printer || !symbol.rings.empty())
        return place;
    const int angle = seen_angle(scene, barcode);
    WhiteBeside white = bc_white_beside(symbol, least_white_modules);
    if ((angle == 90 || angle == 180) != barcode.has_style(style_mirrored))  // it begins at the far end
        std::swap(white.before, white.behind);
    if (angle % 180 == 0)
        use_whole_dots(place.left, place.right, symbol.width, white, scene.view.shown_width_px());
    else
        use_whole_dots(place.top, place.bottom, symbol.width, white, scene.view.shown_height_px());
    return place;
}

static RECT place_of_pdf417(const Scene& scene, const ElementRecord& element)
{
    RECT place = geo_get_element_view_box(scene, element);
    if (scene.view.target != View::printer || !element.bitmap)
        return place;
    SIZE modules = {element.bitmap.width() / pdf417_module_px, element.bitmap.height() / pdf417_module_px};
    if (seen_angle(scene, element) % 180 != 0)
        std::swap(modules.cx, modules.cy);
    use_whole_dots(place.left, place.right, modules.cx, {}, scene.view.shown_width_px());
    use_whole_dots(place.top, place.bottom, modules.cy, {}, scene.view.shown_height_px());
    return place;
}

RECT geo_get_barcode_place(const Scene& scene, const ElementRecord& barcode)
{
    if (barcode.kind == ElementKind::pdf417)
        return place_of_pdf417(scene, barcode);
    const auto symbol = bc_element_symbol(barcode);
    return symbol ? place_of_bars(scene, barcode, *symbol) : RECT{};
}

RECT geo_get_place_for_readers(const Scene& scene, const ElementRecord& barcode)
{
    if (barcode.kind == ElementKind::pdf417)
        return place_of_pdf417(scene, barcode);
    const auto symbol = bc_element_symbol(barcode);
    if (!symbol || symbol->bars.empty() || !symbol->rings.empty())
        return {};
    const auto [first, last] = bc_span_of_bars(*symbol);
    double top = 0, bottom = symbol->height;
    for (const BarSymbol::Bar& bar : symbol->bars)
        top = std::max(top, bar.y), bottom = std::min(bottom, bar.y + bar.height);
    return bc_place_in_symbol(
        *symbol, {first - least_white_modules, top, last - first + 2 * least_white_modules, bottom - top},
        place_of_bars(scene, barcode, *symbol), seen_angle(scene, barcode), barcode.has_style(style_mirrored));
}
