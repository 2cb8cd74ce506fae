#pragma once
#include <windows.h>

#include <algorithm>

#include "geometry/element_box.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/text_metrics.h"

// Which part of their height lines may share: a third where the user has laid them so and saw what it looks like, but
// only the white above capitals where a text gets more lines while its label is filled.
enum class SharedHeight { as_laid = 3, for_more_lines = 6 };

inline RECT geo_as_if_level(const RECT& upright) { return {upright.top, upright.left, upright.bottom, upright.right}; }

// What letters leave white above and below them, label units: large ones more than small ones are high
inline int geo_white_beyond_letters(const ElementRecord& element, SharedHeight shared = SharedHeight::as_laid)
{
    const double height = element.is_text() ? text_select_element_font(element).cell_height / dots_per_unit : 0;
    return static_cast<int>(height / (2 * static_cast<int>(shared)));
}

// Whether texts in these boxes cannot be read beside each other. Letters do not fill their box, least of all its
// height.
inline bool geo_run_together(const RECT& a, const RECT& b, SharedHeight shared = SharedHeight::as_laid)
{
    constexpr int touching = 2;
    RECT common;
    return IntersectRect(&common, &a, &b) && width_of(common) > touching &&
           height_of(common) > std::min(height_of(a), height_of(b)) / static_cast<int>(shared);
}

// The same for elements in their boxes, which are turned as if they were level
inline bool geo_run_together(const ElementRecord& a, RECT box, const ElementRecord& b, RECT other,
                             SharedHeight shared = SharedHeight::as_laid)
{
    if (!geo_run_together(box, other, shared))
        return false;
    InflateRect(&box, 0, -geo_white_beyond_letters(a, shared));
    InflateRect(&other, 0, -geo_white_beyond_letters(b, shared));
    return box.top < other.bottom && other.top < box.bottom;
}

// Upright lines stand beside each other.
inline bool geo_run_together(const Scene& units, const ElementRecord& a, const ElementRecord& b)
{
    const bool upright = a.runs_upright() && b.runs_upright();
    const auto box_of = [&](const ElementRecord& element) {
        const RECT box = geo_get_exact_box(units, element);
        return upright ? geo_as_if_level(box) : box;
    };
    return geo_run_together(a, box_of(a), b, box_of(b));
}

// What is looked at on the label that is shown: lines, barcodes and pictures. Shapes may lie below them.
inline bool geo_run_together(const Scene& units, int one, int other)
{
    const auto is_seen = [](const ElementRecord& e) {
        return e.is_barcode() || e.is_picture() || (e.has_font() && !e.is_arc_text());
    };
    const ElementRecord &a = units.document.elements()[one], &b = units.document.elements()[other];
    return is_seen(a) && is_seen(b) && geo_run_together(units, a, b);
}

// Beside each other before, and now no longer
inline bool geo_have_met(const Scene& before, const Scene& now, int one, int other)
{
    return !geo_run_together(before, one, other) && geo_run_together(now, one, other);
}
