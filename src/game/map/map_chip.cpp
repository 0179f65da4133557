/*
 * Rebuilds what a save leaves out of a chip: its position, its shared animation and the heights of
 * what stands on it. RestoreMapChip needs only the chip itself, while TidyMapChip follows pointers
 * to children and so has to run later.
 */
#include "game/map/map_chip.h"

#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"

namespace game {

void RestoreMapChip(Entity& chip) {
    constexpr float kStep = 24;
    const CellComponent* cell = chip.findCell();
    chip.AddPosition(
        cell ? PositionComponent{.x = float(cell->xi) * kStep, .z = float(cell->yi) * kStep}
             : PositionComponent{});
    if (chip.hasMapChip() && chip.mapChip().GetData().Check(MapChipData::FLAG_SYNC_ANIMATION))
        chip.AddSyncAnimation();
}

void TidyMapChip(Entity& chip) {
    CellComponent* cell = chip.findCell();
    if (!cell) return;
    std::erase(cell->children, nullptr);
    if (!chip.hasMapChip()) return;
    int height = chip.mapChip().GetData().height;
    // Things are stacked in list order: on ground of height 10, a first child of height 6 stands
    // at 10 and the next one at 16.
    for (Entity* child : cell->children) {
        if (!child->hasPosition() || !child->hasMapChip()) continue;
        child->position().y = float(height);
        height += child->mapChip().GetData().height;
    }
}

}  // namespace game
