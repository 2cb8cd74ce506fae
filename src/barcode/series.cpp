#include "barcode/series.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/series_number.h"
#include "barcode/series_type.h"
#include "doc/help_lines.h"
#include "doc/linked_elements.h"
#include "support/measure.h"
#include "text/text_metrics.h"

static std::string number_after(const ElementRecord& series, int labels)
{
    return ser_count_on(series.number(), int64_t{series.series_step} * labels,
                        ser_has_fixed_digits(series.series_type()));
}

static std::string text_after(const ElementRecord& series, int labels)
{
    const int count = series.series_count == endless_series ? endless_series : series.series_count - labels;
    if (count <= 0)
        return {};
    if (series.kind == ElementKind::running_number)
        return series.text_before_number() + number_after(series, labels) + series.text_behind_number();
    const auto& texts = ser_text_list(series.kind, series.series_type()).texts;
    const int index = static_cast<int>(texts.size()) - count;
    return index >= 0 ? texts[index] : std::string();
}

std::string ser_shown_text(const ElementRecord& series)
{
    return series.kind == ElementKind::running_number ? series.text : text_after(series, 0);
}

static int text_width_dots(const ElementRecord& element)
{
    const std::vector<int> advances = text_char_advances(element);
    return std::accumulate(advances.begin(), advances.end(), 0);
}

std::string ser_widest_text(const ElementRecord& series)
{
    const std::vector<std::string>& texts = ser_text_list(series.kind, series.series_type()).texts;
    auto width = [&](const std::string& text) {
        ElementRecord shown = series;
        shown.text = text;
        return text_width_dots(shown);
    };
    return *std::max_element(texts.begin(), texts.end(),
                             [&](const std::string& a, const std::string& b) { return width(a) < width(b); });
}

static void follow_text(ElementRecord& element, const ElementRecord& before, double part)
{
    const double wider = part * (text_width_dots(element) - text_width_dots(before)) / dots_per_unit;
    const double angle = element.angle * std::numbers::pi / 180;
    element.move_to({element.left - static_cast<int>(std::lround(wider * std::cos(angle))),
                     element.top + static_cast<int>(std::lround(wider * std::sin(angle)))});
}

// As the commands put it there. Texts go on from their place the way they are read, barcodes lie in a box.
static bool is_in_middle_of_label(const Document& document, const ElementRecord& number)
{
    const bool is_barcode = ser_symbology(number.series_type()).has_value();
    if (number.angle % 90 != 0 || number.is_arc_text())
        return false;
    const bool upright = number.angle % 180 != 0, goes_back = number.angle == 90 || number.angle == 180;
    constexpr int beyond_last_letter = 2, rounding = 2;  // the box of a text ends there
    const double length = is_barcode ? number.box_width : text_width_dots(number) / dots_per_unit + beyond_last_letter;
    const double middle = (upright ? number.top : number.left) + (goes_back && !is_barcode ? -length : length) / 2;

    const auto area = document.work_area();
    const SheetFormat& format = document.format;
    const double label = mm_to_px_base * (upright ? format.scaled_label_height() : format.scaled_label_width());
    const double middle_of_room = !area     ? label / 2
                                  : upright ? area->y + area->height / 2.0
                                            : area->x + area->width / 2.0;
    return std::abs(middle - middle_of_room) < rounding;
}

// Such a word stands there on all its labels, and a number that grew to both sides would run into it.
static bool stands_behind_word(const Document& document, const ElementRecord& number)
{
    const Elements& label = document.current_part >= 0
                                ? document.elements()
                                : document.labels[ser_find_start(document, number).label].elements;
    const double angle = number.angle * std::numbers::pi / 180;
    const auto height = [](const ElementRecord& e) {
        return e.is_barcode() ? e.box_height : std::abs(e.letter_height()) / dots_per_unit;
    };
    return std::ranges::any_of(label, [&](const ElementRecord& word) {
        const bool ends_by_chance = word.kind == ElementKind::db_field && word.alignment() != field_right;
        if (!word.has_font() || word.has_only_begun() || word.angle != number.angle || word.is_arc_text() ||
            ends_by_chance || ser_is_same_series(number, word))
            return false;
        const int x = word.left - number.left, y = word.top - number.top;
        const double ahead = x * std::cos(angle) - y * std::sin(angle),
                     below = x * std::sin(angle) + y * std::cos(angle);
        const double gap = -ahead - text_width_dots(word) / dots_per_unit;
        return ahead < 0 && std::abs(gap) < std::min<double>(height(word), height(number)) && below > -height(word) &&
               below < height(number);
    });
}

bool ser_stays_in_middle(const Document& document, const ElementRecord& number)
{
    return is_in_middle_of_label(document, number) && !stands_behind_word(document, number);
}

// What of a number's growth lies before its place. Numbers begin where the others do, whichever way they read, unless a
// help line holds their middle or end.
static double growth_before(const Document& document, const ElementRecord& number)
{
    // Places are those where texts begin, but mirrored ones end there.
    return number.has_style(style_mirrored) ? 1 : help_line_growth_before(document, number);
}

// A barcode of more digits needs more room for bars of the same width.
static void grow(ElementRecord& element, const ElementRecord& before, double part)
{
    if (element.text.size() == before.text.size() || element.text.empty() || before.text.empty())
        return;
    if (!ser_symbology(element.series_type())) {
        if (!element.is_arc_text())
            follow_text(element, before, part);
        return;
    }
    const auto symbol = bc_element_symbol(element), old_symbol = bc_element_symbol(before);
    if (!symbol || !old_symbol)
        return;
    element.box_width = std::lround(before.box_width * symbol->width / old_symbol->width);
    const int wider = element.box_width - before.box_width;
    const bool ends_there = element.angle == 90 || element.angle == 180, lies = element.angle % 180 == 0;
    const int way = nearest(wider * (ends_there ? 1 - part : part));
    element.move_to({before.left - (lies ? way : 0), before.top - (lies ? 0 : way)});
}

void ser_follow_width(const Document& document, ElementRecord& element, const ElementRecord& before)
{
    grow(element, before, ser_stays_in_middle(document, before) ? 0.5 : growth_before(document, element));
}

static void count_on(ElementRecord& number, int labels)
{
    number.text = text_after(number, labels);
    number.set_number(number_after(number, labels));
}

void ser_advance_element(const Document& document, ElementRecord& element, int labels)
{
    if (!ser_is_spread(element))
        return;
    const bool is_number = element.kind == ElementKind::running_number;
    if (is_number && element.number().empty())
        return;
    if (is_number) {
        const ElementRecord before = element;
        count_on(element, labels);
        ser_follow_width(document, element, before);
    }
    if (element.series_count != endless_series)
        element.series_count = std::max(element.series_count - labels, 0);
    if (element.series_count == 0)
        element.text.clear();
}

std::string ser_first_and_last(const Document& document, const ElementRecord& first)
{
    ElementRecord last = first;
    ser_advance_element(document, last, first.series_count - 1);
    return first.text + (first.series_count > 1 ? " ... " + last.text : "");
}

static void take_number_of(ElementRecord& element, const ElementRecord& other)
{
    element.set_number(other.number()), element.series_count = other.series_count;
    if (!element.number().empty())
        element.text = text_after(element, 0);
}

// The room must also do when the numbers leave the middle of the label.
ElementRecord ser_widest_number(const Document& document, const ElementRecord& element)
{
    ElementRecord widest = element;
    take_number_of(widest, ser_find_start(document, element).element);
    ElementRecord last = widest;
    if (!last.number().empty())
        count_on(last, last.series_count - 1);
    if (last.text.size() > widest.text.size())
        widest = std::move(last);
    grow(widest, element, growth_before(document, element));
    return widest;
}

void ser_become_like(const Document& document, ElementRecord& copy, const ElementRecord& element)
{
    ElementRecord changed = element;
    take_number_of(changed, copy);
    ser_follow_width(document, changed, element);
    ser_take_group_of(changed, copy);
    copy = std::move(changed);
}

ElementRecord ser_in_colors_of(ElementRecord element, const ElementRecord& other)
{
    if (!element.has_font() || !other.has_font())
        return element;
    element.color = other.color;
    element.set_ground_color(other.ground_color());
    element.char_colors = other.char_colors;
    element.set_state(state_char_colors, other.has_state(state_char_colors));
    if (element.has_style(style_gradient) || other.has_style(style_gradient)) {  // else texts on a circle use it
        element.set_style(style_gradient, other.has_style(style_gradient));
        element.gradient_color = other.gradient_color;
    }
    return element;
}
