#include "canvas/new_element.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <ranges>
#include <string_view>
#include <tuple>
#include <utility>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/label_change.h"
#include "canvas/label_picture.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/element_size.h"
#include "geometry/free_place.h"
#include "geometry/label_shape.h"
#include "geometry/making_room.h"
#include "geometry/new_element_fit.h"
#include "geometry/next_element.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "geometry/seen_place.h"
#include "overlays/guide_marks.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"

static void select(int index)
{
    g_open.selection = {index};
    g_open.current_element = index;
}

Selection canvas_add_copies(const Elements& copies)
{
    Document& document = g_open.document;
    const Selection added = geo_add_copies(document.elements(), copies);
    for (const int index : added) {
        ElementRecord& copy = document.elements()[index];
        if (ser_is_spread(copy))
            ser_redistribute_series(document, index);
        else if (copy.kind != ElementKind::db_field)  // both need their line, which tells from where their texts grow
            copy.help_line = copy.help_line_align = 0;
    }
    return added;
}

void canvas_insert_copies(Elements copies)
{
    change_label([&](Document& document) {
        doc_set_editions(document, copies);
        canvas_select(canvas_add_copies(copies));
    });
}

// From above it to where what is put below it begins
static std::optional<RECT> typed_line()
{
    const auto typed = canvas_typed_text();
    if (!typed)
        return std::nullopt;
    const ElementRecord& text = g_open.document.elements()[*typed];
    RECT line = geo_get_seen_box(g_open.scene(), text);
    if (text.text.empty())
        line.bottom = line.top;
    return line;
}

// A text below the typed line comes between it and the next, as what is typed there does. Above it stands where it is
// free. False: the lines leave no room for it.
static bool fit_between_lines(int added, const RECT& typed)
{
    const Elements& elements = g_open.document.elements();
    const RECT box = geo_get_seen_box(g_open.scene(), elements[added]);
    const int middle = (box.top + box.bottom) / 2;
    if (!elements[added].is_text() || (middle >= typed.top && middle <= typed.bottom))
        return true;
    if (middle > typed.bottom)
        return geo_make_room_for_line(g_open.document, g_open.view, added, typed.bottom);
    return std::none_of(elements.begin(), elements.begin() + added, [&](const ElementRecord& other) {
        return other.is_text() && geo_run_together(box, geo_get_seen_box(g_open.scene(), other));
    });
}

bool canvas_has_symbols(const ElementRecord& text) { return text.font().lfCharSet == SYMBOL_CHARSET; }

// Where the line has no room for it, it goes below the typed text or else above, never on it.
static void place_behind(const Scene& scene, const ElementRecord& typed, ElementRecord& text)
{
    static constexpr std::string_view joining = " -/_(#+";
    SIZE size = typed.text.empty() ? SIZE{} : geo_get_element_size(scene, typed);
    if (!typed.text.empty() && joining.find(typed.text.back()) == std::string_view::npos) {
        // A number behind "Regal" needs one, behind "R-" not.
        ElementRecord blank = canvas_has_symbols(typed) ? text : typed;
        blank.text = " ";
        size.cx += geo_get_element_size(scene, blank).cx;
    }
    const int line_height = typed.text.empty() ? 0 : geo_get_element_size(scene, text).cy;
    const double angle = typed.angle * std::numbers::pi / 180;
    text.angle = typed.angle;
    for (const SIZE way : {SIZE{size.cx, 0}, SIZE{0, size.cy}, SIZE{0, -line_height}}) {
        const double along = way.cx * scene.view.zoom, down = way.cy * scene.view.zoom;
        text.left = typed.left + std::lround(along * std::cos(angle) + down * std::sin(angle));
        text.top = typed.top + std::lround(down * std::cos(angle) - along * std::sin(angle));
        if (geo_lies_on_label(scene, text))
            return;
    }
}

bool canvas_takes_words(const ElementRecord& text, const ElementRecord& words)
{
    return text.kind != ElementKind::year && canvas_has_symbols(text) == canvas_has_symbols(words);
}

std::optional<int> canvas_text_before(const ElementRecord& begun)
{
    const Scene scene = g_open.scene();
    const Elements& elements = scene.document.elements();
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        if (elements[i].text.empty() || !elements[i].is_plain_text())
            continue;
        ElementRecord behind = begun;
        place_behind(scene, elements[i], behind);
        if (behind == begun && canvas_box_to_read(elements[i]).top == canvas_box_to_read(begun).top)
            return i;
    }
    return std::nullopt;
}

static void write_on(int inserted, ElementRecord words)
{
    Elements& elements = g_open.document.elements();
    if (canvas_takes_words(elements[inserted], words))
        return canvas_place_caret(inserted, static_cast<int>(elements[inserted].text.size()));
    if (!doc_has_room_for())
        return;
    place_behind(g_open.scene(), elements[inserted], words);
    elements.push_back(std::move(words));
    canvas_place_caret(static_cast<int>(elements.size()) - 1, 0);
}

bool canvas_insert_element(ElementRecord element)
{
    if (!doc_has_room_for())
        return false;
    const auto typed = typed_line();
    ElementRecord words = text_new_element("");  // as they look until now
    g_document_events.leave_tool_mode();
    const int index = static_cast<int>(g_open.document.elements().size());
    const bool has_room = change_label([&](Document& document) {
        document.elements().push_back(element);
        if (typed && !fit_between_lines(index, *typed))
            return false;
        select(index);
        return true;
    });
    if (!has_room) {
        ui_error(g_canvas.canvas, doc_no_room_for(element));
        return false;
    }
    const ElementRecord& inserted = g_open.document.elements()[index];
    if (typed && (canvas_takes_letters(inserted) || inserted.kind == ElementKind::year))
        write_on(index, std::move(words));
    return true;
}

void canvas_change_element(int index, ElementRecord element)
{
    change_label([&](Document& document) { document.elements()[index] = std::move(element); });
    g_document_events.leave_tool_mode();  // afterwards: an empty text that was being typed would go with it
    select(index);
    doc_show_again();
}

std::optional<int> canvas_typed_text()
{
    const bool is_typed = canvas_edited_text() && !g_canvas.filling_in;  // forms keep their look
    return is_typed ? std::optional(g_open.current_element) : std::nullopt;
}

// The nearest one with texts. A long line has moved all of its label back, so that others tell where texts begin.
static std::optional<int> label_to_go_by(const Document& document, const View& view)
{
    const auto ends_at_edge = [&](const ElementRecord& text) {
        constexpr int rounding = 1;
        return canvas_takes_letters(text) &&
               geo_get_element_view_box({document, view}, text).right >= view.shown_width_px() - rounding;
    };
    std::optional<int> nearest;
    for (int label = document.current_part < 0 ? document.current_label - 1 : -1; label >= 0; --label) {
        const Elements& elements = document.labels[label].elements;
        if (std::ranges::none_of(elements, canvas_takes_letters))
            continue;
        if (std::ranges::none_of(elements, ends_at_edge))
            return label;
        nearest = nearest.value_or(label);
    }
    return nearest;
}

FirstLine canvas_line_of(Document label, const View& view, int text)
{
    ElementRecord& line = label.elements()[text];
    if (const auto begun = canvas_place_begun(line))
        line.move_to(*begun);
    const Scene scene = {label, view};
    const RECT box = geo_get_element_view_box(scene, line);
    return {{box.left, box.top}, canvas_find_hold(scene, text), line};
}

static bool is_on(const Elements& elements, const ElementRecord& text)
{
    return std::ranges::any_of(elements, std::bind_front(ser_is_alike, std::cref(text)));
}

std::optional<FirstLine> canvas_line_of_label_before(const View& view)
{
    const auto label = label_to_go_by(g_open.document, view);
    if (!label)
        return std::nullopt;
    const Elements& open = g_open.document.elements();
    Document there = g_open.document;
    there.current_label = *label;
    const Elements& before = there.elements();
    if (std::ranges::any_of(open, [&](const auto& e) { return canvas_takes_letters(e) && !is_on(before, e); }))
        return std::nullopt;
    const auto is_on_head = [&](const ElementRecord& text) {  // the other side of a standing card
        const int angle = geo_add_orientation(view, text.angle);
        return angle > 90 && angle < 270;
    };
    std::optional<int> first;
    const auto place_of = [&](int text) {
        const RECT box = geo_get_element_view_box({there, view}, before[text]);
        return std::pair(box.top, box.left);
    };
    for (int i = 0; i < static_cast<int>(before.size()); ++i)
        if (canvas_takes_letters(before[i]) && !is_on_head(before[i]) && !is_on(open, before[i]) &&
            (!first || place_of(i) < place_of(*first)))
            first = i;
    return first ? std::optional(canvas_line_of(std::move(there), view, *first)) : std::nullopt;
}

std::optional<ElementRecord> canvas_photo_of_label_before()
{
    std::optional<ElementRecord> photo;
    if (const auto label = label_to_go_by(g_open.document, g_open.view))
        for (const ElementRecord& other : g_open.document.labels[*label].elements)
            if (other.has_trait(trait_edited_picture) && !is_on(g_open.document.elements(), other)) {
                if (photo)
                    return std::nullopt;
                photo = other;
            }
    return photo;
}

std::optional<int> canvas_text_in_line(const Scene& label, const RECT& line)
{
    const Elements& elements = label.document.elements();
    const auto distance = [&](int text) {
        const RECT box = geo_get_element_view_box(label, elements[text]);
        return std::tuple(!canvas_takes_letters(elements[text]),
                          2 * std::abs(box.top - line.top) / std::max(height_of(line), 1),
                          std::abs(box.left - line.left));
    };
    if (std::ranges::none_of(elements, canvas_takes_letters))
        return std::nullopt;
    return std::ranges::min(std::views::iota(0, static_cast<int>(elements.size())), {}, distance);
}

void canvas_take_look_of_next_line(const ElementRecord& text)
{
    text_take_look_of(text);
    const View view = geo_view_to_read(g_open.view, text);
    const auto label = label_to_go_by(g_open.document, view);
    if (!label)
        return;
    Document there = g_open.document;
    there.current_label = *label;
    const Scene scene = {there, view};
    const RECT box = geo_get_element_view_box({g_open.document, view}, text);
    const int line = *canvas_text_in_line(scene, box);
    const auto is_lacking = [](const ElementRecord& other) {
        return canvas_takes_letters(other) && !is_on(g_open.document.elements(), other);
    };
    const auto below = geo_find_line_beyond(scene, line, 1, box.left, is_lacking);
    if (!below)
        return;
    const ElementRecord look = text_new_element("");
    text_take_look_of(there.elements()[line]);
    const bool is_alike = text_new_element("") == look;
    const ElementRecord& next = there.elements()[*below];
    text_take_look_of(is_alike && canvas_takes_words(next, look) ? next : look);
}

POINT canvas_first_line(const View& view)
{
    const int width = view.shown_width_px(), height = view.shown_height_px();
    if (view.shape_code == shape_ring)
        return {width / 5, height / 6};  // above the hole
    if (view.is_round())
        return {width / 8, height / 4};  // a disc has no corners
    // Few printers reach the edges, and some labels begin at that of the sheet.
    constexpr double unprinted_mm = 4.5;
    const SheetFormat& format = g_open.document.format;
    const double missing_mm =
        format.paper_code == DMPAPER_A4 ? unprinted_mm - std::min(format.left_offset, format.top_offset) : 0;
    const int least = rounded(mm_to_units(missing_mm) / view.zoom);
    const RECT front = ovl_get_front({g_open.document, view});
    return {std::max<LONG>(front.left + width_of(front) / 10, std::min(least, width / 4)),
            std::max<LONG>(front.top + height_of(front) / 10, std::min(least, height / 4))};
}

LabelPoint canvas_first_place()
{
    const Document& document = g_open.document;
    const View units = geo_unit_view(document, g_open.view.orientation);
    const RECT room = geo_get_room_for_new(document, units);
    if (document.work_area())
        return {room.left, room.top};
    const RECT front = ovl_get_front({document, units});
    return {std::max(room.left, front.left) + 1, std::max(room.top, front.top) + 1};
}

bool canvas_covers_twin(const ElementRecord& element)
{
    return std::ranges::any_of(g_open.document.elements(), [&](const ElementRecord& other) {
        return std::tie(element.kind, element.left, element.top) == std::tie(other.kind, other.left, other.top);
    });
}

// Few printers reach the edges: only pictures, which may fill their label, and what has no other room begin in the
// corner.
static bool place_free(const Scene& scene, ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const auto placed_at = [&](LabelPoint place) {
        ElementRecord placed = element;
        placed.move_to(place);
        geo_place_rotated(scene, placed);
        geo_bring_onto_label(scene, placed);  // it may be larger than the front
        geo_leave_cut_corner(scene, {&placed, 1});
        return placed;
    };
    LabelPoint place;
    ElementRecord placed;
    const auto has_room_from = [&](LabelPoint start) {
        placed = placed_at(place = start);
        return geo_find_free_place(scene, placed);
    };
    const RECT room = geo_get_room_for_new(scene.document, units);
    const POINT line = canvas_first_line(units);
    const RECT front = ovl_get_front({scene.document, units});
    const LONG white = width_of(front) - width_of(geo_get_seen_box(scene, placed_at({line.x, line.y})));
    const int left = std::min(line.x, front.left + white / 2);  // wide ones have as much on both sides
    const bool may_begin_in_line = !element.has_picture() && !scene.document.work_area();
    const bool is_free = (may_begin_in_line && has_room_from({left, line.y})) || has_room_from(canvas_first_place());
    geo_leave_cut_corner(scene, {&placed, 1});  // what is free below a picture may not be there on a disc
    while (canvas_covers_twin(placed) && (place.x < room.right || place.y < room.bottom)) {
        place.x += step_beside_twin, place.y += step_beside_twin;
        placed = placed_at(place);
    }
    element = std::move(placed);
    return is_free;
}

static bool place_new(const Scene& scene, ElementRecord& element)
{
    const auto typed = canvas_typed_text();
    if (typed)
        canvas_forget_place_begun(scene.document.elements()[*typed]);
    if (typed && element.is_text())
        return place_behind(scene, scene.document.elements()[*typed], element), true;
    if (!typed)
        return place_free(scene, element);
    ElementRecord elsewhere = element;
    element.move_to(canvas_first_place());
    geo_place_rotated(scene, element);
    geo_set_seen_place(scene, element, geo_get_seen_place(scene, scene.document.elements()[*typed]));
    if (geo_find_free_place(scene, element))
        return true;
    const bool is_free = place_free(scene, elsewhere);
    if (is_free)
        element = std::move(elsewhere);
    return is_free;
}

bool canvas_place_new_element(ElementRecord& element)
{
    const bool is_free = place_new(g_open.scene(), element);
    if (element.is_text())
        canvas_keep_visible(element);
    return is_free;
}

LabelPoint canvas_free_place(SIZE size)
{
    ElementRecord all;
    all.kind = ElementKind::text_box;
    all.box_width = size.cx, all.box_height = size.cy;
    place_new(g_open.scene(), all);
    return geo_get_seen_place(g_open.scene(), all);
}
