#include "geometry/making_room.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <map>
#include <optional>
#include <ranges>
#include <utility>
#include <vector>

#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/blocks.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"
#include "geometry/selection.h"
#include "support/gdi.h"

// Texts beside each other are a line. From the first line to the last each goes down as far as those above it need,
// then from the last to the first back up as far as the lower edge needs. What runs down the view instead of being
// level goes the same way: it makes room beside.

namespace {
// Where others make room: below texts that are seen level, or beside them, in a view in which they run down
enum Side { below = 0, beside = 270 };

struct PlacedText {
    int element;
    RECT before, now;            // as it is read, label units
    int white;                   // above and below its letters
    Selection grounds;           // on which it stands: a number in its circle, a title on its band
    Selection drawn_above = {};  // lines, shapes and pictures
    RECT on_grounds, on_label;   // from where to where it may go
    bool is_new = false;
    bool is_on_others = false;  // other labels have it as well, or other numbers of its series
    bool is_in_column = false;  // begins or ends where others do: the user has put it there
    size_t line = 0;            // from the top; those beside each other on one ground are a line
};

// A text and one that stands below it in one column
struct Neighbours {
    size_t above, below;   // their lines
    int64_t least, usual;  // how much farther down the lower one goes; gaps give way first
    bool goes_back;        // the lower one follows, upwards, too
};
}  // namespace

using Grounds = std::map<int, RECT>;  // shapes and pictures

static bool is_on_other_labels(const Document& document, const ElementRecord& text)
{
    const auto has_it = [&](const LabelPosition& label) {
        return &label.elements != &document.elements() &&
               (ser_stands_among(label.elements, text) || (ser_is_spread(text) && ser_find_in(label.elements, text)));
    };
    return document.current_part < 0 && std::ranges::any_of(document.labels, has_it);
}

static PlacedText placed_text(const Scene& before, const Document& now, int text, const Grounds& grounds)
{
    const auto box_in = [&](const Document& document) {
        return geo_blocks_of({document, before.view}, {text}).front().box;
    };
    const Elements &old_elements = before.document.elements(), &elements = now.elements();
    const RECT box = box_in(before.document);
    RECT new_box = box_in(now);
    if (elements[text].text != old_elements[text].text && std::ranges::any_of(elements, ser_is_spread))
        new_box = geo_unite(box, new_box);  // the other labels of the series keep the old letters
    const RECT own = geo_unite(box, new_box);
    const bool is_new = elements[text].has_only_begun();
    const int white = geo_white_beyond_letters(old_elements[text]);
    Block group = {{text}};
    geo_extend_selection_to_groups(old_elements, group.members);
    if (!geo_may_move(old_elements, group, {0, 1}))
        return {text, box, new_box, white, {text}, {}, own, own, is_new};
    RECT room = geo_get_room(now, before.view);
    room.bottom -= 2;  // where a g would lose its end
    room = geo_unite(room, own);
    PlacedText placed = {text, box, new_box, white, {}, {}, room, room, is_new};
    for (const auto& [element, ground] : grounds) {
        const int middle = (box.top + box.bottom) / 2;
        if (ground.bottom <= middle && ground.left < box.right && box.left < ground.right)
            placed.drawn_above.push_back(element);
        if (box.left < ground.left || box.right > ground.right || middle < ground.top || middle > ground.bottom)
            continue;
        placed.grounds.push_back(element);
        RECT& free = placed.on_grounds;
        if (height_of(placed.now) <= height_of(ground))  // else it has outgrown it
            free.top = std::max(free.top, ground.top), free.bottom = std::min(free.bottom, ground.bottom);
    }
    placed.on_grounds = geo_unite(placed.on_grounds, box);
    placed.is_on_others = is_on_other_labels(before.document, old_elements[text]);
    return placed;
}

static std::vector<PlacedText> placed_texts(const Scene& before, const Document& now, Side side)
{
    const Elements& elements = before.document.elements();
    Grounds grounds;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (elements[i].is_drawn() || elements[i].has_picture())
            grounds[i] = geo_get_exact_box(before, elements[i]);
    std::vector<PlacedText> texts;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (elements[i].is_text() && !elements[i].is_arc_text() && !elements[i].is_circle_part() &&
            geo_add_orientation(before.view, elements[i].angle) == side)
            texts.push_back(placed_text(before, now, i, grounds));
    return texts;
}

static bool stands_above(const PlacedText& text, const PlacedText& other, Side side)
{
    const RECT &box = text.before, &next = other.before;
    if (side == beside)  // lines close below each other do not stand beside each other
        return next.top >= box.bottom && box.left + text.white < next.right - other.white &&
               next.left + other.white < box.right - text.white;
    const RECT reach = geo_unite(box, text.now), next_reach = geo_unite(next, other.now);
    const auto middle = [](const RECT& box) { return (box.top + box.bottom) / 2; };
    return reach.left < next_reach.right && next_reach.left < reach.right &&
           ((next.top > box.top && !text.is_new) || middle(next) > box.bottom);
}

static bool has_new_size(const PlacedText& text)  // not what has only moved, such as with one beside it
{
    return text.is_new || width_of(text.before) != width_of(text.now) || height_of(text.before) != height_of(text.now);
}

// As lines typed one after the other do; the user clicks others apart.
static bool are_in_line(const RECT& a, const RECT& b)
{
    constexpr int rounding = 2;
    return std::abs(a.left - b.left) <= rounding || std::abs(a.right - b.right) <= rounding ||
           std::abs(a.left + a.right - b.left - b.right) <= 2 * rounding;
}

// When the letters above it get smaller: not from where the user has clicked, nor over a line that he has drawn between
// them, nor away from its place on other labels for what stands on this one alone.
static bool comes_back(const PlacedText& above, const PlacedText& below)
{
    const int gap = below.before.top - above.before.bottom, height = height_of(above.before);
    const auto is_empty_line = [=](int line) { return std::abs(gap - line) <= std::max(line / 8, 2); };
    return (4 * gap <= 3 * height || is_empty_line(height) || is_empty_line(height_of(below.before))) &&
           above.drawn_above == below.drawn_above && (above.is_on_others || !below.is_on_others);
}

static Neighbours neighbours(const PlacedText& above, const PlacedText& below, Side side, bool gap_grows)
{
    const auto letters = [=](const RECT& box) { return side == beside ? width_of(box) : height_of(box); };
    const int old_gap = below.before.top - above.before.bottom;  // negative: it begins in the room below the letters
    const int gap =
        old_gap < 0 || gap_grows ? old_gap * letters(above.now) / std::max<int>(letters(above.before), 1) : old_gap;
    const bool runs_into = -old_gap > letters(above.before) / 8;  // lines typed in a small view only touch
    const bool belongs_to_it = runs_into ? !has_new_size(above)   // else it made no room when letters got larger
                                         : side == beside || are_in_line(above.before, below.before);
    // At most an empty line is between them.
    const bool is_close = (side == beside || below.line == above.line + 1) && belongs_to_it &&
                          above.grounds == below.grounds &&  // not below a coloured band
                          !above.is_new &&                   // which may take the place of an empty line
                          old_gap < std::min(letters(above.before), letters(below.before)) * 7 / 4;
    const auto white = [&](const PlacedText& text) {
        return text.white * letters(text.now) / std::max<int>(letters(text.before), 1);
    };
    const int nearest = runs_into && side != beside ? -white(above) - white(below) : 0;  // the user has laid it so
    const int64_t touching = above.now.bottom - below.now.top, least = touching + std::min(gap, nearest);
    const int begins_later = side == beside ? std::max<int>(below.now.top - below.before.top, 0) : 0;  // its end stays
    const int64_t following = gap < 0 ? std::max(least, std::min<int64_t>(touching, 0)) : touching + gap + begins_later;
    return {above.line, below.line, least, is_close ? following : least,
            is_close && !below.is_in_column && (side == beside || comes_back(above, below))};
}

static void number_lines(std::vector<PlacedText>& texts)
{
    std::map<Selection, std::vector<Block>> places;
    for (int i = 0; i < static_cast<int>(texts.size()); ++i)
        places[texts[i].grounds].push_back({{i}, texts[i].before});
    std::vector<BlockLine> lines;
    for (auto& [grounds, blocks] : places)
        std::ranges::move(geo_lines_of(std::move(blocks)), std::back_inserter(lines));
    std::ranges::stable_sort(lines, {}, [](const BlockLine& line) { return line.box.top; });
    for (size_t line = 0; line < lines.size(); ++line)
        for (const Block& block : lines[line].blocks)
            texts[block.members.front()].line = line;
}

// Only what begins or ends at one place, such as prices below each other, goes aside together. Users click where their
// texts begin, but only commands make them end together.
static void number_columns(std::vector<PlacedText>& texts)
{
    constexpr int as_clicked = 4, rounding = 1;
    std::ranges::stable_sort(texts, {}, [](const PlacedText& text) { return text.before.top; });
    for (size_t i = texts.size(); i-- > 0;) {
        const auto column = std::find_if(texts.begin() + i + 1, texts.end(), [&](const PlacedText& other) {
            const RECT &a = texts[i].before, &b = other.before;
            return texts[i].grounds == other.grounds &&
                   (std::abs(a.top - b.top) <= as_clicked || std::abs(a.bottom - b.bottom) <= rounding);
        });
        texts[i].line = column == texts.end() ? i : column->line;
        if (column != texts.end())
            texts[i].is_in_column = column->is_in_column = true;
    }
}

// From the upper lines to the lower ones
static std::vector<Neighbours> find_neighbours(std::vector<PlacedText>& texts, Side side)
{
    side == beside ? number_columns(texts) : number_lines(texts);
    const bool all_grow = std::ranges::all_of(texts, has_new_size);  // else gaps would push what is left as it was
    std::vector<Neighbours> found;
    for (const PlacedText& below : texts)
        for (const PlacedText& above : texts)
            if (above.line < below.line && !below.is_new && stands_above(above, below, side))
                found.push_back(neighbours(above, below, side, side == beside ? has_new_size(below) : all_grow));
    std::ranges::sort(found, {}, &Neighbours::below);
    return found;
}

// How far each line goes down so that none runs over another. Nothing: they have no room.
static std::optional<std::vector<int64_t>> find_ways(const std::vector<PlacedText>& texts,
                                                     const std::vector<Neighbours>& pairs, bool leaves_grounds)
{
    const auto room_of = [&](const PlacedText& text) { return leaves_grounds ? text.on_label : text.on_grounds; };
    std::vector<int64_t> ways(texts.size());
    for (const Neighbours& pair : pairs)
        if (pair.goes_back)
            ways[pair.below] = INT16_MIN;
    for (const Neighbours& pair : pairs)
        ways[pair.below] = std::max(ways[pair.below], ways[pair.above] + pair.usual);
    for (const PlacedText& text : texts)
        ways[text.line] = std::min<int64_t>(ways[text.line], room_of(text).bottom - text.now.bottom);
    for (const Neighbours& pair : std::views::reverse(pairs))
        ways[pair.above] = std::min(ways[pair.above], ways[pair.below] - pair.least);
    const auto has_room = [&](const PlacedText& text) { return text.now.top + ways[text.line] >= room_of(text).top; };
    return std::ranges::all_of(texts, has_room) ? std::optional(ways) : std::nullopt;
}

// A ground goes as far as all texts that make room on it, and what else is in a group with texts as far as these.
static int64_t way_of(const Elements& elements, int element, const std::vector<PlacedText>& texts,
                      const std::vector<int64_t>& ways)
{
    std::vector<int64_t> on_it, grouped;
    for (const PlacedText& text : texts) {
        if (text.element == element)
            return ways[text.line];
        if (std::ranges::count(text.grounds, element))
            on_it.push_back(has_new_size(text) ? 0 : ways[text.line]);
        if (geo_share_group(elements[text.element], elements[element]))
            grouped.push_back(ways[text.line]);
    }
    const auto& together = on_it.empty() ? grouped : on_it;
    return together.empty() ? 0 : std::ranges::min(together, {}, [](int64_t way) { return std::abs(way); });
}

static bool make_room(Document& document, const View& view, std::vector<PlacedText> texts, Side side)
{
    if (std::ranges::none_of(texts, has_new_size))
        return true;
    const std::vector<Neighbours> pairs = find_neighbours(texts, side);
    for (const bool leaves_grounds : {false, true}) {
        const auto ways = find_ways(texts, pairs, leaves_grounds);
        if (!ways)
            continue;
        Document placed = document;
        Elements& elements = placed.elements();
        for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
            const POINT way = {0, static_cast<LONG>(way_of(elements, i, texts, *ways))};
            const POINT on_label = geo_label_direction(view, way);
            if (geo_may_move(elements, {{i}, {}}, way))
                geo_move_element(elements[i], on_label.x, on_label.y);
        }
        if (geo_take_places(document, view, std::move(placed)))
            return true;
    }
    return false;
}

void geo_keep_lines_apart(const Document& placed, Document& document, View view)
{
    for (const Side side : {beside, below})
        for (const int turned : {0, 90, 180, 270}) {
            view.orientation = turned;
            make_room(document, view, placed_texts({placed, geo_unit_view(document, turned)}, document, side), side);
        }
}

bool geo_make_room_for_line(Document& document, const View& view, int line, int end_above)
{
    const View units = geo_unit_view(document, view.orientation);
    Document before = document;  // it comes out of the one above
    const POINT back = {0, end_above - geo_get_exact_box({document, units}, document.elements()[line]).bottom};
    const POINT on_label = geo_label_direction(units, back);
    geo_move_element(before.elements()[line], on_label.x, on_label.y);
    std::vector<PlacedText> texts = placed_texts({before, units}, document, below);
    for (PlacedText& text : texts)
        if (text.element == line)
            text.is_new = true, text.on_grounds = text.on_label = text.now;
    return make_room(document, view, std::move(texts), below);
}

// The next line takes the place of this one, of which nothing is left.
static void close_line(Document& document, const View& view, std::vector<PlacedText> texts, PlacedText closed)
{
    int gap = height_of(closed.before);
    for (const PlacedText& text : texts)
        if (stands_above(closed, text, below))
            gap = std::min<int>(gap, text.before.top - closed.before.bottom);
    closed.now.bottom = closed.now.top - std::max(gap, 0);
    texts.push_back(std::move(closed));
    make_room(document, view, std::move(texts), below);
}

void geo_close_line(Document& document, const View& view, int line)
{
    const View units = geo_unit_view(document, view.orientation);
    std::vector<PlacedText> texts = placed_texts({document, units}, document, below);
    const auto found = std::ranges::find(texts, line, &PlacedText::element);
    if (found == texts.end())
        return;
    PlacedText closed = *found;
    texts.erase(found);
    closed.is_new = false;
    InflateRect(&closed.before, 1, 0);  // without letters it would stand above nothing
    close_line(document, view, std::move(texts), std::move(closed));
}

// Of each line, when nothing but whole ones is missing between two in a column; else 0
static int height_of_missing_lines(const Scene& units, const RECT& above, const RECT& next)
{
    const int gap = next.top - above.bottom, height = std::max(height_of(next), 1), lines = (gap + height / 2) / height;
    const auto lies_between = [&](const ElementRecord& element) {
        const RECT box = geo_get_exact_box(units, element);
        return !element.has_only_begun() && box.top > above.top && box.bottom < next.bottom && box.left < next.right &&
               next.left < box.right;
    };
    const bool are_missing = lines > 0 && std::abs(gap - lines * height) <= lines && are_in_line(above, next) &&
                             std::ranges::none_of(units.document.elements(), lies_between);
    return are_missing ? gap / lines : 0;
}

bool geo_close_gap(Document& document, const View& view, int above, int line)
{
    const View units = geo_unit_view(document, view.orientation);
    std::vector<PlacedText> texts = placed_texts({document, units}, document, below);
    std::erase_if(texts, [](const PlacedText& text) { return text.is_new; });
    const auto upper = std::ranges::find(texts, above, &PlacedText::element);
    const auto next = std::ranges::find(texts, line, &PlacedText::element);
    if (upper == texts.end() || next == texts.end() || upper->grounds != next->grounds)
        return false;
    PlacedText closed = *next;
    closed.before.bottom = next->before.top;
    closed.before.top -= height_of_missing_lines({document, units}, upper->before, next->before);
    closed.now = closed.before;
    const Elements before = document.elements();
    close_line(document, view, std::move(texts), std::move(closed));
    return document.elements() != before;
}
