#include "render/aligning.h"

#include <algorithm>

#include "doc/linked_elements.h"
#include "render/centring.h"
#include "render/element_box.h"
#include "render/groups.h"
#include "render/orientation.h"
#include "support/gdi.h"

// A block is what only moves together.
struct Block {
    Selection members;
    RECT box = {};  // as seen, label units
};

static bool move_together(const Elements& elements, int a, int b)
{
    const ElementRecord &first = elements[a], &second = elements[b];
    return (first.has_state(state_grouped) && second.has_state(state_grouped) &&
            first.group_number == second.group_number) ||
           (first.pair_index != 0 && first.partner == b);
}

static std::vector<Block> blocks_of(const Scene& scene, const Selection& selection)
{
    const Elements& elements = scene.document.elements();
    std::vector<Block> blocks;
    for (const int index : selection) {
        const RECT box = geo_get_exact_box(scene, elements[index]);
        const auto known = std::ranges::find_if(blocks, [&](const Block& block) {
            return std::ranges::any_of(block.members, [&](int other) { return move_together(elements, index, other); });
        });
        if (known == blocks.end()) {
            blocks.push_back({{index}, box});
            continue;
        }
        known->members.push_back(index);
        known->box = {std::min(known->box.left, box.left), std::min(known->box.top, box.top),
                      std::max(known->box.right, box.right), std::max(known->box.bottom, box.bottom)};
    }
    return blocks;
}

static RECT box_round(const std::vector<Block>& blocks)
{
    RECT all = blocks.front().box;
    for (const Block& block : blocks)
        all = {std::min(all.left, block.box.left), std::min(all.top, block.box.top),
               std::max(all.right, block.box.right), std::max(all.bottom, block.box.bottom)};
    return all;
}

static bool may_move(const ElementRecord& element, POINT way)
{
    if (element.has_state(state_locked | state_background | state_kept_in_place))
        return false;
    const int align = element.help_line_align;
    return !(align & on_help_line) || (align & free_along_help_line && way.y == 0);
}

static bool may_move(const Elements& elements, const Block& block, POINT way)
{
    return std::ranges::all_of(block.members, [&](int member) { return may_move(elements[member], way); });
}

static void move(Document& document, const View& view, const Block& block, POINT way)
{
    if (!may_move(document.elements(), block, way))
        return;
    const POINT on_label = geo_label_direction(view, way);
    for (const int member : block.members) {
        ElementRecord& element = document.elements()[member];
        geo_move_element(element, on_label.x, on_label.y);
        if (element.is_series() && element.kind != ElementKind::year)
            canvas_propagate_position(document, element);
    }
}

void geo_align_selection(Document& document, const View& view, const Selection& selection, SeenSide side)
{
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Block> blocks = blocks_of({document, units}, selection);
    if (blocks.size() < 2)
        return;
    const RECT all = box_round(blocks);
    for (const Block& block : blocks) {
        POINT way = {};
        if (side == SeenSide::left)
            way.x = all.left - block.box.left;
        else if (side == SeenSide::right)
            way.x = all.right - block.box.right;
        else if (side == SeenSide::top)
            way.y = all.top - block.box.top;
        else
            way.y = all.bottom - block.box.bottom;
        move(document, view, block, way);
    }
}

RECT geo_get_room(const Document& document, const View& units)
{
    const WorkArea& area = document.work_area();
    if (!area.defined)
        return {0, 0, units.shown_width_px(), units.shown_height_px()};
    return geo_orient_rect(units, {area.x, area.y, area.x + area.width, area.y + area.height});
}

void geo_centre_selection(Document& document, const View& view, const Selection& selection, SeenAxis axis)
{
    const bool along_label = (axis == SeenAxis::horizontal) == view.is_upright();
    for (const int element : selection)
        along_label ? geo_centre_horizontally(document, element) : geo_centre_vertically(document, element);
}

bool geo_centre_selection_block(Document& document, const View& view, const Selection& selection, SeenAxis axis)
{
    if (selection.empty())
        return false;
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Block> blocks = blocks_of({document, units}, selection);
    const RECT all = box_round(blocks), room = geo_get_room(document, units);
    const bool across = axis == SeenAxis::horizontal;
    if (across ? width_of(all) > width_of(room) : height_of(all) > height_of(room))
        return false;
    const POINT way = {across ? (room.left + room.right - all.left - all.right) / 2 : 0,
                       across ? 0 : (room.top + room.bottom - all.top - all.bottom) / 2};
    for (const Block& block : blocks)
        move(document, view, block, way);
    return true;
}

// It may lie beyond the limits already: then it can come back.
static bool leaves(const RECT& box, POINT way, const RECT& limits)
{
    return (way.x < 0 && box.left + way.x < limits.left) || (way.x > 0 && box.right + way.x > limits.right) ||
           (way.y < 0 && box.top + way.y < limits.top) || (way.y > 0 && box.bottom + way.y > limits.bottom);
}

bool geo_shift_selection(Document& document, const View& view, const Selection& selection, POINT way)
{
    const View units = geo_unit_view(document, view.orientation);
    const RECT room = geo_get_room(document, units);
    std::vector<Block> blocks = blocks_of({document, units}, selection);
    std::erase_if(blocks, [&](const Block& block) { return !may_move(document.elements(), block, way); });
    const auto is_refused = [&](const Block& block) {
        const bool is_free = document.elements()[block.members.front()].has_state(state_may_leave_label);
        return !is_free && leaves(block.box, way, room);
    };
    if (blocks.empty() || std::ranges::any_of(blocks, is_refused))
        return false;
    for (const Block& block : blocks)
        move(document, view, block, way);
    return true;
}
