#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "geometry/selection_box.h"

// What aligning and stacking share: members of a group and paired fields only move together, as a block.
struct Block {
    Selection members;
    RECT box = {};  // as seen, label units; of a series with the widest that it shows on any label
};

// Blocks in the order of the selection; the pixels of the scene's view are label units.
std::vector<Block> geo_blocks_of(const Scene& units, const Selection& selection);
RECT geo_box_round(const std::vector<Block>& blocks);

// What stands beside each other, such as a name and its price, is one line and stays so.
struct BlockLine {
    std::vector<Block> blocks;
    RECT box = {};
};
// From top to bottom; those upon each other in the order of the blocks
std::vector<BlockLine> geo_lines_of(std::vector<Block> blocks);

bool geo_may_move(const Elements& elements, const Block& block, POINT way);
// Moves a block and what else is in its group; one that is fixed or tied to a help line stays.
void geo_move_block(Document& document, const View& view, const Block& block, POINT way);
// False, and nothing has moved: one has no room there.
bool geo_take_places(Document& document, const View& view, Document placed);
