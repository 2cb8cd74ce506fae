#include "render/field_place.h"

#include <cmath>
#include <numbers>

#include "render/element_size.h"
#include "render/orientation.h"
#include "support/measure.h"
#include "text/text_metrics.h"

enum FieldAlignment { left_end_kept = 1, right_end_kept = 2, centred = 3 };  // `ref_a` of database fields

static LabelPoint moved_along(LabelPoint place, int distance, int angle)
{
    const double turn = angle * std::numbers::pi / 180;
    return {place.x + rounded(distance * std::cos(turn)), place.y - rounded(distance * std::sin(turn))};
}

// What the texts of a field or pair take of the line, and what they took in the design
struct LineWidths {
    int shown = 0, designed = 0;
};

static LineWidths field_widths(const Scene& scene, ElementRecord field)
{
    LineWidths widths = {geo_get_element_width(scene, field)};
    widths.designed = widths.shown;
    if (!field.prefix.empty()) {  // the design's text while a record is shown
        field.text = field.prefix;
        widths.designed = geo_get_element_width(scene, field);
    }
    return widths;
}

static int pair_gap(const ElementRecord& second) { return text_select_element_font(second).space() - 4; }

static LineWidths pair_widths(LineWidths first, LineWidths second, int gap)
{
    auto joined = [gap](int a, int b) { return a && b ? a + gap + b : a + b; };
    return {joined(first.shown, second.shown), joined(first.designed, second.designed)};
}

static LabelPoint line_start(const View& view, const ElementRecord& field, LineWidths widths)
{
    const LabelPoint place = {field.left, field.top};
    if (field.ref_a == right_end_kept)
        return moved_along(place, widths.designed - widths.shown, field.angle);
    if (field.ref_a != centred || field.pair_index == 0)  // a single one is kept centred like any text
        return place;
    const bool along_height = field.angle == 90 || field.angle == 270;
    const LabelPoint middle =
        along_height ? LabelPoint{place.x, view.label_height_px / 2} : LabelPoint{view.label_width_px / 2, place.y};
    return moved_along(middle, -widths.shown / 2, field.angle);
}

static const ElementRecord* partner_of(const Elements& elements, const ElementRecord& field)
{
    const bool paired = field.pair_index != 0 && field.partner >= 0 &&
                        field.partner < static_cast<int>(elements.size()) &&
                        elements[field.partner].kind == ElementKind::db_field;
    return paired ? &elements[field.partner] : nullptr;
}

LabelPoint geo_get_field_place(const Document& document, const Elements& elements, const ElementRecord& field)
{
    View view;  // at zoom 1 a pixel is a label unit
    geo_apply_label_size(document, view);
    const Scene scene = {document, view};

    const ElementRecord* partner = partner_of(elements, field);
    if (!partner)
        return line_start(view, field, field_widths(scene, field));

    const bool is_first = field.pair_index == 1;
    const ElementRecord &first = is_first ? field : *partner, &second = is_first ? *partner : field;
    const LineWidths first_widths = field_widths(scene, first);
    const int gap = pair_gap(second);
    const LabelPoint start = line_start(view, first, pair_widths(first_widths, field_widths(scene, second), gap));
    return is_first || first_widths.shown == 0 ? start : moved_along(start, first_widths.shown + gap, first.angle);
}
