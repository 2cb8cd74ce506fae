#include "geometry/stacking.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "geometry/blocks.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "support/gdi.h"

int geo_get_highest(const Document& document, const View& view, const Selection& selection)
{
    int height = 0;
    for (const Block& block : geo_blocks_of({document, geo_unit_view(document, view.orientation)}, selection))
        height = std::max<int>(height, height_of(block.box));
    return height;
}

namespace {
// What stands beside each other, such as a name and its price, is one line and stays so.
struct Line {
    std::vector<Block> blocks;
    RECT box = {};
};
}  // namespace

static bool belongs_to(const Line& line, const RECT& box)
{
    const RECT& first = line.blocks.front().box;
    const auto is_beside = [&](const Block& other) {
        return box.left >= other.box.right || box.right <= other.box.left;
    };
    return box.top < (first.top + first.bottom) / 2 && std::ranges::all_of(line.blocks, is_beside);
}

// From top to bottom; those upon each other in the order in which they were selected
static std::vector<Line> lines_of(const Scene& units, const Selection& selection)
{
    std::vector<Block> blocks = geo_blocks_of(units, selection);
    std::ranges::stable_sort(blocks, {}, [](const Block& block) { return block.box.top; });
    std::vector<Line> lines;
    for (Block& block : blocks) {
        if (lines.empty() || !belongs_to(lines.back(), block.box))
            lines.push_back({{}, block.box});
        Line& line = lines.back();
        line.box = geo_unite(line.box, block.box);
        line.blocks.push_back(std::move(block));
    }
    return lines;
}

namespace {
struct Move {
    const Block* block;
    int64_t across = 0, down = 0;
};
}  // namespace

// False, and nothing has moved: one has no room there.
static bool move_blocks(Document& document, const View& view, const std::vector<Move>& moves, bool may_stick_out)
{
    Document placed = document;
    for (const auto& [block, across, down] : moves) {
        if (std::abs(block->box.left + across) > INT16_MAX || std::abs(block->box.top + down) > INT16_MAX)
            return false;
        geo_move_block(placed, view, *block, {static_cast<LONG>(across), static_cast<LONG>(down)});
    }
    const auto stays = [&](const ElementRecord& before, const ElementRecord& element) {
        return geo_stays_on_label({document, view}, before, element);
    };
    if (!may_stick_out && !std::ranges::equal(document.elements(), placed.elements(), stays))
        return false;
    document = std::move(placed);
    return true;
}

// Puts lines at these heights.
static bool place_lines(Document& document, const View& view, const std::vector<Line>& lines,
                        const std::vector<int64_t>& tops, bool may_stick_out)
{
    std::vector<Move> moves;
    for (size_t i = 0; i < lines.size(); ++i)
        for (const Block& block : lines[i].blocks)
            moves.push_back({.block = &block, .down = tops[i] - lines[i].box.top});
    return move_blocks(document, view, moves, may_stick_out);
}

bool geo_stack_by_lines(Document& document, const View& view, const Selection& selection, int line, StackFrom from)
{
    const std::vector<Line> lines = lines_of({document, geo_unit_view(document, view.orientation)}, selection);
    if (lines.empty())
        return true;
    const int64_t way_down = int64_t{line} * static_cast<int>(lines.size() - 1);
    int64_t top = from == StackFrom::top ? std::max(lines.front().box.top, 0L) : lines.back().box.top - way_down;
    std::vector<int64_t> tops;
    for (size_t i = 0; i < lines.size(); ++i, top += line)
        tops.push_back(top);
    return place_lines(document, view, lines, tops, false);
}

// Side by side, the leftmost stays
static bool space_out(Document& document, const View& view, Line row, int gap)
{
    std::ranges::stable_sort(row.blocks, {}, [](const Block& block) { return block.box.left; });
    std::vector<Move> moves;
    int64_t left = row.box.left;
    for (const Block& block : row.blocks) {
        moves.push_back({.block = &block, .across = left - block.box.left});
        left += width_of(block.box) + int64_t{gap};
    }
    return move_blocks(document, view, moves, false);
}

bool geo_stack_with_gap(Document& document, const View& view, const Selection& selection, int gap)
{
    const std::vector<Line> lines = lines_of({document, geo_unit_view(document, view.orientation)}, selection);
    if (lines.empty())
        return true;
    if (lines.size() == 1)
        return space_out(document, view, lines.front(), gap);
    // Lines of text may grow beyond the label: the user sees it and makes them smaller.
    const ElementRecord& first = document.elements()[selection.front()];
    const bool are_texts = first.is_plain_text() || first.kind == ElementKind::db_field;
    int64_t top = are_texts ? lines.front().box.top : std::max(lines.front().box.top, 0L);
    std::vector<int64_t> tops;
    for (const Line& line : lines) {
        tops.push_back(top);
        top += height_of(line.box) + int64_t{gap};
    }
    return place_lines(document, view, lines, tops, are_texts);
}

// Not a paragraph of its own, which a blank line would set apart
static bool follows_closely(const RECT& line, const RECT& next)
{
    const int gap = next.top - line.bottom;
    return gap > -height_of(line) / 2 && gap < height_of(line) * 3 / 4;
}

static Selection members_of(const Line& line)
{
    Selection members;
    for (const Block& block : line.blocks)
        members.insert(members.end(), block.members.begin(), block.members.end());
    return members;
}

static bool lies_level(const View& view, const ElementRecord& element)
{
    return element.is_text() && !element.is_arc_text() && !element.is_circle_part() &&
           geo_add_orientation(view, element.angle) == 0;
}

// The shapes and pictures on which each element stands: a number stays in its circle, a price on its star. Those do not
// count over whose texts a changed one now runs.
static std::vector<Selection> grounds_of(const Scene& before, const Scene& now, const Selection& changed)
{
    const Elements& elements = before.document.elements();
    std::vector<RECT> boxes;
    for (const ElementRecord& element : elements)
        boxes.push_back(geo_get_exact_box(before, element));
    std::vector<Selection> grounds(elements.size());
    for (int ground = 0; ground < static_cast<int>(elements.size()); ++ground) {
        if (!elements[ground].is_drawn() && !elements[ground].has_picture())
            continue;
        Selection texts;
        for (int i = 0; i < static_cast<int>(elements.size()); ++i)
            if (elements[i].is_text() &&
                PtInRect(&boxes[ground], {(boxes[i].left + boxes[i].right) / 2, (boxes[i].top + boxes[i].bottom) / 2}))
                texts.push_back(i);
        const auto runs_over_them = [&](int text) {
            const RECT box = geo_get_exact_box(now, now.document.elements()[text]);
            const auto is_met = [&](int other) {
                RECT common;
                return IntersectRect(&common, &box, &boxes[other]) != 0;
            };
            return !std::ranges::count(texts, text) && std::ranges::any_of(texts, is_met);
        };
        if (std::ranges::none_of(changed, runs_over_them))
            for (const int text : texts)
                grounds[text].push_back(ground);
    }
    return grounds;
}

static bool lie_in_one_column(const Line& a, const Line& b)
{
    return a.box.left < b.box.right && b.box.left < a.box.right;
}

static bool stands_above(const Line& line, const Line& other)
{
    return lie_in_one_column(line, other) && other.box.top > (line.box.top + line.box.bottom) / 2;
}

// Together with those that they could run into when they grow: below them one after the other, and above
static Selection with_lines_round(const Scene& units, const Document& now, const std::vector<Selection>& grounds,
                                  Selection texts)
{
    const Elements& elements = units.document.elements();
    const auto is_level = [&](int index) { return lies_level(units.view, elements[index]); };
    if (!std::ranges::all_of(texts, is_level))
        return texts;
    Selection others;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (is_level(i) && !std::ranges::count(texts, i) && std::ranges::includes(grounds[texts.front()], grounds[i]))
            others.push_back(i);
    std::vector<Line> changed = lines_of(units, texts);
    for (Line& line : changed) {  // longer ones reach over others
        const RECT box = geo_box_round(geo_blocks_of({now, units.view}, members_of(line)));
        line.box.left = std::min(line.box.left, box.left), line.box.right = std::max(line.box.right, box.right);
    }
    std::vector<Line> above = changed;
    for (Line& next : lines_of(units, others)) {
        const bool follows = std::ranges::any_of(above, [&](const Line& line) { return stands_above(line, next); });
        if (!follows && std::ranges::none_of(changed, [&](const Line& line) { return stands_above(next, line); }))
            continue;
        std::ranges::copy(members_of(next), std::back_inserter(texts));
        if (follows)
            above.push_back(std::move(next));
    }
    return texts;
}

View geo_view_to_read(View view, const ElementRecord& text)
{
    if (text.angle % 90 == 0)
        view.orientation = text.angle;
    return view;
}

namespace {
// Lines from top to bottom, each with room for what has grown above it
struct LineColumn {
    std::vector<Line> lines;
    std::vector<int64_t> tops, steps;  // how far each begins at least below the one above
    RECT last_before = {};

    void add(const RECT& before, Line line, bool has_ground_of_last);
};
}  // namespace

void LineColumn::add(const RECT& before, Line line, bool has_ground_of_last)
{
    int64_t top = line.box.top, step = 0;
    if (!lines.empty()) {
        const int64_t new_height = height_of(lines.back().box), end_above = tops.back() + new_height;
        const int gap = before.top - last_before.bottom;  // negative: it begins in the room below the letters
        const bool is_close = has_ground_of_last && follows_closely(last_before, before);
        if (is_close)
            top = end_above + (gap < 0 ? gap * new_height / height_of(last_before) : gap);
        else if (gap >= 0)
            top = std::max(top, end_above);
        step = is_close ? top - tops.back() : std::min(top - tops.back(), new_height);
    }
    last_before = before;
    lines.push_back(std::move(line));
    tops.push_back(top);
    steps.push_back(step);
}

// `texts` stand on the same grounds and are turned alike.
static void keep_lines_apart(const Document& before, Document& document, const View& view,
                             const std::vector<Selection>& grounds, const Selection& texts)
{
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Line> old =
        lines_of({before, units}, with_lines_round({before, units}, document, grounds, texts));
    if (old.size() < 2)
        return;
    const auto ground_of = [&](const Line& line) { return grounds[line.blocks.front().members.front()]; };
    LineColumn column;
    for (size_t i = 0; i < old.size(); ++i) {
        std::vector<Block> blocks = geo_blocks_of({document, units}, members_of(old[i]));
        const RECT box = geo_box_round(blocks);
        // Lines below a coloured band do not climb onto it.
        column.add(old[i].box, {std::move(blocks), box}, i > 0 && ground_of(old[i]) == ground_of(old[i - 1]));
    }
    const RECT room = geo_get_room(document, units);
    const LONG lowest = std::max(room.bottom, old.back().box.bottom), highest = std::min(room.top, old.front().box.top);
    for (const bool keeps_gaps : {true, false}) {  // which go before a line runs over another
        std::vector<int64_t> tops = column.tops;
        tops.back() = std::min<int64_t>(tops.back(), lowest - height_of(column.lines.back().box));
        for (size_t i = tops.size() - 1; i > 0; --i) {
            const int64_t step = column.steps[i], height = height_of(column.lines[i - 1].box);
            tops[i - 1] = std::min(tops[i - 1], tops[i] - (keeps_gaps ? step : std::min(step, height)));
        }
        if (tops.front() >= highest && place_lines(document, view, column.lines, tops, false))
            return;
    }
}

// Texts that share a group with another of these: they make room for each other as if they were free.
static Selection texts_grouped_with(const Elements& elements, const Selection& lines)
{
    Selection grouped;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (elements[i].is_text() && std::ranges::any_of(lines, [&](int line) {
                return line != i && geo_share_group(elements[line], elements[i]);
            }))
            grouped.push_back(i);
    return grouped;
}

static void group_again(Elements& elements, const Elements& before, const Selection& texts)
{
    for (const int text : texts) {
        elements[text].set_state(state_grouped, true);
        elements[text].group_number = before[text].group_number;
    }
}

void geo_keep_lines_apart(const Document& placed, Document& document, const View& view, Selection texts)
{
    const Elements grouped = document.elements();
    const Selection parted = texts_grouped_with(grouped, texts);
    Document before = placed;
    for (Document* parts : {&before, &document})
        geo_ungroup_elements(parts->elements(), parted);
    std::erase_if(texts, [&](int text) { return before.elements()[text].is_arc_text(); });  // keep their circle
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Selection> grounds = grounds_of({before, units}, {document, units}, texts);
    while (!texts.empty()) {
        const int first = texts.front();
        const auto others = std::ranges::stable_partition(texts, [&](int text) {
            return grounds[text] == grounds[first] && before.elements()[text].angle == before.elements()[first].angle;
        });
        keep_lines_apart(before, document, geo_view_to_read(view, before.elements()[first]), grounds,
                         {texts.begin(), others.begin()});
        texts.erase(texts.begin(), others.begin());
    }
    group_again(document.elements(), grouped, parted);
}

bool geo_make_room_for_line(Document& document, const View& view, int line, int end_above)
{
    const View units = geo_unit_view(document, view.orientation);
    const Scene scene = {document, units};
    const Elements elements = document.elements();
    const RECT added = geo_get_exact_box(scene, elements[line]);
    Selection texts, above;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        const RECT box = geo_get_exact_box(scene, elements[i]);
        if (i != line && lies_level(units, elements[i]))
            ((box.top + box.bottom) / 2 > end_above ? texts : above).push_back(i);
    }
    const Selection parted = texts_grouped_with(elements, above);
    geo_ungroup_elements(document.elements(), parted);
    LineColumn column;
    column.add({0, INT16_MIN, 0, INT16_MIN}, {{}, added}, false);  // it has grown from nothing above them
    for (Line& next : lines_of(scene, texts)) {
        const RECT box = next.box;
        if (std::ranges::any_of(column.lines, [&](const Line& other) { return lie_in_one_column(other, next); }))
            column.add(box, std::move(next), true);
    }
    const bool has_room = place_lines(document, view, column.lines, column.tops, false);
    group_again(document.elements(), elements, parted);
    return has_room;
}

// The way of a side along one axis to its place at the nearer edge
static int way_to_edge(LONG near_side, LONG far_side, LONG near_edge, LONG far_edge, int distance)
{
    const bool is_near = near_side < near_edge + (far_edge - near_edge) / 2;
    return is_near ? near_edge + distance - near_side : far_edge - distance - far_side;
}

bool geo_move_to_edges(Document& document, const View& view, const Selection& selection, SeenAxis axis, int distance)
{
    const View units = geo_unit_view(document, view.orientation);
    const RECT room = geo_get_room(document, units);
    std::vector<Block> blocks = geo_blocks_of({document, units}, selection);
    for (Block& block : blocks) {  // as wide as it becomes on any label
        const Overhang out = geo_get_overhang({document, view}, block.members);
        block.box = geo_unite(
            block.box, {room.left - out.left, room.top - out.top, room.right + out.right, room.bottom + out.bottom});
    }
    const auto extent = [&](const RECT& box) { return axis == SeenAxis::horizontal ? width_of(box) : height_of(box); };
    const int free_room = extent(room) - distance;
    if (distance > extent(room) / 2 ||
        std::ranges::any_of(blocks, [&](const Block& block) { return extent(block.box) > free_room; }))
        return false;
    for (const Block& block : blocks) {
        const RECT& box = block.box;
        const POINT way = axis == SeenAxis::horizontal
                              ? POINT{way_to_edge(box.left, box.right, room.left, room.right, distance), 0}
                              : POINT{0, way_to_edge(box.top, box.bottom, room.top, room.bottom, distance)};
        geo_move_block(document, view, block, way);
    }
    return true;
}
