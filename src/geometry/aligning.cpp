#include "geometry/aligning.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>
#include <vector>

#include "barcode/special_fields.h"
#include "doc/document_operations.h"
#include "doc/field_alignment.h"
#include "geometry/blocks.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "geometry/selection.h"
#include "support/gdi.h"

// Where the name of a database field is put, there the records shall write, however long they are.
static void align_field(Document& document, const View& view, int index, FieldAlign align)
{
    ElementRecord& field = document.elements()[index];
    const std::string name = doc_designed_name(field);
    if (field.kind != ElementKind::db_field || name.empty() || field.arc_amount != 0 || field.help_line_align != 0 ||
        field.has_state(state_grouped | state_locked | state_background | state_kept_in_place) ||
        geo_add_orientation(view, field.angle) != 0 || dbs_special_field(document.database.field_name(field.db_table)))
        return;
    doc_align_field(field, name, align);
    geo_keep_centred({document, view}, field, align == field_centred);
}

static void align_fields(Document& document, const View& view, const Selection& selection, FieldAlign align)
{
    for (const int index : selection) {
        align_field(document, view, index, align);
        if (const ElementRecord& field = document.elements()[index]; field.pair_index != 0)
            align_field(document, view, field.partner, align);
    }
}

void geo_align_selection(Document& document, const View& view, const Selection& selection, SeenSide side)
{
    if (side == SeenSide::left || side == SeenSide::right)
        align_fields(document, view, selection, side == SeenSide::left ? field_left : field_right);
    const View units = geo_unit_view(document, view.orientation);
    const std::vector<Block> blocks = geo_blocks_of({document, units}, selection);
    if (blocks.size() < 2)
        return;
    const RECT all = geo_box_round(blocks);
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
        geo_move_block(document, view, block, way);
    }
}

static Document with_each_centred(Document document, const View& view, const Selection& selection, SeenAxis axis)
{
    const bool along_label = (axis == SeenAxis::horizontal) == view.is_upright();
    for (const int element : selection)
        along_label ? geo_centre_horizontally(document, element) : geo_centre_vertically(document, element);
    if (axis == SeenAxis::horizontal && !document.work_area())
        align_fields(document, view, selection, field_centred);
    return document;
}

// One stood before the other in their line, and now behind it.
static bool have_changed_order(const Scene& before, const Scene& now, int one, int other)
{
    const auto box = [](const Scene& scene, int element) {
        return geo_get_exact_box(scene, scene.document.elements()[element]);
    };
    const auto is_before = [](const RECT& a, const RECT& b) { return a.left + a.right < b.left + b.right; };
    const RECT a = box(before, one), b = box(before, other);
    return std::max(a.top, b.top) < std::min(a.bottom, b.bottom) && (a.right <= b.left || b.right <= a.left) &&
           is_before(a, b) != is_before(box(now, one), box(now, other));
}

// Joins the first clump that comes to lie on another, or is of one group with it, with that one.
static bool join_meeting(std::vector<Selection>& clumps, const Scene& before, const Scene& centred)
{
    const auto meet = [&](int one, int other) {
        return geo_belong_together(before.document.elements(), one, other) ||
               geo_have_met(before, centred, one, other) || have_changed_order(before, centred, one, other);
    };
    for (auto clump = clumps.begin(); clump != clumps.end(); ++clump)
        for (auto next = clump + 1; next != clumps.end(); ++next)
            if (std::ranges::any_of(*clump, [&](int one) {
                    return std::ranges::any_of(*next, [&](int other) { return meet(one, other); });
                })) {
                clump->insert(clump->end(), next->begin(), next->end());
                clumps.erase(next);
                return true;
            }
    return false;
}

// Each by itself, but what would come to lie on each other stays beside each other.
void geo_centre_selection(Document& document, const View& view, const Selection& selection, SeenAxis axis)
{
    const View units = geo_unit_view(document, view.orientation);
    const Document each_centred = with_each_centred(document, view, selection, axis);
    Document centred = each_centred;
    std::vector<Selection> clumps;
    for (const int element : selection)
        clumps.push_back({element});
    while (join_meeting(clumps, {document, units}, {centred, units})) {
        centred = each_centred;
        for (const Selection& clump : clumps) {
            if (geo_blocks_of({document, units}, clump).size() < 2)
                continue;
            Document together = centred;
            for (const int member : clump)
                together.elements()[member] = document.elements()[member];
            if (geo_centre_selection_block(together, view, clump, axis))
                centred = std::move(together);
        }
    }
    document.elements() = std::move(centred.elements());
}

// Else they would stay in the middle by themselves, and what stands in their line would come to lie on them.
static void free_fields_in_lines(Document& document, const View& units, const Selection& selection)
{
    const auto box = [&](int element) { return geo_get_exact_box({document, units}, document.elements()[element]); };
    Selection in_lines;
    std::ranges::copy_if(selection, std::back_inserter(in_lines), [&](int one) {
        return document.elements()[one].pair_index == 0 && std::ranges::any_of(selection, [&](int other) {
                   const RECT a = box(one), b = box(other);
                   return one != other && std::min(a.bottom, b.bottom) - std::max(a.top, b.top) > height_of(a) / 2;
               });
    });
    align_fields(document, units, in_lines, field_left);
}

bool geo_centre_selection_block(Document& document, const View& view, const Selection& selection, SeenAxis axis)
{
    if (selection.empty())
        return false;
    const View units = geo_unit_view(document, view.orientation);
    if (axis == SeenAxis::horizontal)
        free_fields_in_lines(document, units, selection);
    const std::vector<Block> blocks = geo_blocks_of({document, units}, selection);
    const RECT all = geo_box_round(blocks), room = geo_get_room(document, units);
    const bool across = axis == SeenAxis::horizontal;
    if (across ? width_of(all) > width_of(room) : height_of(all) > height_of(room))
        return false;
    const POINT way = {across ? (room.left + room.right - all.left - all.right) / 2 : 0,
                       across ? 0 : (room.top + room.bottom - all.top - all.bottom) / 2};
    for (const Block& block : blocks)
        geo_move_block(document, view, block, way);
    return true;
}

void geo_leave_middle(Document& document, const View& view, const Selection& selection, POINT way)
{
    Selection leaving = selection;
    std::erase_if(leaving, [&](int index) { return !document.elements()[index].has_state(state_centred); });
    if (std::abs(way.x) > std::abs(way.y))
        align_fields(document, view, leaving, field_left);
}

bool geo_shift_selection(Document& document, const View& view, const Selection& selection, POINT way)
{
    const View units = geo_unit_view(document, view.orientation);
    std::vector<Block> blocks = geo_blocks_of({document, units}, selection);
    std::erase_if(blocks, [&](const Block& block) { return !geo_may_move(document.elements(), block, way); });
    const auto is_refused = [&](const Block& block) {
        const POINT possible = geo_limit_way(geo_get_overhang({document, view}, block.members), way);
        return possible.x != way.x || possible.y != way.y;
    };
    if (blocks.empty() || std::ranges::any_of(blocks, is_refused))
        return false;
    geo_leave_middle(document, view, selection, way);
    for (const Block& block : blocks)
        geo_move_block(document, view, block, way);
    return true;
}
