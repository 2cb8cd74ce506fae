#include "render/cut_letters.h"

#include <algorithm>
#include <cmath>

#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "render/element_drawer.h"
#include "support/measure.h"

static bool lies_in(const UniqueRegion& shape, const RECT& box)  // no such shape has corners turned inwards
{
    return PtInRegion(shape.get(), box.left, box.top) && PtInRegion(shape.get(), box.right, box.top) &&
           PtInRegion(shape.get(), box.left, box.bottom) && PtInRegion(shape.get(), box.right, box.bottom);
}

// Their box tells little: on a disc its corners often lie outside, with nothing in them.
static int measure_ink(const UniqueRegion& shape, const RECT& hole, const Scene& scene, const Elements& elements,
                       ElementRecord element)
{
    if (element.is_text())  // white ones are seen, and what is cut off of their ground is no loss
        element.color = 0, element.set_state(state_opaque_text | state_char_colors, false);
    constexpr COLORREF paper = RGB(255, 255, 255);
    PixelBitmap drawn(scene.view.label_width_px, scene.view.label_height_px);
    if (!drawn.pixels)
        return 0;
    const MemoryDc dc(nullptr, drawn.bitmap.get());
    fill_area(dc, {0, 0, drawn.width, drawn.height}, paper);
    draw_element(dc, scene, elements, element);
    GdiFlush();
    int farthest = 0;
    for (int y = 0; y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x) {
            if (drawn.colour(x, y) == paper)
                continue;
            const int across = drawn.width / 2 - x, down = drawn.height / 2 - y;
            const double distance = std::hypot(across, down);
            farthest = std::max(farthest, width_of(hole) / 2 - rounded(distance));
            const auto is_beyond = [&] {
                const double part = farthest < distance ? farthest / distance : 1;
                return !PtInRegion(shape.get(), x + rounded(across * part), y + rounded(down * part));
            };
            while (is_beyond())
                ++farthest;
        }
    return farthest;
}

int draw_find_cut_letters(const Document& label, const Elements& elements, const ElementRecord& element)
{
    const bool is_name = element.kind == ElementKind::db_field && !element.shows_value();
    if (!(element.has_font() || element.is_barcode()) || is_name || element.has_state(state_may_leave_label))
        return 0;
    View units = geo_unit_view(label);
    units.target = View::preview;
    const Scene scene = {label, units};
    const UniqueRegion shape = geo_get_region_of_label(scene);
    if (!shape)
        return 0;
    const RECT hole = geo_get_hole(scene),
               box = geo_get_exact_box(scene, geo_get_printed_appearance(label, elements, element));
    RECT common;
    const bool may_be_cut = !lies_in(shape, box) || IntersectRect(&common, &box, &hole);
    constexpr int rounding = 1;  // places are whole units
    const int cut = may_be_cut ? measure_ink(shape, hole, scene, elements, element) : 0;
    return cut > rounding ? cut : 0;
}
