#include "print/misfits.h"

#include <algorithm>

#include "doc/named_files.h"
#include "geometry/element_size.h"
#include "geometry/overhang.h"
#include "geometry/widest_appearance.h"
#include "support/measure.h"

static Overhang overhang_of(const Document& label, ElementRecord printed)
{
    printed.series_count = 0;  // alone, not as wide as those still to come
    return geo_get_overhang({label, View()}, printed);
}

// The name of a column stands in the design for texts of any length: the user
// laid but its beginning.
static ElementRecord without_placeholder(const Document& label, ElementRecord element)
{
    if (element.kind == ElementKind::db_field && !geo_is_special_field(label, element))
        element.prefix = std::exchange(element.text, "");
    return element;
}

static double missing_mm(const Overhang& printed, const Overhang& designed)
{
    constexpr int rounding = 1;  // places are whole units
    int missing = 0;
    for (const auto side : {&Overhang::left, &Overhang::top, &Overhang::right, &Overhang::bottom})
        if (printed.*side > std::max(designed.*side, 0) + rounding)
            missing = std::max(missing, printed.*side);
    return units_to_mm(missing);
}

std::vector<Misfit> prt_find_misfits(const Document& sheet, int label, int part, const Elements& printed,
                                     const Elements& designed)
{
    Document room;  // without a work area: that only helps while the label is made
    room.format = sheet.format, room.database = sheet.database, room.current_part = part;
    std::vector<Misfit> misfits;
    for (size_t i = 0; i < printed.size(); ++i) {
        const ElementRecord& element = printed[i];
        if (element.has_state(state_not_printed))
            continue;
        if (const std::string* file = doc_named_file(element); file && !file->empty() && !element.bitmap)
            misfits.push_back({label, part, *file});
        const bool has_design = i < designed.size();
        if (has_design && element == designed[i])
            continue;
        const ElementRecord shown = geo_get_printed_appearance(room, printed, element);
        const Overhang before =
            has_design
                ? overhang_of(room, geo_get_printed_appearance(room, designed, without_placeholder(room, designed[i])))
                : Overhang();
        if (const double missing = missing_mm(overhang_of(room, shown), before); missing > 0)
            misfits.push_back({label, part, doc_summary(shown), missing});
    }
    return misfits;
}
