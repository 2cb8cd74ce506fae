#include "geometry/blocks.h"

#include <algorithm>
#include <utility>

#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/selection.h"
#include "geometry/widest_appearance.h"

std::vector<Block> geo_blocks_of(const Scene& scene, const Selection& selection)
{
    const Elements& elements = scene.document.elements();
    std::vector<Block> blocks;
    for (const int index : selection) {
        const RECT box = geo_get_exact_box(scene, geo_get_widest_appearance(scene.document, elements[index]));
        const auto known = std::ranges::find_if(blocks, [&](const Block& block) {
            return std::ranges::any_of(block.members,
                                       [&](int other) { return geo_belong_together(elements, index, other); });
        });
        if (known == blocks.end()) {
            blocks.push_back({{index}, box});
            continue;
        }
        known->members.push_back(index);
        known->box = geo_unite(known->box, box);
    }
    return blocks;
}

RECT geo_box_round(const std::vector<Block>& blocks)
{
    RECT all = blocks.front().box;
    for (const Block& block : blocks)
        all = geo_unite(all, block.box);
    return all;
}

static bool belongs_to(const BlockLine& line, const RECT& box)
{
    constexpr int touching = 2;  // the boxes of letters reach a little over each other
    const RECT& first = line.blocks.front().box;
    const auto middle = [](const RECT& box) { return (box.top + box.bottom) / 2; };
    const auto is_beside = [&](const Block& other) {
        return box.left >= other.box.right - touching || box.right <= other.box.left + touching;
    };
    return (box.top < middle(first) || middle(box) < first.bottom) && std::ranges::all_of(line.blocks, is_beside);
}

std::vector<BlockLine> geo_lines_of(std::vector<Block> blocks)
{
    std::ranges::stable_sort(blocks, {}, [](const Block& block) { return block.box.top; });
    std::vector<BlockLine> lines;
    for (Block& block : blocks) {
        if (lines.empty() || !belongs_to(lines.back(), block.box))
            lines.push_back({{}, block.box});
        BlockLine& line = lines.back();
        line.box = geo_unite(line.box, block.box);
        line.blocks.push_back(std::move(block));
    }
    return lines;
}

static bool may_move(const ElementRecord& element, POINT way)
{
    if (element.has_state(state_locked | state_background | state_kept_in_place))
        return false;
    const int align = element.help_line_align;
    return !(align & on_help_line) || (align & free_along_help_line && way.y == 0);
}

bool geo_may_move(const Elements& elements, const Block& block, POINT way)
{
    return std::ranges::all_of(block.members, [&](int member) { return may_move(elements[member], way); });
}

void geo_move_block(Document& document, const View& view, const Block& block, POINT way)
{
    Block whole = block;
    geo_extend_selection_to_groups(document.elements(), whole.members);
    if (!geo_may_move(document.elements(), whole, way))
        return;
    const POINT on_label = geo_label_direction(view, way);
    for (const int member : whole.members)
        geo_move_element(document.elements()[member], on_label.x, on_label.y);
}

bool geo_take_places(Document& document, const View& view, Document placed)
{
    const auto stays = [&](const ElementRecord& before, const ElementRecord& element) {
        return geo_stays_on_label({document, view}, before, element);
    };
    if (!std::ranges::equal(document.elements(), placed.elements(), stays))
        return false;
    document = std::move(placed);
    return true;
}
