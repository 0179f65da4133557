/*
 * Hooks a wall system up to the placing and destroying of map chips, and holds the tests on chips
 * that such systems share. OnEnabled registers the two handlers by their base names; they are pure
 * virtual there, so the derived class does the work.
 */
#include "game/map/base_wall_system.h"

#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"

namespace game {

void BaseWallSystem::OnEnabled() {
    world_.AddEventHandler<&BaseWallSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&BaseWallSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

// A null or dead chip counts as having no place for walls.
bool BaseWallSystem::IsWallEnabled(const Entity* chip) {
    return IsAlive(chip) && chip->hasMapChip() &&
           chip->mapChip().GetData().Check(MapChipData::FLAG_WALL_PLACE);
}

bool BaseWallSystem::IsEntrance(const MapChipData& chip) {
    return chip.type == MapChipData::TYPE_ENTRANCE ||
           chip.type == MapChipData::TYPE_BARRIER_ENTRANCE;
}

bool BaseWallSystem::IsBridge(const MapChipData& chip) {
    return chip.type == MapChipData::TYPE_BRIDGE &&
           chip.category != MapChipData::CATEGORY_LOG_BRIDGE;
}

}  // namespace game
