#include "geometry/barcode_place.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/barcode_size.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "kits/pdf417/pdf417.h"
#include "support/measure.h"

// A side of the box, whose modules become whole dots
struct PrintedSide {
    LONG &begin, &end;
    LONG label;  // begins at 0
};

static void use_whole_dots(PrintedSide side, double modules, double least_white = 0, WhiteBeside white = {})
{
    const LONG length = side.end - side.begin;
    double dots = std::round(length / modules);
    if (dots * (modules + least_white) > std::max(length, side.label))
        dots = std::floor(length / modules);
    if (dots < 1)
        return;
    const LONG whole = std::lround(dots * modules);
    const LONG first = std::min(side.begin, std::lround(dots * white.before)),
               last = std::max(side.end, side.label - std::lround(dots * white.behind)) - whole;
    side.begin = first < last ? std::clamp(side.begin + (length - whole) / 2, first, last) : (first + last) / 2;
    side.end = side.begin + whole;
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
    const auto [least_before, least_behind] = bc_white_beside(symbol, least_white_modules);
    WhiteBeside white = bc_white_beside(symbol, usual_white_modules);
    if ((angle == 90 || angle == 180) != barcode.has_style(style_mirrored))  // it begins at the far end
        std::swap(white.before, white.behind);
    const PrintedSide side = angle % 180 == 0 ? PrintedSide{place.left, place.right, scene.view.shown_width_px()}
                                              : PrintedSide{place.top, place.bottom, scene.view.shown_height_px()};
    use_whole_dots(side, symbol.width, least_before + least_behind, white);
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
    use_whole_dots({place.left, place.right, scene.view.shown_width_px()}, modules.cx);
    use_whole_dots({place.top, place.bottom, scene.view.shown_height_px()}, modules.cy);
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
    if (barcode.kind == ElementKind::pdf417) {
        RECT place = place_of_pdf417(scene, barcode);
        const int white = cut(least_pdf417_white / scene.view.zoom);
        InflateRect(&place, white, white);
        return place;
    }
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
