#include "canvas/text_click.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/label_change.h"
#include "canvas/label_picture.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "geometry/seen_place.h"
#include "geometry/selection.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "text/text_metrics.h"

static bool is_level_text(const ElementRecord& element)
{
    return geo_add_orientation(g_open.view, element.angle) == 0 && canvas_takes_letters(element);
}

static bool is_level_value(const ElementRecord& element)
{
    return (element.is_plain_text() || element.kind == ElementKind::db_field) && element.arc_amount == 0 &&
           !canvas_takes_letters(element) && !geo_is_special_field(g_open.document, element) &&
           geo_add_orientation(g_open.view, element.angle) == 0;
}

// Along a text from where it begins, and down across its line
static POINT place_in_text(const ElementRecord& element, POINT point)
{
    const Scene scene = g_open.scene();
    const POINT start = element.kind == ElementKind::text ? geo_get_text_outline(scene, element)[0]
                                                          : geo_get_edit_text_start(scene, element);
    const double angle = geo_add_orientation(scene.view, element.angle) * std::numbers::pi / 180;
    const int x = point.x - start.x, y = point.y - start.y;
    const LONG along = std::lround(x * std::cos(angle) - y * std::sin(angle));
    const bool begins_at_end = element.kind == ElementKind::text && element.has_style(style_mirrored);
    return {begins_at_end ? geo_get_element_size(scene, element).cx - along : along,
            std::lround(x * std::sin(angle) + y * std::cos(angle))};
}

// Who clicks just behind the last letter goes on there.
static std::optional<int> find_text_ending_at(POINT point)
{
    const Elements& elements = g_open.document.elements();
    for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i) {
        if (elements[i].kind != ElementKind::text || !canvas_takes_letters(elements[i]))
            continue;
        const SIZE size = geo_get_element_size(g_open.scene(), elements[i]);
        const RECT reach = {size.cx, 0, size.cx + size.cy / 2, size.cy};
        if (PtInRect(&reach, place_in_text(elements[i], point)))
            return i;
    }
    return std::nullopt;
}

// How many characters lie before a point: the one there comes after it, and of the last one the nearer side counts.
static int characters_before(const ElementRecord& element, POINT point)
{
    const int length = static_cast<int>(element.text.size()), way = place_in_text(element, point).x;
    const auto end_of = [&](int count) { return geo_sum_char_advances(g_open.scene(), element, count); };
    for (int count = 1; count <= length; ++count)
        if (end_of(count) >= way)
            return count < length || 2 * way < end_of(count - 1) + end_of(count) ? count - 1 : length;
    return length;
}

bool canvas_begin_text(POINT point, TextHold hold)
{
    if (!doc_has_room_for())
        return false;
    const Scene scene = g_open.scene();
    ElementRecord text = text_new_element("");
    const int height = geo_get_element_size(scene, text).cy;
    text.left = nearest(point.x * scene.view.zoom);
    text.top = nearest(point.y * scene.view.zoom);
    text.bottom = text.top + nearest(height * scene.view.zoom);
    geo_place_rotated(scene, text);
    const LabelPoint begun = {text.left, text.top};
    geo_bring_onto_label(scene, text);
    const LabelPoint now = {text.left, text.top};
    canvas_keep_visible(text);
    Elements& elements = g_open.document.elements();
    elements.push_back(std::move(text));
    canvas_place_caret(static_cast<int>(elements.size()) - 1, 0, TextPlace{begun, now, hold, 1, {}});
    return true;
}

// Nobody writes on in a database field or a series, but what is written beside one belongs to its line.
static const ElementRecord* find_line_beside(POINT point)
{
    const Scene scene = g_open.scene();
    const auto reach = [&](LONG height) {  // a short word has room before it, a longer value before the word
        return std::max<LONG>(3 * height, rounded(mm_to_units(25) / scene.view.zoom));
    };
    const Elements& elements = scene.document.elements();
    const auto is_level_with = [&](const RECT& box) { return point.y >= box.top && point.y < box.bottom; };
    const ElementRecord* line = nullptr;
    RECT line_box = {};
    LONG least = 0;
    for (const ElementRecord& element : elements) {
        const RECT box = geo_get_element_view_box(scene, element);
        const LONG way = std::max(box.left - point.x, point.x - box.right);
        const bool is_beside = is_level_with(box) && way >= 0 && way < reach(height_of(box));
        if (is_level_value(element) && is_beside && (!line || way < least))
            line = &element, line_box = box, least = way;
    }
    const RECT letter = {point.x, line_box.top, point.x + height_of(line_box) / 2, line_box.bottom};
    const auto is_avoided = [&](const ElementRecord& text) {  // small print has several lines beside a large price
        const RECT box = geo_get_element_view_box(scene, text);
        return text.is_text() && !is_level_with(box) && geo_run_together(letter, box);
    };
    return std::ranges::any_of(elements, is_avoided) ? nullptr : line;
}

// There a word has no room to be as large as these, which the user may just have made.
static bool is_in_white_of_large_letters(POINT point)
{
    const Scene scene = g_open.scene();
    return std::ranges::any_of(scene.document.elements(), [&](const ElementRecord& element) {
        const RECT box = geo_get_element_view_box(scene, element);
        return element.is_text() && PtInRect(&box, point) && g_text_font.lfHeight <= element.letter_height();
    });
}

bool canvas_begin_text_by_click(POINT point)
{
    if (const ElementRecord* line = find_line_beside(point)) {
        text_take_look_of(*line);
        point.y = nearest(geo_get_seen_box(g_open.scene(), *line).top / g_open.view.zoom);
    } else if (is_in_white_of_large_letters(point)) {
        text_measure_default_font(g_open.document.format.code, g_open.view.zoom);
    }
    return canvas_begin_text(point);
}

void canvas_text_click(POINT point)
{
    g_canvas.tool = {ToolMode::type_text};
    const auto hit = geo_find_element_at(g_open.scene(), point, canvas_takes_letters);
    if (const auto text = hit ? hit : find_text_ending_at(point)) {
        canvas_place_caret(*text, canvas_caret_nearest(g_open.scene(), g_open.document.elements()[*text], point));
    } else if (!g_canvas.filling_in) {
        canvas_begin_text_by_click(point);
    }
}

static ElementRecord second_part(const ElementRecord& text, int split)
{
    const Scene scene = g_open.scene();
    ElementRecord rest = text;
    rest.text.erase(0, split);
    rest.set_first_spacing(0);
    rest.set_state(state_grouped, false);
    const int way = nearest(geo_sum_char_advances(scene, text, split) * scene.view.zoom);
    const POINT along = geo_label_direction(scene.view, {way, 0});
    rest.left = text.left + along.x;
    rest.top = text.top + along.y;
    return rest;
}

void canvas_split_text(POINT point)
{
    g_canvas.tool = {ToolMode::select};
    if (!doc_has_room_for())
        return;
    Elements& elements = g_open.document.elements();
    const auto text = geo_find_element_at(g_open.scene(), point, is_level_text);
    if (!text || elements[*text].has_style(style_mirrored))
        return;
    const int split = characters_before(elements[*text], point);
    if (split == 0 || split == static_cast<int>(elements[*text].text.size()))
        return;
    LabelChange change;
    elements[*text].set_state(state_centred | state_centred_vertically, false);  // both would lie at the same place
    if (auto& align = elements[*text].help_line_align; align & on_help_line)
        align = (align & ~(at_line_start | at_line_middle | at_line_end)) | free_along_help_line;
    ElementRecord rest = second_part(elements[*text], split);
    elements[*text].text.resize(split);
    elements.push_back(std::move(rest));
    change.keep();
    canvas_select({*text});
}
