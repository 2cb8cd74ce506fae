#include "canvas/kept_contents.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "canvas/counterparts.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/resizing.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/text.h"
#include "text/arc_text.h"
#include "text/text_look.h"

// Of a box: where texts of different lengths stand alike
using Anchor = int (*)(const RECT& box);
static int left_of(const RECT& box) { return box.left; }
static int right_of(const RECT& box) { return box.right; }
static int top_of(const RECT& box) { return box.top; }
static int bottom_of(const RECT& box) { return box.bottom; }
static int centre_of(const RECT& box) { return (box.left + box.right) / 2; }
static int middle_of(const RECT& box) { return (box.top + box.bottom) / 2; }
constexpr Anchor across[] = {left_of, centre_of, right_of}, down[] = {top_of, middle_of, bottom_of};

// ---- Look

static bool look_alike(const ElementRecord& line, const ElementRecord& text)
{
    return text.kind == ElementKind::text && line.is_text() && text_in_look_of(line, text) == text;
}

// For each label what stands there for the copies, or -1
using OlderCopies = std::vector<std::vector<int>>;

// A long name may be small for want of room, which is no reason for the others.
static bool has_room_for(const Scene& units, const ElementRecord& copy, int letter_height)
{
    const Elements& open = units.document.elements();
    const int line = doc_find_originals({copy}, open).front();
    if (line < 0)
        return true;
    ElementRecord larger = copy;
    larger.set_letter_height(letter_height);
    view_settle_text(units, line, units.document, larger);
    const Overhang overhang = geo_get_overhang(units, larger);
    const RECT before = geo_get_exact_box(units, copy);
    RECT now = geo_get_exact_box(units, larger);  // in its line: those below it make room
    if (copy.runs_upright())
        now.left = before.left, now.right = before.right;
    else
        now.top = before.top, now.bottom = before.bottom;
    const auto comes_over = [&](const ElementRecord& other) {
        const RECT box = geo_get_exact_box(units, other);
        RECT common;
        return !other.is_drawn() && IntersectRect(&common, &box, &now) && !IntersectRect(&common, &box, &before);
    };
    return (copy.runs_upright() ? std::max(overhang.top, overhang.bottom) : std::max(overhang.left, overhang.right)) <=
               0 &&
           std::ranges::none_of(open, comes_over);
}

// A second name on a label goes on looking like the line that it was like, the last of several.
static void adapt_second_names(const Scene& units, const Scene& before, const std::vector<int>& lines, Elements& label)
{
    const Elements& old = before.document.elements();
    const std::vector<int> known = doc_find_counterparts(units, units.document.elements(), old);
    for (int text = 0; text < std::ssize(old); ++text)
        for (const int line : lines)
            if (line >= 0 && !std::ranges::count(known, text) && look_alike(old[line], old[text])) {
                label[text] = text_in_look_of(label[line], old[text]);
                view_settle_text(before, text, before.document, label[text]);
            }
}

// The copied one before its latest changes, if it was there
static std::optional<ElementRecord> earlier_version(const Elements& before_changes, const ElementRecord& copy)
{
    const int before = doc_find_origin(copy.origin, before_changes);
    return before < 0 ? std::nullopt : std::optional(before_changes[before]);
}

// A thicker frame is no larger one.
static RECT box_without_pen(const Scene& units, const ElementRecord& element)
{
    if (element.kind != ElementKind::shape)
        return geo_get_exact_box(units, element);
    const LabelPoint a = element.first_end(), b = element.second_end();
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

// What was changed of the copy, where the shape was still like it
static void redraw_kept(const ElementRecord& earlier, const ElementRecord& copy, ElementRecord& kept)
{
    const auto take_over = [&](auto property, auto set) {
        if (std::invoke(property, earlier) == std::invoke(property, kept))
            std::invoke(set, kept, std::invoke(property, copy));
    };
    take_over(&ElementRecord::pen_width, &ElementRecord::set_pen_width);
    take_over(&ElementRecord::pen_style, &ElementRecord::set_pen_style);
    take_over(&ElementRecord::pen_color, &ElementRecord::set_pen_color);
    take_over(&ElementRecord::corner_mm, &ElementRecord::set_corner_mm);
    take_over(&ElementRecord::shape_code, &ElementRecord::set_shape_code);
    for (const ColorField color : {&StoredElement::color, &StoredElement::gradient_color})
        take_over(color, [&](ElementRecord& shape, COLORREF number) { shape.*color = number; });
    take_over(&ElementRecord::gradient_dir, [](ElementRecord& shape, int angle) { shape.gradient_dir = angle; });
}

static void put_in_middle_of(const Scene& units, const ElementRecord& before, ElementRecord& turned)
{
    const RECT from = geo_get_exact_box(units, turned), to = geo_get_exact_box(units, before);
    geo_move_element(turned, centre_of(to) - centre_of(from), middle_of(to) - middle_of(from));
}

// Shapes, bows and barcodes become as large as the copy has been made, and photos fit into its frame.
static void reshape_kept(const Scene& units, const ElementRecord& earlier, const ElementRecord& copy,
                         ElementRecord& kept)
{
    const auto size_of = [&](const ElementRecord& element) {
        const RECT box = box_without_pen(units, element);
        return std::pair(std::max<int>(width_of(box), 1), std::max<int>(height_of(box), 1));
    };
    const auto [width, height] = size_of(copy);
    const bool is_resized = size_of(earlier) != std::pair(width, height);
    const ElementRecord before = kept;
    if (copy.is_drawn()) {
        redraw_kept(earlier, copy, kept);
        if (copy.kind == ElementKind::shape && is_resized)
            kept.set_ends(copy.first_end(), copy.second_end());
        if (copy.kind == ElementKind::shape && kept != before)
            shape_update_line_bounds(kept);
    } else if (copy.is_barcode()) {
        if (size_of(earlier) != size_of(kept) || earlier.angle != kept.angle)
            return;
        kept.angle = copy.angle;
        const RECT box = geo_get_element_box(units, kept);
        geo_resize_element(units, kept, box, {box.left, box.top, box.left + width, box.top + height}, {1, 1});
        put_in_middle_of(units, before, kept);
    } else if (!is_resized) {
        return;
    } else if (copy.is_arc_text() && kept.is_arc_text()) {
        kept.arc_radius = copy.arc_radius, kept.arc_extra = copy.arc_extra;
        text_keep_arc_middle(before, kept);
    } else if (copy.has_picture()) {
        const auto [kept_width, kept_height] = size_of(kept);
        geo_scale_element(units, kept, std::min(double(width) / kept_width, double(height) / kept_height),
                          {kept.left, kept.top});
    }
}

// Texts take on what was changed on a single copied one, and else what they had in common with the copy or with most
// others: of its look only what was changed, if anything. One that would lose its end stays as it is.
std::vector<std::string> doc_adapt_kept(const Scene& units, const Elements& copies, const Elements& before_changes,
                                        const ChosenLabels& chosen, const OwnContents& own, Document& document)
{
    Document before = document;
    before.current_part = -1;
    const View view = geo_unit_view(before);
    OlderCopies older(document.labels.size(), std::vector<int>(copies.size(), -1));
    for (size_t i = 0; i < older.size(); ++i)
        if (chosen.labels[i])
            older[i] = doc_find_older_copies(units, copies, document.labels[i].elements);
    bool are_resized = false;
    std::set<std::pair<int, int>> lacking_room;  // labels and their texts
    for (int copy = 0; copy < std::ssize(copies); ++copy) {
        const auto earlier = earlier_version(before_changes, copies[copy]);
        Elements texts;
        for (size_t i = 0; i < older.size(); ++i)
            if (older[i][copy] >= 0) {
                ElementRecord& kept = document.labels[i].elements[older[i][copy]];
                if (earlier)
                    reshape_kept(units, *earlier, copies[copy], kept);
                texts.push_back(kept);
            }
        std::vector<LookTrait> traits = {text_turned_as};  // first: an upright text has other room for its letters
        traits.insert(traits.end(), std::begin(text_look), std::end(text_look));
        for (const LookTrait look_like : traits) {
            if (!copies[copy].is_text())
                break;
            const auto looks_like = [&](const ElementRecord& line) {
                return [&](const ElementRecord& text) { return look_like(line, text) == text; };
            };
            const auto is_other = [&](const ElementRecord& text) { return !looks_like(copies[copy])(text); };
            if (earlier && !is_other(*earlier))
                continue;
            const bool is_meant = copies.size() == 1 && earlier;
            const auto usual = std::ranges::find_if(texts, [&](const ElementRecord& one) {
                return 2 * std::ranges::count_if(texts, looks_like(one)) > std::ssize(texts);
            });
            const bool resizes = look_like == text_as_large_as;
            for (size_t i = 0; i < older.size(); ++i) {
                const int text = older[i][copy];
                if (text < 0 || !is_other(document.labels[i].elements[text]))
                    continue;
                ElementRecord& kept = document.labels[i].elements[text];
                const bool is_like_others =
                    (usual != texts.end() && looks_like(*usual)(kept)) || (earlier && looks_like(kept)(*earlier));
                if (own[i].keeps_look(copy, look_like))
                    continue;
                if (!is_meant &&
                    !(is_like_others && (!resizes || has_room_for(units, copies[copy], kept.letter_height()))))
                    continue;
                are_resized |= resizes;
                before.current_label = static_cast<int>(i);
                ElementRecord changed = look_like(copies[copy], kept);
                const bool turns = look_like == text_turned_as;
                if (turns && !kept.is_arc_text())
                    put_in_middle_of(units, kept, changed);
                if (view_settle_text({before, view}, text, before, changed,
                                     turns ? TextStays::as_placed : TextStays::as_held))
                    kept = std::move(changed);
                else
                    lacking_room.emplace(before.current_label, text);
            }
        }
    }
    for (size_t i = 0; i < older.size(); ++i) {
        before.current_label = document.current_label = static_cast<int>(i);
        adapt_second_names(units, {before, view}, older[i], document.elements());
        if (are_resized)
            geo_keep_lines_apart(before, document, view);
    }
    document.current_label = units.document.current_label;
    std::vector<std::string> names;
    for (const auto& [label, text] : lacking_room)
        names.push_back(fill_in(txt::element_auf_nr,
                                {doc_summary(document.labels[label].elements[text]), std::to_string(label + 1)}));
    return names;
}

// ---- Place

static RECT place_of(const Scene& units, const ElementRecord& element)
{
    const auto [left, top] = std::pair(element.left, element.top);
    return element.is_arc_text() ? RECT{left, top, left, top} : box_without_pen(units, element);
}

// What began with the others, ended with them or had its middle there still does so when all have been turned.
static KeptPlace turn_place(const KeptPlace& place, int angle)
{
    const auto side = [](int turned) { return turned % 180 == 0 ? 0 : turned % 360 < 180 ? 1 : -1; };
    const auto way = [&](int turned) { return POINT{side(turned + 90), -side(turned)}; };  // where a text runs to
    if (!place.sideways || !place.in_height)
        return {};
    const POINT from = way(*place.turned_from), to = way(angle);
    const auto along = from.x ? from.x * (std::ranges::find(across, place.sideways) - across - 1)
                              : from.y * (std::ranges::find(down, place.in_height) - down - 1);
    return {across[1 + along * to.x], down[1 + along * to.y], {}};
}

namespace {
struct Place {
    RECT box;
    Overhang out;  // what reaches over the edge has not moved back from it
    int angle;
};
struct Line {  // at which boxes stand
    Anchor KeptPlace::*by;
    Anchor anchor = nullptr;
    int place = 0;

    // A long text that has moved back from the edge and can come no nearer counts as standing there.
    bool holds(const Place& one) const
    {
        const LONG way = place - anchor(one.box);
        const POINT possible = geo_limit_way(one.out, {way, way});
        return std::abs(by == &KeptPlace::sideways ? possible.x : possible.y) <= 1;
    }
};
}  // namespace
using Places = std::map<int, Place>;  // by label

// Of what stands on other labels for each element of the open one
static std::vector<Places> find_places(const Scene& units, const OwnContents& own)
{
    const Document& document = units.document;
    std::vector<Places> places(document.elements().size());
    for (int label = 0; label < std::ssize(own) - 1; ++label) {
        if (label == document.current_label)
            continue;
        const Elements& elements = document.labels[label].elements;
        const std::vector<int> counterparts = doc_find_counterparts(units, document.elements(), elements);
        for (size_t i = 0; i < places.size(); ++i)
            if (counterparts[i] >= 0) {
                const ElementRecord& there = elements[counterparts[i]];
                const bool is_inside = geo_lies_on_label(units, there);
                places[i][label] = {place_of(units, there), is_inside ? geo_get_overhang(units, there) : unlimited_room,
                                    there.angle};
            }
    }
    return places;
}

// At which most stand; when there are several, the one next to the copy before it was moved. A single one has none from
// which it could differ on purpose: it follows, by what both were alike to the eye.
static Line find_common_line(const Places& places, Anchor KeptPlace::*by, const RECT& earlier_copy)
{
    constexpr int by_eye = 4;
    std::pair most = places.size() == 1 ? std::pair(1, -by_eye) : std::pair(static_cast<int>(places.size()) / 2, 0);
    Line common = {by};
    for (const Anchor anchor : by == &KeptPlace::sideways ? across : down)
        for (const auto& [label, usual] : places) {
            const Line line = {by, anchor, anchor(usual.box)};
            const auto is_held = [&](const auto& one) { return line.holds(one.second); };
            const std::pair found = {static_cast<int>(std::ranges::count_if(places, is_held)),
                                     -std::abs(anchor(earlier_copy) - line.place)};
            if (found > most)
                most = found, common = line;
        }
    return common;
}

std::vector<std::vector<KeptPlace>> doc_find_kept_places(const Scene& units, const Elements& copies,
                                                         const OwnContents& own)
{
    const Document& document = units.document;
    const Elements &open = document.elements(), before_changes = doc_before_changes(document);
    const std::vector<const Elements*> earlier = doc_find_earlier(document);
    const std::vector<Places> places = find_places(units, own);
    std::vector<std::vector<KeptPlace>> kept_places(document.labels.size(), std::vector<KeptPlace>(open.size()));
    for (const int original : doc_find_originals(copies, open)) {
        if (original < 0)
            continue;
        const ElementRecord& copy = open[original];
        const auto before = earlier_version(before_changes, copy);
        const RECT box = place_of(units, copy), earlier_box = place_of(units, before.value_or(copy));
        const bool may_have_turned =  // nobody may know of an earlier angle
            copy.is_text() && !copy.is_arc_text() && (!before || before->angle != copy.angle);
        const bool has_turned = before && may_have_turned;
        const bool is_centred = !has_turned && std::abs(centre_of(geo_get_element_box(units, copy)) -
                                                        rounded(units.view.label_width_px / 2)) <= 1;
        for (const auto by : {&KeptPlace::sideways, &KeptPlace::in_height}) {
            const bool is_sideways = by == &KeptPlace::sideways;
            const Line common = find_common_line(places[original], by, earlier_box);
            const Anchor anchor = is_sideways && is_centred ? centre_of
                                  : common.anchor           ? common.anchor
                                                            : (is_sideways ? across : down)[0];
            const auto has_moved = [&](const Elements* label) {
                const int there = doc_find_origin(copy.origin, *label);
                return there >= 0 && std::abs(anchor(place_of(units, (*label)[there])) - anchor(box)) > 1;
            };
            const bool all_follow =
                places[original].size() == 1 || has_turned || std::ranges::any_of(earlier, has_moved);
            for (const auto& [label, place] : places[original])
                if (all_follow || (common.anchor && common.holds(place)))
                    kept_places[label][original].*by = anchor;
        }
        for (const auto& [label, place] : places[original])
            if (may_have_turned && place.angle != copy.angle)
                kept_places[label][original].turned_from = place.angle;
    }
    return kept_places;
}

LabelPoint doc_way_of_kept(const Scene& units, const ElementRecord& copy, const ElementRecord& kept, KeptPlace place,
                           bool makes_room)
{
    if (place.turned_from && kept.angle != copy.angle)  // it had no room in that direction, or has one of its own
        place = {};
    else if (place.turned_from)
        place = turn_place(place, copy.angle);
    if (makes_room && kept.runs_upright())
        place.sideways = left_of;
    else if (makes_room)
        place.in_height = top_of;
    const RECT there = place_of(units, copy), here = place_of(units, kept);
    const auto way = [&](Anchor anchor) {
        const int distance = anchor ? anchor(there) - anchor(here) : 0;
        return std::abs(distance) > 1 ? distance : 0;  // a middle is rounded
    };
    return {way(place.sideways), way(place.in_height)};
}

void doc_move_with_copies(const Scene& units, const Elements& before, const std::vector<int>& counterparts,
                          Elements& label)
{
    for (int more = 0; more < std::ssize(before); ++more) {
        const ElementRecord& line = before[more];
        if (line.is_drawn() || label[more] != line || std::ranges::count(counterparts, more))
            continue;
        const bool is_upright = line.runs_upright();
        const RECT place = place_of(units, line);
        for (const Anchor flush : is_upright ? down : across) {
            std::set<int> ways_right, ways_down;
            for (const int copy : counterparts) {
                if (copy < 0 || !before[copy].is_text() || before[copy].runs_upright() != is_upright)
                    continue;
                const RECT from = place_of(units, before[copy]), to = place_of(units, label[copy]);
                if (std::abs(flush(from) - flush(place)) > 1)
                    continue;
                ways_right.insert(is_upright ? to.left - from.left : flush(to) - flush(from));
                ways_down.insert(is_upright ? flush(to) - flush(from) : to.top - from.top);
            }
            if (ways_right.empty())
                continue;
            const auto common = [](const std::set<int>& ways) { return ways.size() == 1 ? *ways.begin() : 0; };
            geo_move_element(label[more], common(ways_right), common(ways_down));
            geo_bring_onto_label(units, line, label[more]);
            break;
        }
    }
}
