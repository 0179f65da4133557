/*
 * Works out which cells a map chip covers, both for chips that already stand and for those about
 * to be placed. Placement starts at the cursor: UnderCursor gives a first cell, from which Alone
 * or Laid can make a rectangle. Chip sizes are counted in blocks, and an odd direction swaps width
 * and height.
 */
#include "game/map/footprint.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/point.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/land_system.h"

namespace game::Footprint {
namespace {

using Chip = MapChipData;

Size Block(const Chip& chip, int dir) {
    Size block{chip.unitWidth, chip.unitHeight};
    if (dir % 2 == 1) std::swap(block.width, block.height);
    return block;
}

}  // namespace

bool IsLaid(const Chip& chip) {
    return chip.type != Chip::TYPE_ENTRANCE &&
           chip.Check(Chip::FLAG_STRAIGHT_SELECT | Chip::FLAG_RANGE_SELECT);
}

int BlockSize(const Chip& chip) { return chip.unitWidth * chip.unitHeight; }

Rect Of(const Entity& chip) {
    if (const auto* area = chip.findMapChipRect()) return area->ToRect();
    return {chip.cell().xi, chip.cell().yi, 1, 1};
}

Entities Pieces(Entity& chip) {
    const FacilityComponent* facility = chip.findFacility();
    // Any piece may be passed in: the search starts from its living parent, which comes first in
    // the list.
    Entity& whole = facility && IsAlive(facility->parent) ? *facility->parent : chip;
    Entities pieces{&whole};
    if (whole.hasFacility() &&
        whole.facility().GetData().combinatoin != FacilityData::COMBINATION_NONE)
        for (Entity& e : chip.world().GetSubSet(ComponentType::Facility))
            if (e.facility().parent == &whole) pieces.push_back(&e);
    return pieces;
}

Rect Alone(const Chip& chip, Location first, int dir) {
    // Two blocks of two cells by one block of two give 4×2 cells, or 2×4 in an odd direction.
    int width = chip.sizeWidth * chip.unitWidth, height = chip.sizeHeight * chip.unitHeight;
    if (dir % 2 == 1) std::swap(width, height);
    return {first.x, first.y, width, height};
}

Rect Laid(const Chip& chip, Location from, Location to, int dir) {
    Size block = Block(chip, dir);
    int dx = std::abs(to.x - from.x), dy = std::abs(to.y - from.y);
    // A line keeps to the longer axis, and a tie goes to the vertical one: from (10,10) to (14,11)
    // it stays in row 10.
    if (chip.Check(Chip::FLAG_STRAIGHT_SELECT)) {
        if (dx > dy)
            to.y = from.y, dy = 0;
        else
            to.x = from.x, dx = 0;
    }
    // `to` is the first cell of the last block, so a whole block is added: 2×2 blocks from x 10 to
    // x 14 give width 6.
    return {std::min(from.x, to.x), std::min(from.y, to.y), block.width + dx, block.height + dy};
}

Location UnderCursor(World& world, const Chip& chip, Location cursor, int dir,
                     std::optional<Location> from) {
    Size block = Block(chip, dir);
    Location at = cursor;
    if (chip.Check(Chip::FLAG_LAND_ONLY)) {
        at.x += at.x % block.width;
        at.y += at.y % block.height;
    } else if (from) {
        at.x += (at.x - from->x + 1) % block.width;
        at.y += (at.y - from->y + 1) % block.height;
    }
    // With a block of width 3, no plot and no drag, cursor x 10 gives 9, so the block covers 9 to
    // 11.
    at.x -= block.width / 2;
    at.y -= block.height / 2;
    if (chip.Check(Chip::FLAG_LAND_ONLY) && (block.width > 1 || block.height > 1))
        if (const Entity* plot = LandSystem::GetLandHits(world, cursor.x, cursor.y)) {
            if (block.width > 1) at.x += plot->land().xi % 2;
            if (block.height > 1) at.y += plot->land().yi % 2;
        }
    return at;
}

}  // namespace game::Footprint
