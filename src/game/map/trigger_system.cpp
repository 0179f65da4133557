/*
 * Counts the people on cells that have a trigger and opens or closes the door that belongs to
 * them. A trigger names its entrance in dependencyEntity, and several places can share one
 * entrance. Each step of a person lowers the count where it began and raises it where it ended,
 * then UpdateDoor looks at the places of the entrance together. The table of doorways lets other
 * steps end at once, so it must be rebuilt whenever a trigger comes, goes or moves.
 */
#include "game/map/trigger_system.h"

#include <algorithm>
#include <climits>

#include "base/list_util.h"
#include "base/log.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/trigger_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"

namespace game {
namespace {

bool IsEntrance(const Entity* chip) {
    if (!IsAlive(chip) || !chip->hasMapChip()) return false;
    int category = chip->mapChip().GetData().category;
    return category == MapChipData::CATEGORY_ENTRANCE ||
           category == MapChipData::CATEGORY_BARRIER_ENTRANCE;
}

int KeyOf(const Entity& walker) {
    const CellComponent& cell = walker.cell();
    return walker.world().map().GetCellKey(cell.xi, cell.yi);
}

std::string NameOf(const Entity* chip) {
    return IsAlive(chip) && chip->hasMapChip() ? chip->mapChip().GetData().name : "null";
}

// Stands for the target of a person who is gone. IsDoorway refuses negative keys, so no place
// counts an arrival.
constexpr int kNowhere = INT_MIN;

}  // namespace

// After a start the numbers of people in doorways begin at 0.
void TriggerSystem::Init(World& world) {
    subset_ = &world.GetSubSet(Filter::And(ComponentType::Trigger, ComponentType::Cell));
    std::vector<std::string> removed;
    // RemoveTrigger takes the place out of the subset, so the loop runs over a list made
    // beforehand.
    for (Entity* place : subset_->ToList()) {
        const Entity* entrance = place->trigger().dependencyEntity;
        if (IsEntrance(entrance)) {
            place->trigger().stayingEntitiesNum = 0;
            continue;
        }
        removed.push_back(fmt::format("{} depend : {}", NameOf(place), NameOf(entrance)));
        place->RemoveTrigger();
    }
    if (!removed.empty())
        Log::Info(fmt::format("無効なトリガーを {} 個削除\n{}", removed.size(),
                              fmt::join(removed, "\n")));
    // The subset is watched only from here on, so the removals above do not each rebuild the
    // table.
    FindDoorways();
    subset_->OnEntityAdded<&TriggerSystem::OnDoorwayChange>(this);
    subset_->OnEntityRemoved<&TriggerSystem::OnDoorwayChange>(this);
    world.AddEventHandler<&TriggerSystem::OnCellChange>(EventType::CellChange, this);
    world.AddEventHandler<&TriggerSystem::OnEntityDestroyed>(EventType::EntityDestroyed, this);
    world.AddEventHandler<&TriggerSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

void TriggerSystem::FindDoorways() {
    const MapComponent& map = world_.map();
    // The key of the first cell below the map serves as the length, so keys must count row after
    // row.
    doorways_.assign(size_t(map.GetCellKey(0, map.height)), false);
    subset_->Each([&](Entity&, const TriggerComponent&, const CellComponent& cell) {
        doorways_.at(size_t(map.GetCellKey(cell.xi, cell.yi))) = true;
    });
}

void TriggerSystem::OnCellChange(Entity* walker, int oldCellKey) {
    if (!IsAlive(walker)) return;
    if (walker->hasHuman()) Step(oldCellKey, KeyOf(*walker));
    // A move does not change who is in the subset, so OnDoorwayChange would miss it.
    if (walker->hasTrigger()) FindDoorways();  // a plot was moved
}

void TriggerSystem::OnEntityDestroyed(const EntityDestroyedEventArgs& args) {
    // Without this last step, the count would stay up and the door would stay open.
    if (args.Entity->hasHuman() && args.Entity->hasCell()) Step(KeyOf(*args.Entity), kNowhere);
}

void TriggerSystem::Step(int fromCellKey, int toCellKey) {
    if (!IsDoorway(fromCellKey) && !IsDoorway(toCellKey)) return;  // mostly
    const MapComponent& map = world_.map();
    Entity* touched[2] = {};  // the entrances on both sides of the step
    subset_->Each([&](Entity&, TriggerComponent& trigger, CellComponent& cell) {
        int here = map.GetCellKey(cell.xi, cell.yi);
        if (here == toCellKey) {
            trigger.stayingEntitiesNum++;
            touched[0] = trigger.dependencyEntity;
        } else if (here == fromCellKey) {
            // Whoever stood here at the start was not counted, as Init sets 0. When this person
            // leaves, max keeps the count at 0 instead of -1.
            trigger.stayingEntitiesNum = std::max(trigger.stayingEntitiesNum - 1, 0);
            touched[1] = trigger.dependencyEntity;
        }
    });
    // A step can lead from one entrance to another, so both doors are checked. A slot without an
    // entrance ends at the test in UpdateDoor.
    for (Entity* entrance : touched) UpdateDoor(entrance);
}

void TriggerSystem::UpdateDoor(Entity* entrance) {
    if (!IsEntrance(entrance)) return;
    bool open = false;
    // One occupied place is enough. When somebody goes from the doorway to the floor behind it,
    // the counts change from 1 and 0 to 0 and 1, and the door stays open.
    subset_->Each([&](Entity&, TriggerComponent& trigger) {
        open |= trigger.dependencyEntity == entrance && trigger.stayingEntitiesNum > 0;
    });
    for (Entity* door : entrance->cell().children)
        if (IsAlive(door) && door->hasSeb() && door->seb().res == AppData::RSRES_WALL)
            return door->seb().SetLayer(open);
}

// Places that outlive their entrance, such as the floor behind a door, must lose their trigger, or
// it would point to an entrance that is gone.
void TriggerSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* place : subset_->ToList())
        if (Contains(chips, place->trigger().dependencyEntity)) place->RemoveTrigger();
}

}  // namespace game
