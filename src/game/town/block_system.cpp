/*
 * Keeps blocks, entities that hold a list of map chips and the id of their town. Init cleans the
 * existing blocks and then subscribes to the events of the map: placed chips join a neighbouring
 * block or begin a new one, destroyed chips leave theirs, and a block goes with its last chip. The
 * searches walk over the block entities themselves, so there is no second list to keep current.
 */
#include "game/town/block_system.h"

#include "base/list_util.h"
#include "base/log.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/block_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"

namespace game {
namespace {

bool Merges(const Entity* chip) {
    return chip && chip->hasMapChip() &&
           chip->mapChip().GetData().Check(MapChipData::FLAG_AREA_MERGE);
}

// The kind of a block is the kind of its first chip.
const MapChipData* KindOf(const Entity& block) {
    // The null result for an empty block or a dead first chip makes both searches by kind pass
    // over such a block.
    const Entities& members = block.block().entities;
    return members.empty() || !IsAlive(members[0]) ? nullptr : &members[0]->mapChip().GetData();
}

}  // namespace

void BlockSystem::Init(World& world) {
    for (Entity& block : world.GetSubSet(ComponentType::Block)) {
        Entities& members = block.block().entities;
        // Dead chips go first, because only then can the next step see which blocks are empty.
        // SearchBlocks collects those before one is destroyed, so the subset does not change while
        // it is walked.
        std::erase_if(members, [](const Entity* chip) { return !IsAlive(chip); });
    }
    world.DestroyEntities(
        SearchBlocks([](const Entity& block) { return block.block().entities.empty(); }));
    world.AddEventHandler<&BlockSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&BlockSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

Entity* BlockSystem::SearchSameAreaAdjacentTo(const Entity& chip) const {
    Entities neighbors;
    for (int dir : Direction::DIRECTIONS) {
        Entity* neighbor =
            MapSystem::GetNeighborMapChip(world().map(), chip.cell().xi, chip.cell().yi, dir);
        // The neighbour needs the same dataId; the same type or category is not enough.
        if (IsAlive(neighbor) && neighbor->hasMapChip() &&
            neighbor->mapChip().dataId == chip.mapChip().dataId)
            neighbors.push_back(neighbor);
    }
    // The first block that holds one of the neighbours wins. A chip built between two blocks of
    // its kind thus joins one of them, and the other stays as it is.
    for (Entity& block : world().GetSubSet(ComponentType::Block))
        for (const Entity* chip : neighbors)
            if (Contains(block.block().entities, chip)) return &block;
    return nullptr;
}

Entity* BlockSystem::SearchBlockContains(const Entity* chip) const {
    for (Entity& block : world().GetSubSet(ComponentType::Block))
        if (Contains(block.block().entities, chip)) return &block;
    return nullptr;
}

Entities BlockSystem::SearchBlocks(const std::function<bool(const Entity&)>& predicate) const {
    Entities found;
    for (Entity& block : world().GetSubSet(ComponentType::Block))
        if (predicate(block)) found.push_back(&block);
    return found;
}

Entities BlockSystem::SearchBlocks(int townId, int mapChipType) const {
    return SearchBlocks([=](const Entity& block) {
        const MapChipData* kind = KindOf(block);
        return kind && block.block().townId == townId && kind->type == mapChipType;
    });
}

Entities BlockSystem::SearchBlocksByCategory(int townId, int mapChipCategory) const {
    return SearchBlocks([=](const Entity& block) {
        const MapChipData* kind = KindOf(block);
        return kind && block.block().townId == townId && kind->category == mapChipCategory;
    });
}

void BlockSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* chip : chips) {
        if (!IsAlive(chip) || !Merges(chip)) continue;
        // The town matters only for a new block: a chip beside a block of its kind joins it
        // wherever it stands, while a lone chip outside the towns gets no block.
        if (Entity* block = SearchSameAreaAdjacentTo(*chip))
            block->block().entities.push_back(chip);
        else if (const Entity* town =
                     world_.system<TownSystem>().SearchTown(chip->cell().xi, chip->cell().yi))
            world_.CreateEntity().AddBlock({.townId = town->town().id, .entities = {chip}});
    }
}

void BlockSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips) {
        if (!Merges(chip)) continue;
        // Each pass erases the chip from one block, so the search does not find that block again
        // and the loop ends.
        while (Entity* block = SearchBlockContains(chip)) {
            std::erase(block->block().entities, chip);
            Log::Info("ブロックから削除");
            if (!block->block().entities.empty()) continue;
            block->Destroy();
            Log::Info("ブロックを削除");
        }
    }
}

}  // namespace game
