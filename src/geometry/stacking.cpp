#include "geometry/stacking.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>
#include <vector>

#include "geometry/blocks.h"
#include "geometry/element_box.h"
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
    if (!may_stick_out)
        return geo_take_places(document, view, std::move(placed));
    document = std::move(placed);
    return true;
}

// Puts lines at these heights.
static bool place_lines(Document& document, const View& view, const std::vector<BlockLine>& lines,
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
    const std::vector<BlockLine> lines =
        geo_lines_of(geo_blocks_of({document, geo_unit_view(document, view.orientation)}, selection));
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
static bool space_out(Document& document, const View& view, BlockLine row, int gap)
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
    const std::vector<BlockLine> lines =
        geo_lines_of(geo_blocks_of({document, geo_unit_view(document, view.orientation)}, selection));
    if (lines.empty())
        return true;
    if (lines.size() == 1)
        return space_out(document, view, lines.front(), gap);
    // Lines of text may grow beyond the label: the user sees it and makes them smaller.
    const ElementRecord& first = document.elements()[selection.front()];
    const bool are_texts = first.is_plain_text() || first.kind == ElementKind::db_field;
    int64_t top = are_texts ? lines.front().box.top : std::max(lines.front().box.top, 0L);
    std::vector<int64_t> tops;
    for (const BlockLine& line : lines) {
        tops.push_back(top);
        top += height_of(line.box) + int64_t{gap};
    }
    return place_lines(document, view, lines, tops, are_texts);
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
