#include "geometry/stacking.h"

#include <algorithm>

#include "geometry/blocks.h"
#include "geometry/orientation.h"
#include "support/gdi.h"

static int highest(const std::vector<Block>& blocks)
{
    int height = 0;
    for (const Block& block : blocks)
        height = std::max<int>(height, height_of(block.box));
    return height;
}

int geo_get_highest(const Document& document, const View& view, const Selection& selection)
{
    return highest(geo_blocks_of({document, geo_unit_view(document, view.orientation)}, selection));
}

// From top to bottom; those at the same height in the order in which they were selected
static std::vector<Block> column_of(const Scene& units, const Selection& selection)
{
    std::vector<Block> column = geo_blocks_of(units, selection);
    std::ranges::stable_sort(column, {}, [](const Block& block) { return block.box.top; });
    return column;
}

bool geo_stack_by_lines(Document& document, const View& view, const Selection& selection, int line, StackFrom from)
{
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Block> column = column_of({document, units}, selection);
    if (column.empty())
        return true;
    const int64_t way_down = int64_t{line} * static_cast<int>(column.size() - 1);
    const int64_t first =
        from == StackFrom::top ? std::max(column.front().box.top, 0L) : column.back().box.top - way_down;
    if (first < 0 || first + way_down + highest(column) > units.shown_height_px())
        return false;
    int top = static_cast<int>(first);
    for (const Block& block : column) {
        geo_move_block(document, view, block, {0, top - block.box.top});
        top += line;
    }
    return true;
}

bool geo_stack_with_gap(Document& document, const View& view, const Selection& selection, int gap)
{
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Block> column = column_of({document, units}, selection);
    if (column.empty())
        return true;
    // Lines of text may grow beyond the label: the user sees it and makes them smaller.
    const ElementRecord& first = document.elements()[selection.front()];
    const bool are_texts = first.is_plain_text() || first.kind == ElementKind::db_field;
    int top = are_texts ? column.front().box.top : std::max(column.front().box.top, 0L);
    int64_t end = top - int64_t{gap};
    for (const Block& block : column)
        end += height_of(block.box) + int64_t{gap};
    if (end > (are_texts ? INT16_MAX : units.shown_height_px()))
        return false;
    for (const Block& block : column) {
        geo_move_block(document, view, block, {0, top - block.box.top});
        top += height_of(block.box) + gap;
    }
    return true;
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
    const std::vector<Block> blocks = geo_blocks_of({document, units}, selection);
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
