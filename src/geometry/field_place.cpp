#include "geometry/field_place.h"

#include <cmath>
#include <numbers>

#include "barcode/series.h"
#include "doc/field_alignment.h"
#include "doc/help_lines.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "support/measure.h"
#include "text/text_metrics.h"

static LabelPoint moved_along(LabelPoint place, int distance, int angle)
{
    const double turn = angle * std::numbers::pi / 180;
    return {place.x + std::lround(distance * std::cos(turn)), place.y - std::lround(distance * std::sin(turn))};
}

// What the texts of a field or pair take of the line, and what they took in the design
struct LineWidths {
    int shown = 0, designed = 0;
};

static LineWidths field_widths(const Scene& scene, ElementRecord field)
{
    LineWidths widths = {geo_get_element_size(scene, field).cx};
    widths.designed = widths.shown;
    if (field.shows_value()) {  // the design's text while a record is shown
        field.text = field.designed_text();
        widths.designed = geo_get_element_size(scene, field).cx;
    }
    return widths;
}

static int pair_gap(const ElementRecord& second)
{
    return static_cast<int>(std::lround(text_select_element_font(second).space() / dots_per_unit));
}

static LineWidths pair_widths(LineWidths first, LineWidths second, int gap)
{
    auto joined = [gap](int a, int b) { return a && b ? a + gap + b : a + b; };
    return {joined(first.shown, second.shown), joined(first.designed, second.designed)};
}

static LabelPoint centred_start(const View& view, const ElementRecord& element, int width)
{
    const LabelPoint middle = element.runs_upright() ? LabelPoint{element.left, view.label_height_px / 2}
                                                     : LabelPoint{view.label_width_px / 2, element.top};
    return moved_along(middle, -width / 2, element.angle);
}

static LabelPoint line_start(const Document& document, const ElementRecord& field, LineWidths widths)
{
    if (field.alignment() == field_centred && field.pair_index != 0)  // a single one is kept centred like any text
        return centred_start(geo_unit_view(document), field, widths.shown);
    const double before = field.alignment() == field_right ? 1 : help_line_growth_before(document, field);
    return moved_along({field.left, field.top}, cut((widths.designed - widths.shown) * before), field.angle);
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
    const View view = geo_unit_view(document);
    const Scene scene = {document, view};

    const ElementRecord* partner = partner_of(elements, field);
    if (!partner)
        return line_start(document, field, field_widths(scene, field));

    const bool is_first = field.pair_index == 1;
    const ElementRecord &first = is_first ? field : *partner, &second = is_first ? *partner : field;
    const LineWidths first_widths = field_widths(scene, first);
    const int gap = pair_gap(second);
    const LabelPoint start = line_start(document, first, pair_widths(first_widths, field_widths(scene, second), gap));
    return is_first || first_widths.shown == 0 ? start : moved_along(start, first_widths.shown + gap, first.angle);
}

// By its own alignment, or because the user keeps it in the middle of the way that it runs
static bool is_centred_along_line(const ElementRecord& series)
{
    return series.alignment() == series_centred ||
           (series.has_state(state_centred) && series.has_state(state_centred_vertically) == series.runs_upright());
}

LabelPoint geo_get_series_place(const Document& document, const ElementRecord& design, const ElementRecord& shown)
{
    const View view = geo_unit_view(document);
    const int width = geo_get_element_size({document, view}, shown).cx;
    if (is_centred_along_line(design))
        return centred_start(view, design, width);
    const bool keeps_right_end = (design.alignment() == series_right) != design.has_style(style_mirrored);
    const double before = keeps_right_end ? 1 : help_line_growth_before(document, design);
    const int narrower = geo_get_element_size({document, view}, design).cx - width;
    return moved_along({design.left, design.top}, cut(narrower * before), design.angle);
}
