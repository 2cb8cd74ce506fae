#pragma once
#include <windows.h>

#include <algorithm>

#include "geometry/element_box.h"
#include "support/gdi.h"

// Which part of their height lines may share: a third where the user has laid them so and saw what it looks like, but
// only the white above capitals where a text gets more lines while its label is filled.
enum class SharedHeight { as_laid = 3, for_more_lines = 6 };

// Whether texts in these boxes cannot be read beside each other. Letters do not fill their box, least of all its
// height.
inline bool geo_run_together(const RECT& a, const RECT& b, SharedHeight shared = SharedHeight::as_laid)
{
    constexpr int touching = 2;
    RECT common;
    return IntersectRect(&common, &a, &b) && width_of(common) > touching &&
           height_of(common) > std::min(height_of(a), height_of(b)) / static_cast<int>(shared);
}

// The same for elements: upright lines stand beside each other.
inline bool geo_run_together(const Scene& units, const ElementRecord& a, const ElementRecord& b)
{
    const bool upright = a.runs_upright() && b.runs_upright();
    const auto box_of = [&](const ElementRecord& element) {
        const RECT box = geo_get_exact_box(units, element);
        return upright ? RECT{box.top, box.left, box.bottom, box.right} : box;
    };
    return geo_run_together(box_of(a), box_of(b));
}

// What can be read of the label that is shown: lines and barcodes. Others may lie below them.
inline bool geo_run_together(const Scene& units, int one, int other)
{
    const auto is_read = [](const ElementRecord& e) { return e.is_barcode() || (e.has_font() && !e.is_arc_text()); };
    const ElementRecord &a = units.document.elements()[one], &b = units.document.elements()[other];
    return is_read(a) && is_read(b) && geo_run_together(units, a, b);
}
