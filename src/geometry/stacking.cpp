#include "geometry/stacking.h"

#include <algorithm>
#include <cstdlib>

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

// From top to bottom; those at the same height in the order in which they were selected
static std::vector<Block> column_of(const Scene& units, const Selection& selection)
{
    std::vector<Block> column = geo_blocks_of(units, selection);
    std::ranges::stable_sort(column, {}, [](const Block& block) { return block.box.top; });
    return column;
}

// Puts blocks at these heights. False, and nothing has moved: one has no room there.
static bool place_column(Document& document, const View& view, const std::vector<Block>& column,
                         const std::vector<int64_t>& tops, bool may_stick_out)
{
    Document placed = document;
    for (size_t i = 0; i < column.size(); ++i) {
        if (std::abs(tops[i]) > INT16_MAX)
            return false;
        geo_move_block(placed, view, column[i], {0, static_cast<LONG>(tops[i]) - column[i].box.top});
    }
    const auto has_room = [&](int element) {
        return geo_stays_on_label({document, view}, document.elements()[element], placed.elements()[element]);
    };
    const auto have_room = [&](const Block& block) { return std::ranges::all_of(block.members, has_room); };
    if (!may_stick_out && !std::ranges::all_of(column, have_room))
        return false;
    document = std::move(placed);
    return true;
}

bool geo_stack_by_lines(Document& document, const View& view, const Selection& selection, int line, StackFrom from)
{
    const std::vector<Block> column = column_of({document, geo_unit_view(document, view.orientation)}, selection);
    if (column.empty())
        return true;
    const int64_t way_down = int64_t{line} * static_cast<int>(column.size() - 1);
    int64_t top = from == StackFrom::top ? std::max(column.front().box.top, 0L) : column.back().box.top - way_down;
    std::vector<int64_t> tops;
    for (size_t i = 0; i < column.size(); ++i, top += line)
        tops.push_back(top);
    return place_column(document, view, column, tops, false);
}

bool geo_stack_with_gap(Document& document, const View& view, const Selection& selection, int gap)
{
    const std::vector<Block> column = column_of({document, geo_unit_view(document, view.orientation)}, selection);
    if (column.empty())
        return true;
    // Lines of text may grow beyond the label: the user sees it and makes them smaller.
    const ElementRecord& first = document.elements()[selection.front()];
    const bool are_texts = first.is_plain_text() || first.kind == ElementKind::db_field;
    int64_t top = are_texts ? column.front().box.top : std::max(column.front().box.top, 0L);
    std::vector<int64_t> tops;
    for (const Block& block : column) {
        tops.push_back(top);
        top += height_of(block.box) + int64_t{gap};
    }
    return place_column(document, view, column, tops, are_texts);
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
