#include "geometry/field_place.h"

#include <cmath>
#include <numbers>

#include "barcode/series.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "support/measure.h"
#include "text/text_metrics.h"

constexpr int right_end_kept = 2, centred = 3;  // `ref_a` of database fields, else the left end is kept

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
    if (!field.prefix.empty()) {  // the design's text while a record is shown
        field.text = field.prefix;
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

static bool runs_upright(const ElementRecord& element) { return element.angle == 90 || element.angle == 270; }

static LabelPoint centred_start(const View& view, const ElementRecord& element, int width)
{
    const LabelPoint middle = runs_upright(element) ? LabelPoint{element.left, view.label_height_px / 2}
                                                    : LabelPoint{view.label_width_px / 2, element.top};
    return moved_along(middle, -width / 2, element.angle);
}

static bool runs_along_help_line(const Document& document, const ElementRecord& field)
{
    const std::vector<HelpLine>& lines = document.help_lines;  // binder spines have lines of their own
    return field.help_line_align & on_help_line && (field.help_line >= static_cast<int>(lines.size()) ||
                                                    lines[field.help_line].vertical == runs_upright(field));
}

// What part of a text's growth lies before its start: a help line can hold its middle or its end.
static double growth_before(const Document& document, const ElementRecord& field)
{
    if (field.ref_a == right_end_kept)
        return 1;
    if (field.has_state(state_centred) || !runs_along_help_line(document, field))
        return 0;
    return field.help_line_align & at_line_end ? 1 : field.help_line_align & at_line_middle ? 0.5 : 0;
}

static LabelPoint line_start(const Document& document, const ElementRecord& field, LineWidths widths)
{
    if (field.ref_a == centred && field.pair_index != 0)  // a single one is kept centred like any text
        return centred_start(geo_unit_view(document), field, widths.shown);
    return moved_along({field.left, field.top}, cut((widths.designed - widths.shown) * growth_before(document, field)),
                       field.angle);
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
    return series.ref_a == series_centred ||
           (series.has_state(state_centred) && series.has_state(state_centred_vertically) == runs_upright(series));
}

LabelPoint geo_get_series_place(const Document& document, const ElementRecord& design, const ElementRecord& shown)
{
    const View view = geo_unit_view(document);
    const int width = geo_get_element_size({document, view}, shown).cx;
    if (is_centred_along_line(design))
        return centred_start(view, design, width);
    const LabelPoint place = {design.left, design.top};
    const bool keeps_right_end = (design.ref_a == series_right) != design.has_style(style_mirrored);
    if (!keeps_right_end)
        return place;
    return moved_along(place, geo_get_element_size({document, view}, design).cx - width, design.angle);
}
