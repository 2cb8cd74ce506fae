#include "geometry/centring.h"

#include <algorithm>
#include <cstdlib>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/field_alignment.h"
#include "geometry/element_box.h"
#include "geometry/field_place.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "support/gdi.h"
#include "text/arc_text.h"

namespace {
struct Middle {  // twice the coordinates, so that halves of units count
    int x = 0, y = 0;
};
}  // namespace

static Middle middle_of_label(const View& view) { return {view.label_width_px, view.label_height_px}; }

static Middle middle_of_box(const RECT& box)
{
    return {static_cast<int>(box.left + box.right), static_cast<int>(box.top + box.bottom)};
}

static RECT box_of(const Document& document, const View& view, const ElementRecord& element)
{
    const Scene scene = {document, view};
    if (!element.is_arc_text())
        return geo_get_element_box(scene, element);
    ElementRecord text = element;
    if (view.is_round() && !text.is_circle_part())
        text_take_whole_circle(text);  // its letters run round the label, not across it
    return geo_get_box_on_circle(scene, text);
}

static Middle middle_with_group(const Document& document, const View& view, const ElementRecord& member)
{
    if (!member.has_state(state_grouped))
        return middle_of_box(box_of(document, view, member));
    RECT box = geo_get_element_box({document, view}, member);
    for (const ElementRecord& other : document.elements())
        if (geo_share_group(other, member))
            box = geo_unite(box, geo_get_element_box({document, view}, other));
    return middle_of_box(box);
}

// Of two paired fields the second follows the first, and both are aligned as one.
static void settle_with_partner(const Document& document, const Elements& elements, ElementRecord& field)
{
    if (field.kind != ElementKind::db_field || field.shows_value())
        return;
    const LabelPoint place = geo_get_field_place(document, elements, field);
    geo_move_element(field, place.x - field.left, place.y - field.top);
}

void geo_recentre_element(const Document& document, ElementRecord& element)
{
    if (!element.has_state(state_centred))
        return;
    if (element.pair_index != 0)
        return settle_with_partner(document, document.elements(), element);
    const View view = geo_unit_view(document);
    const Middle label = middle_of_label(view), own = middle_of_box(box_of(document, view, element));
    const bool vertically = element.has_state(state_centred_vertically) || element.is_circle_part();
    const bool horizontally = !element.has_state(state_centred_vertically) || element.is_circle_part();
    const int right = horizontally ? (label.x - own.x) / 2 : 0, down = vertically ? (label.y - own.y) / 2 : 0;

    if (!element.is_picture() || (element.left + right >= 0 && element.top + down >= 0))
        geo_move_element(element, right, down);
}

// A list of months or a register would still print in the middle by its own alignment.
static void keep_left_end(ElementRecord& series)
{
    const bool is_list = series.kind == ElementKind::month_series || series.kind == ElementKind::register_series;
    if (!is_list || series.alignment() != series_centred)
        return;
    series.set_alignment(series_left);
    series.text = ser_build_placeholder(ser_text_list(series.kind, series.series_type()), series_left);
}

static void align(ElementRecord& field, bool centred)
{
    if (const std::string name = doc_designed_name(field);
        !name.empty() && field.arc_amount == 0 && centred != (field.alignment() == field_centred))
        doc_align_field(field, name, centred ? field_centred : field_left);
}

void geo_keep_centred(const Scene& scene, ElementRecord& element, bool on)
{
    if (element.kind == ElementKind::db_field)
        align(element, on);
    else if (!on)
        keep_left_end(element);
    element.set_state(state_centred, on);
    element.set_state(state_centred_vertically, on && !scene.view.is_upright());
    geo_recentre_element(scene.document, element);
}

void geo_recentre_resized_text(const Document& document, ElementRecord& text)
{
    const auto state = text.state_flags;
    text.set_state(state_centred, text.has_state(state_centred) || text.is_circle_part());
    geo_recentre_element(document, text);
    text.state_flags = state;
}

void geo_settle_elements(const Document& document, Elements& elements)
{
    for (ElementRecord& element : elements)
        if (element.pair_index != 0)
            settle_with_partner(document, elements, element);
        else
            geo_recentre_element(document, element);
}

Document geo_settled_sheet(Document sheet)
{
    for (sheet.current_part = 0; sheet.current_part < static_cast<int>(sheet.parts.size()); ++sheet.current_part)
        geo_settle_elements(sheet, sheet.elements());
    sheet.current_part = -1;  // parts have another middle than the labels
    for (LabelPosition& label : sheet.labels)
        geo_settle_elements(sheet, label.elements);
    return sheet;
}

static bool is_fixed(const ElementRecord& element)
{
    return element.has_state(state_locked | state_background | state_kept_in_place);
}

View geo_view_to_read(View view, const ElementRecord& text)
{
    if (text.angle % 90 == 0)
        view.orientation = text.angle;
    return view;
}

static bool has_only_figures(const std::string& text)
{
    return text.find_first_not_of("0123456789.,- €EUR") == std::string::npos;
}

static bool is_price(const ElementRecord& text)  // dates, telephone and other numbers are read from their start
{
    return has_only_figures(text.text) && text.text.find_first_of(",€") != std::string::npos;
}

static constexpr int unseen = 2;  // units

// Where texts of other lengths begin, or prices end. Of those that begin at one place some look like centred ones.
static bool stands_as_on_other_labels(const Scene& units, const ElementRecord& text, TextAnchor anchor)
{
    const RECT box = geo_get_element_view_box(units, text);
    const auto stands_there = [&](const ElementRecord& other) {
        const bool is_in_line = std::abs(other.left - text.left) <= unseen || std::abs(other.top - text.top) <= unseen;
        if (other.kind != ElementKind::text || other.angle != text.angle || !is_in_line)
            return false;
        const RECT next = geo_get_element_view_box(units, other);
        const LONG start = std::abs(next.left - box.left), end = std::abs(next.right - box.right);
        return std::abs(next.top - box.top) <= unseen && std::max(start, end) > 2 * unseen &&
               (anchor == TextAnchor::start ? start <= unseen : end <= unseen && is_price(other));
    };
    return text.kind == ElementKind::text &&
           std::ranges::any_of(units.document.labels, [&](const LabelPosition& label) {
               return std::ranges::any_of(label.elements, stands_there);
           });
}

TextHold geo_find_hold(const Scene& scene, int index)
{
    const Scene units = {scene.document, geo_unit_view(scene.document, scene.view.orientation)};
    const ElementRecord& element = scene.document.elements()[index];
    if (element.is_arc_text() || (element.is_text() && element.text.empty()))
        return {};
    const RECT room = geo_get_room(units.document, units.view), box = geo_get_element_view_box(units, element);
    const bool is_field = element.kind == ElementKind::db_field && geo_add_orientation(units.view, element.angle) == 0;
    if (is_field && element.alignment() != field_centred)  // the bar beside its name tells which end stays
        return element.alignment() == field_right ? TextHold{TextAnchor::end, static_cast<int>(box.right)} : TextHold();
    const int middle = room.left + room.right;
    const auto is_in_middle = [=](const RECT& text) { return std::abs(middle - text.left - text.right) <= 2 * unseen; };
    LONG end_before = room.left;  // of what stands in front of it
    bool begins_with_others = false, stands_behind_word = false, ends_with_others = false, is_among_prices = false;
    for (const ElementRecord& other : scene.document.elements()) {
        if (&other == &element || !element.has_font() || !other.has_font() || other.is_arc_text())
            continue;
        const RECT next = geo_get_element_view_box(units, other);
        const LONG start = std::abs(next.left - box.left), end = std::abs(next.right - box.right);
        if (next.left < box.left && next.top < box.bottom && next.bottom > box.top) {
            end_before = std::max(end_before, next.right);
            stands_behind_word |= std::abs(next.right - box.left) < std::min(height_of(box), height_of(next));
        }
        begins_with_others |= start <= unseen && end > 2 * unseen;
        constexpr int lines = 5;  // as far as a column of prices
        const bool is_close =
            std::max(next.top - box.bottom, box.top - next.bottom) < lines * std::min(height_of(box), height_of(next));
        const bool ends_by_chance = other.kind == ElementKind::db_field && other.alignment() == field_left;
        if (end > unseen || !is_close || is_in_middle(next) || ends_by_chance)
            continue;
        ends_with_others |= start > 2 * unseen && (end <= 1 || is_price(other));  // else by chance
        is_among_prices |= is_price(element) && is_price(other);
    }
    if (begins_with_others)
        return {};
    const bool has_room_before = box.left > end_before + height_of(box);  // for more digits
    const TextHold end_of_price = {TextAnchor::end, static_cast<int>(box.right), true};
    if (is_price(element) && has_room_before && !is_in_middle(box) &&
        (box.right >= room.right - unseen || stands_as_on_other_labels(units, element, TextAnchor::end)))
        return end_of_price;
    if (stands_as_on_other_labels(units, element, TextAnchor::start))
        return {};
    if (is_in_middle(box) && !stands_behind_word)  // else by chance
        return {TextAnchor::middle, middle};
    if (ends_with_others && box.right < room.right - unseen)  // where long lines end in any case
        return {TextAnchor::end, static_cast<int>(box.right)};
    return is_among_prices && has_room_before ? end_of_price : TextHold();
}

void geo_put_back(const Scene& scene, TextHold hold, ElementRecord& text)
{
    if (hold.anchor == TextAnchor::start || is_fixed(text) || text.pair_index != 0 ||
        (hold.is_of_price && !has_only_figures(text.text)))
        return;
    const Scene units = {scene.document, geo_unit_view(scene.document, scene.view.orientation)};
    const RECT box = geo_get_element_view_box(units, text);
    const LONG right =
        hold.anchor == TextAnchor::end ? hold.place - box.right : (hold.place - box.left - box.right) / 2;
    const POINT way = geo_label_direction(units.view, {right, 0});
    geo_move_element(text, way.x, way.y);
}

// With its group, whose members stay beside each other
static void move_with_followers(Document& document, const ElementRecord& lead, int right, int down)
{
    for (ElementRecord& element : document.elements()) {
        if (&element != &lead && !geo_share_group(element, lead))
            continue;
        geo_move_element(element, right, down);
    }
}

bool geo_centre_horizontally(Document& document, int index)
{
    const ElementRecord& element = document.elements()[index];
    if (is_fixed(element) || element.pair_index != 0)
        return false;
    const View view = geo_unit_view(document);
    const auto area = document.work_area();
    const int middle = area ? 2 * area->x + area->width : middle_of_label(view).x;
    move_with_followers(document, element, (middle - middle_with_group(document, view, element).x) / 2, 0);
    return true;
}

bool geo_centre_vertically(Document& document, int index)
{
    const ElementRecord& element = document.elements()[index];
    if (is_fixed(element) || (element.help_line_align & on_help_line) != 0)
        return false;
    const View view = geo_unit_view(document);
    const auto area = document.work_area();
    const int middle = area ? 2 * area->y + area->height : middle_of_label(view).y;
    move_with_followers(document, element, 0, (middle - middle_with_group(document, view, element).y) / 2);
    return true;
}
